using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>A band that always shows its face: what lines and trails have in common.</summary>
public abstract class Ribbon : Visual, ITextured
{
    [Setting]
    public float StartWidth { get; set; } = 0.1f;

    [Setting]
    public float EndWidth { get; set; } = 0.1f;

    /// <summary>The colour of the last point; the first has <see cref="Visual.Color"/>. Without it both are alike.</summary>
    [Setting]
    public Color? EndColor { get; set; }

    /// <summary>Laid along the whole band, from the first point to the last.</summary>
    [Setting]
    public Sprite? Sprite { get; set; }

    /// <summary>Adds light in place of covering.</summary>
    [Setting]
    public bool Glows { get; set; }

    /// <summary>How many frames of an animation lie in the picture, one below the other.</summary>
    [Setting]
    public int Frames { get; set; } = 1;

    /// <summary>The one that is shown, from 0.</summary>
    public int Frame { get; set; }

    /// <summary>The world length of the picture, which begins anew at every point; 0 stretches it over the whole band.</summary>
    [Setting]
    public float PictureLength { get; set; }

    public void SetMainTexture(Sprite picture) => Sprite = picture;

    private protected void Draw(Painter painter, ReadOnlySpan<Vector3> points)
    {
        if (points.Length < 2)
            return;
        if (PictureLength <= 0)
        {
            Draw(painter, points, 0, 1, 1);
            return;
        }
        for (int i = 1; i < points.Length; i++)
        {
            float end = MathF.Min(1, Vector3.Distance(points[i - 1], points[i]) / PictureLength);
            Draw(painter, points.Slice(i - 1, 2), (i - 1f) / (points.Length - 1), i / (points.Length - 1f), end);
        }
    }

    /// <param name="from">The part of the whole band that begins here.</param>
    /// <param name="to">And the one that ends here.</param>
    /// <param name="end">How much of the picture is seen.</param>
    void Draw(Painter painter, ReadOnlySpan<Vector3> points, float from, float to, float end)
    {
        var sprite = Sprite.OrNone();
        var towards = painter.Camera.Transform.Forward;
        var vertices = painter.Take(sprite?.Texture, points.Length * 2, (points.Length - 1) * 6, out var indices, out int first);
        var side = painter.Camera.Transform.Up;
        float top = (float)Frame / Frames, bottom = (Frame + 1f) / Frames;
        for (int i = 0; i < points.Length; i++)
        {
            float part = i / (points.Length - 1f), t = from + (to - from) * part;
            var across = Vector3.Cross(points[Math.Min(i + 1, points.Length - 1)] - points[Math.Max(i - 1, 0)], towards);
            // Points that coincide go on in the direction before.
            if (across.LengthSquared() > 1e-12f)
                side = Vector3.Normalize(across);
            var half = side * ((StartWidth + (EndWidth - StartWidth) * t) / 2);
            uint color = painter.Bytes(EndColor is { } endColor ? Color.Lerp(Color, endColor, t) : Color);
            if (Glows)
                color &= 0xffffff;
            vertices[i * 2] = new Vertex(points[i] + half, new Vector2(part * end, top), color);
            vertices[i * 2 + 1] = new Vertex(points[i] - half, new Vector2(part * end, bottom), color);
        }
        Painter.SetGrid(indices, first, points.Length, 2);
    }
}

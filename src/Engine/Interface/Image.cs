using System.Numerics;

namespace Oxnyl.Engine;

public enum FillKind
{
    None,

    /// <summary>From the left.</summary>
    Horizontal,

    /// <summary>From below.</summary>
    Vertical,

    /// <summary>Round the middle, counter-clockwise from the top.</summary>
    Radial,
}

/// <summary>Shows a sprite in the object's rectangle; without one, plain colour.</summary>
public class Image : Graphic, ITextured
{
    static readonly Rect _whole = new(0, 0, 1, 1);

    [Setting]
    public Sprite? Sprite { get; set; }

    /// <summary>The colour of the lower edge; the upper one has <see cref="Visual.Color"/>.</summary>
    [Setting]
    public Color? BottomColor { get; set; }

    [Setting]
    public FillKind Fill { get; set; }

    [Setting]
    public float FillAmount { get; set; } = 1;

    /// <summary>Adds its light to what is behind in place of covering it.</summary>
    [Setting]
    public bool Glows { get; set; }

    /// <summary>Keeps the sprite's proportions within the rectangle.</summary>
    [Setting]
    public bool KeepsAspect { get; set; }

    /// <summary>Gives the rectangle the sprite's own size.</summary>
    public void SetNativeSize()
    {
        if (Sprite.Exists() && Object.Rect is { } rect)
            rect.Size = Sprite.Size;
    }

    public void SetMainTexture(Sprite picture) => Sprite = picture;

    public override void Draw(Painter painter)
    {
        uint top = painter.Bytes(ColorAt?.Invoke(1) ?? Color);
        uint bottom = (ColorAt?.Invoke(0) ?? BottomColor) is { } color ? painter.Bytes(color) : top;
        if (Glows)
            (top, bottom) = (top & 0xffffff, bottom & 0xffffff);
        var sprite = Sprite.OrNone();
        // One whose sprite has been released has nothing to show, and is about to go itself: plain colour would be a white flash.
        if ((top | bottom) == 0 || sprite != Sprite)
            return;
        var area = Area;
        if (KeepsAspect && sprite != null)
            area = Fit(sprite.Size, area);
        ref readonly var toWorld = ref Transform.ToWorldMatrix;
        if (sprite != null && sprite.Border != default && Fill == FillKind.None)
            DrawSliced(painter, toWorld, area, sprite, top, bottom);
        else if (Fill == FillKind.Radial)
            DrawRadial(painter, toWorld, area, sprite, top);
        else
        {
            float x = Fill == FillKind.Horizontal ? FillAmount : 1, y = Fill == FillKind.Vertical ? FillAmount : 1;
            painter.Quad(toWorld, new Rect(area.Min, area.Size * new Vector2(x, y)), new Rect(0, 1 - y, x, y), sprite?.Texture, top, bottom);
        }
    }

    static Rect Fit(Vector2 size, Rect area)
    {
        float scale = Math.Min(area.Width / size.X, area.Height / size.Y);
        return new Rect(area.Center - size * scale / 2, size * scale);
    }

    /// <summary>Nine parts: corners keep their size, edges stretch one way.</summary>
    static void DrawSliced(Painter painter, in Matrix4x4 toWorld, Rect area, Sprite sprite, uint top, uint bottom)
    {
        var border = sprite.Border;
        // A rectangle smaller than its borders shrinks them evenly.
        float shrink = Math.Min(1, Math.Min(area.Width / Math.Max(1, border.X + border.Z), area.Height / Math.Max(1, border.Y + border.W)));
        Span<float> x = [area.Min.X, area.Min.X + border.X * shrink, area.Max.X - border.Z * shrink, area.Max.X];
        Span<float> y = [area.Max.Y, area.Max.Y - border.W * shrink, area.Min.Y + border.Y * shrink, area.Min.Y];
        Span<float> u = [0, border.X / sprite.Size.X, 1 - border.Z / sprite.Size.X, 1];
        Span<float> v = [0, border.W / sprite.Size.Y, 1 - border.Y / sprite.Size.Y, 1];
        var vertices = painter.Take(sprite.Texture, 16, 54, out var indices, out int first);
        for (int row = 0; row < 4; row++)
        {
            uint color = top == bottom ? top : Mix(top, bottom, (y[0] - y[row]) / Math.Max(1, area.Height));
            for (int column = 0; column < 4; column++)
            {
                var corner = Vector3.Transform(new Vector3(x[column], y[row], 0), toWorld);
                vertices[row * 4 + column] = new Vertex(corner, new Vector2(u[column], v[row]), color);
            }
        }
        Painter.SetGrid(indices, first, 4, 4);
    }

    void DrawRadial(Painter painter, in Matrix4x4 toWorld, Rect area, Sprite? sprite, uint color)
    {
        const int Steps = 32;
        int steps = (int)MathF.Ceiling(Steps * Math.Clamp(FillAmount, 0, 1));
        if (steps == 0)
            return;
        var vertices = painter.Take(sprite?.Texture, steps + 2, steps * 3, out var indices, out int first);
        vertices[0] = Corner(Vector2.Zero, toWorld);
        for (int i = 0; i <= steps; i++)
        {
            float angle = Math.Min(i / (float)Steps, FillAmount) * MathF.Tau;
            var direction = new Vector2(-MathF.Sin(angle), MathF.Cos(angle));
            // Out to the edge of the square, so that the whole sprite shows at 1.
            vertices[i + 1] = Corner(direction / Math.Max(Math.Abs(direction.X), Math.Abs(direction.Y)), toWorld);
        }
        for (int i = 0; i < steps; i++)
        {
            indices[i * 3] = (ushort)first;
            indices[i * 3 + 1] = (ushort)(first + i + 1);
            indices[i * 3 + 2] = (ushort)(first + i + 2);
        }

        Vertex Corner(Vector2 at, in Matrix4x4 toWorld) => new(
            Vector3.Transform(new Vector3(area.Center + at * area.Size / 2, 0), toWorld), new Vector2(at.X + 1, 1 - at.Y) / 2, color);
    }

    static uint Mix(uint a, uint b, float t)
    {
        uint result = 0;
        for (int shift = 0; shift < 32; shift += 8)
        {
            float part = (a >> shift & 255) * (1 - t) + (b >> shift & 255) * t;
            result |= (uint)part << shift;
        }
        return result;
    }
}

using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>
/// Deep water behind everything, as far as the camera sees and whatever the window's proportions: bright above, dark below, with light that
/// sways and dunes in the haze. It is drawn with plain colours between few corners, which costs little more than one coat of paint.
/// </summary>
public sealed class WaterBackdrop : Visual
{
    const int Columns = 48;

    Painter _painter = null!;
    Vector3 _origin, _across, _up;
    float _aspect;

    [Setting]
    public Color TopColor { get; set; } = new(0.224f, 0.773f, 0.910f);

    [Setting]
    public Color MiddleColor { get; set; } = new(0.075f, 0.502f, 0.769f);

    [Setting]
    public Color DeepColor { get; set; } = new(0.039f, 0.227f, 0.471f);

    [Setting]
    public Color SandColor { get; set; } = new(0.910f, 0.788f, 0.541f);

    /// <summary>How strong the rays of light are.</summary>
    [Setting]
    public float Rays { get; set; } = 1;

    /// <summary>How much of the picture's height the sand takes; at 0 there is no ground to be seen.</summary>
    [Setting]
    public float Ground { get; set; } = 0.09f;

    public override void Draw(Painter painter)
    {
        var camera = painter.Camera;
        float distance = camera.TestsDepth ? camera.Far * 0.99f : (camera.Near + camera.Far) / 2;
        _painter = painter;
        _origin = camera.ViewportToWorld(new Vector3(0, 0, distance));
        _across = camera.ViewportToWorld(new Vector3(1, 0, distance)) - _origin;
        _up = camera.ViewportToWorld(new Vector3(0, 1, distance)) - _origin;
        _aspect = _across.Length() / MathF.Max(1e-6f, _up.Length());
        float time = (float)(World.Current.Time.Now % 3600);
        // Up to the rays all rests, and goes its own way to the device.
        painter.Flush();
        DrawDepth();
        if (Ground > 0)
        {
            var haze = Color.Lerp(DeepColor, MiddleColor, 0.42f);
            DrawDune(2.1f, 0.085f, 0.9f, Ground * 2.5f, haze, Color.Lerp(DeepColor, MiddleColor, 0.12f), 0.55f);
            DrawDune(5.4f, 0.06f, 1.5f, Ground * 1.75f, Color.Lerp(DeepColor, MiddleColor, 0.25f), DeepColor, 0.8f);
        }
        if (painter.Alpha * Color.A >= 1)
            painter.FlushBackdrop();
        DrawRays(time);
        if (Ground <= 0)
            return;
        DrawDune(0.6f, 0.022f, 1.9f, Ground, SandColor, Color.Lerp(SandColor, MiddleColor, 0.22f), 1);
        DrawDune(3.9f, 0.02f, 2.6f, Ground * 0.52f, Color.Lerp(SandColor, Color.White, 0.12f), Color.Lerp(SandColor, new Color(0.6f, 0.42f, 0.2f), 0.35f), 1);
        DrawShimmer(time);
    }

    /// <summary>From the surface to the ground, a little brighter in the middle, where the sun stands.</summary>
    void DrawDepth()
    {
        const int Wide = 9, High = 9;
        var vertices = _painter.Take(null, Wide * High, (Wide - 1) * (High - 1) * 6, out var indices, out int first);
        for (int row = 0; row < High; row++)
        {
            float y = row / (High - 1f);
            var color = y > 0.5f ? Color.Lerp(MiddleColor, TopColor, y * 2 - 1) : Color.Lerp(DeepColor, MiddleColor, y * 2);
            for (int column = 0; column < Wide; column++)
            {
                float x = column / (Wide - 1f);
                float sun = MathF.Max(0, 1 - 3 * (x - 0.46f) * (x - 0.46f)) * y * y * 0.24f;
                vertices[row * Wide + column] = At(x, y, Color.Lerp(color, Color.White, sun));
            }
        }
        Painter.SetGrid(indices, first, High, Wide);
    }

    /// <summary>Soft shafts from above that wander, widen and fade, each in its own time.</summary>
    void DrawRays(float time)
    {
        const int Wide = 5, High = 5;
        if (Rays <= 0)
            return;
        // A wide window shows more of them, not wider ones.
        int count = (int)MathF.Ceiling(_aspect * 5);
        for (int i = 0; i < count; i++)
        {
            float own = i * 2.399f;
            float strength = Rays * (0.10f + 0.07f * MathF.Sin(time * 0.45f + own * 3)) * (0.7f + 0.3f * MathF.Sin(own * 5));
            float top = (i + 0.5f + 0.35f * MathF.Sin(own)) / count + 0.012f * MathF.Sin(time * 0.23f + own);
            float lean = (top - 0.46f) * 0.55f + 0.035f * MathF.Sin(time * 0.31f + own * 2);
            float width = (0.055f + 0.03f * MathF.Sin(own * 7)) * (1 + 0.2f * MathF.Sin(time * 0.37f + own)) * 1.78f / _aspect;
            float length = 0.72f + 0.22f * MathF.Sin(own * 4);
            var vertices = _painter.Take(null, Wide * High, (Wide - 1) * (High - 1) * 6, out var indices, out int first);
            for (int row = 0; row < High; row++)
            {
                float down = row / (High - 1f);
                for (int column = 0; column < Wide; column++)
                {
                    float side = column / (Wide - 1f) * 2 - 1;
                    float light = strength * (1 - side * side) * (1 - down) * (1 - down * 0.4f);
                    float x = top + lean * down + side * width * (0.7f + 0.9f * down);
                    vertices[row * Wide + column] = At(x, 1.01f - down * length, new Color(0.80f, 0.97f, 1, light), glows: true);
                }
            }
            Painter.SetGrid(indices, first, High, Wide);
        }
    }

    /// <summary>A rolling ridge over the whole width, lit along its crest.</summary>
    void DrawDune(float seed, float swing, float waves, float height, Color crest, Color foot, float solidity)
    {
        var vertices = _painter.Take(null, Columns * 3, (Columns - 1) * 12, out var indices, out int first);
        for (int column = 0; column < Columns; column++)
        {
            float x = column / (Columns - 1f);
            float top = Ridge(x, seed, swing, waves, height);
            vertices[column] = At(x, top, Color.Lerp(crest, Color.White, 0.10f).WithAlpha(solidity));
            vertices[Columns + column] = At(x, top * 0.86f, crest.WithAlpha(solidity));
            vertices[Columns * 2 + column] = At(x, -0.01f, foot.WithAlpha(solidity));
        }
        Painter.SetGrid(indices, first, 3, Columns);
    }

    /// <summary>Nets of light that glide over the sand.</summary>
    void DrawShimmer(float time)
    {
        const int Lines = 9;
        for (int line = 0; line < Lines; line++)
        {
            float depth = (line + 0.5f) / Lines;
            var vertices = _painter.Take(null, Columns * 2, (Columns - 1) * 6, out var indices, out int first);
            for (int column = 0; column < Columns; column++)
            {
                float x = column / (Columns - 1f), far = x * _aspect;
                float top = Ridge(x, 0.6f, 0.022f, 1.9f, Ground) * depth * 0.96f;
                float wave = MathF.Sin(far * 21 + line * 2.3f + time * 0.9f) + MathF.Sin(far * 13 - line * 1.7f - time * 0.7f);
                float light = MathF.Max(0, MathF.Sin(far * 17 - time * 0.6f + line * 4.1f) + MathF.Sin(far * 6.1f + time * 0.5f + line)) * 0.13f * Rays;
                float middle = top + wave * 0.0035f, half = 0.0012f + 0.0022f * (1 - depth);
                var color = new Color(1, 1, 0.9f, light);
                vertices[column] = At(x, middle + half, color, glows: true);
                vertices[Columns + column] = At(x, middle - half, color, glows: true);
            }
            Painter.SetGrid(indices, first, 2, Columns);
        }
    }

    /// <summary>The height of a ridge, which keeps its shape in windows of any width.</summary>
    float Ridge(float x, float seed, float swing, float waves, float height)
    {
        float far = (x - 0.5f) * _aspect * waves;
        return height + swing * (MathF.Sin(far * 2.1f + seed) + 0.5f * MathF.Sin(far * 4.7f + seed * 2.3f));
    }

    Vertex At(float x, float y, Color color, bool glows = false)
    {
        uint bytes = _painter.Bytes(color * Color);
        return new Vertex(_origin + _across * x + _up * y, default, glows ? bytes & 0xffffff : bytes);
    }
}

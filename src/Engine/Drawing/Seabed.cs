using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>
/// A picture of the ground behind everything, over which the waves throw their net of light. It fills what the camera sees and is upright from
/// whichever side that looks. It is stretched to the window's proportions as far as nobody minds, so that its rim stays at the rim; then it is cut.
/// </summary>
public sealed class Seabed : Visual, ITextured
{
    const float Narrowest = 0.85f, Widest = 1.35f;
    const int Columns = 17, Rows = 9, NetSize = 512, Meshes = 6;

    Texture? _net;

    [Setting]
    public Sprite? Picture { get; set; }

    /// <summary>The colour of the net; its alpha is the strength.</summary>
    [Setting]
    public Color LightColor { get; set; } = new(0.8f, 1, 1, 0.2f);

    /// <summary>
    /// For a camera that moves, or things that stand on what it shows: how far the picture reaches along x and z. It then lies on the level ground, about
    /// the object's z, and repeats along x.
    /// </summary>
    [Setting]
    public Vector2 Tile { get; set; }

    /// <summary>How far a point of the picture moves away from the middle when the window is so many times as wide for its height as the picture.</summary>
    internal static Vector2 Stretch(float wider) => new(Math.Max(wider, Narrowest), Math.Max(wider / Widest, 1));

    public void SetMainTexture(Sprite picture) => Picture = picture;

    public override void Draw(Painter painter)
    {
        if (!Picture.Exists())
            return;
        var camera = painter.Camera;
        float distance = camera.Far * 0.99f, time = (float)(World.Current.Time.Now % 3600);
        var origin = camera.ViewportToWorld(new Vector3(0, 1, distance));
        var across = camera.ViewportToWorld(new Vector3(1, 1, distance)) - origin;
        var down = camera.ViewportToWorld(new Vector3(0, 0, distance)) - origin;
        float wider = across.Length() / down.Length() / (Picture.Size.X / Picture.Size.Y);
        wider /= Math.Clamp(wider, Narrowest, Widest);
        var shown = wider > 1 ? new Vector2(1, 1 / wider) : new Vector2(wider, 1);
        Span<Vertex> vertices = stackalloc Vertex[Columns * Rows];
        Span<ushort> indices = stackalloc ushort[(Columns - 1) * (Rows - 1) * 6];
        for (int i = 0; i < vertices.Length; i++)
        {
            var at = new Vector2(i % Columns / (Columns - 1f), i / Columns / (Rows - 1f));
            var uv = new Vector2(0.5f) + (at - new Vector2(0.5f)) * shown;
            if (Tile != Vector2.Zero)
                uv = OnTile(origin + across * at.X + down * at.Y, camera.Transform.Forward);
            // Patches of sun wander over the ground.
            float sun = 0.7f + 0.3f * MathF.Sin(uv.X * 11 + time * 0.31f) * MathF.Cos(uv.Y * 6 - time * 0.23f + uv.X * 4);
            var light = LightColor.WithAlpha(LightColor.A * sun * (1 - 0.35f * uv.Y));
            vertices[i] = new Vertex(origin + across * at.X + down * at.Y, uv, painter.Bytes(light));
        }
        Painter.SetGrid(indices, 0, Rows, Columns);
        _net ??= new Texture("net of light", NetSize, NetSize, PaintNet());
        painter.Seabed(vertices, indices, Picture.Texture, _net, time);
    }

    protected override void OnDestroyed() => _net.Destroy();

    Vector2 OnTile(Vector3 point, Vector3 sight)
    {
        var ground = point - sight * (point.Y / sight.Y) - Transform.Position;
        return new Vector2(ground.X / Tile.X, 0.5f - ground.Z / Tile.Y);
    }

    /// <summary>Bright seams between cells around strewn points, bent by waves. It joins itself at all four edges.</summary>
    static uint[] PaintNet()
    {
        var random = new Random(7);
        var points = new Vector2[Meshes * Meshes];
        for (int i = 0; i < points.Length; i++)
            points[i] = new Vector2(0.1f) + new Vector2(random.NextSingle(), random.NextSingle()) * 0.8f;
        var pixels = new uint[NetSize * NetSize];
        Parallel.For(0, NetSize, row =>
        {
            for (int column = 0; column < NetSize; column++)
            {
                float u = column * MathF.Tau / NetSize, v = row * MathF.Tau / NetSize;
                float x = (u / MathF.Tau + 1) * Meshes + 0.13f * MathF.Sin(v * 5 + u * 2) + 0.05f * MathF.Sin(v * 11);
                float y = (v / MathF.Tau + 1) * Meshes + 0.13f * MathF.Sin(u * 4 - v) + 0.05f * MathF.Sin(u * 13);
                float nearest = 9, next = 9;
                for (int cell = 0; cell < 9; cell++)
                {
                    int cellX = (int)x + cell % 3 - 1, cellY = (int)y + cell / 3 - 1;
                    var point = points[cellY % Meshes * Meshes + cellX % Meshes];
                    float dx = cellX + point.X - x, dy = cellY + point.Y - y, gap = MathF.Sqrt(dx * dx + dy * dy);
                    (nearest, next) = (MathF.Min(nearest, gap), MathF.Min(next, MathF.Max(nearest, gap)));
                }
                float light = MathF.Exp((nearest - next) * 9) * (0.35f + nearest);
                pixels[row * NetSize + column] = new Color(light, light, light).ToBytes();
            }
        });
        return pixels;
    }
}

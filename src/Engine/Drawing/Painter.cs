using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>What a visual draws with. Neighbours with the same picture reach the device in one piece.</summary>
public sealed class Painter
{
    readonly IDrawingDevice _device;
    Vertex[] _vertices = new Vertex[1024];
    ushort[] _indices = new ushort[1536];
    int _vertexCount;
    int _indexCount;
    int _texture;
    int _solidCount;
    Vector4 _toLight;
    Vector4 _viewer;
    Light? _sun;
    bool _isSunlit;
    Rect? _clip;
    Rect? _clipArea;
    Rect _pixels;
    Matrix4x4 _viewProjection;
    float _light = 1;
    bool _addsLight;

    internal Painter(IDrawingDevice device) => _device = device;

    /// <summary>The camera that draws now.</summary>
    public Camera Camera { get; private set; } = null!;

    /// <summary>What the groups above the visual leave of its alpha.</summary>
    public float Alpha { get; private set; } = 1;

    /// <summary>Pixels of the window for one world unit, for the interface's camera: text is made to measure.</summary>
    public float PixelsPerUnit { get; private set; }

    /// <summary>Draws a rectangle of the plane of a transform. The texture's area is given from its upper left corner, 0 to 1.</summary>
    public void Quad(Transform transform, Rect area, Rect uv, Texture? texture, Color color) =>
        Quad(transform.ToWorldMatrix, area, uv, texture, Bytes(color), Bytes(color));

    /// <summary>The same with one colour above and one below.</summary>
    public void Quad(in Matrix4x4 toWorld, Rect area, Rect uv, Texture? texture, uint top, uint bottom)
    {
        var max = area.Max;
        var span = Take(texture, 4, 6, out var indices, out int first);
        span[0] = new Vertex(Vector3.Transform(new Vector3(area.Min.X, max.Y, 0), toWorld), uv.Min, top);
        span[1] = new Vertex(Vector3.Transform(new Vector3(max, 0), toWorld), new Vector2(uv.Max.X, uv.Min.Y), top);
        span[2] = new Vertex(Vector3.Transform(new Vector3(max.X, area.Min.Y, 0), toWorld), uv.Max, bottom);
        span[3] = new Vertex(Vector3.Transform(new Vector3(area.Min, 0), toWorld), new Vector2(uv.Min.X, uv.Max.Y), bottom);
        SetQuad(indices, first);
    }

    /// <summary>
    /// Room for own triangles with one texture (null: plain colour). The indices count from <paramref name="first"/> on; the colours come
    /// from <see cref="Bytes"/>.
    /// </summary>
    public Span<Vertex> Take(Texture? texture, int vertices, int indices, out Span<ushort> indexSpan, out int first)
    {
        int handle = texture.Exists() ? texture.Handle : 0;
        if (handle != _texture || _vertexCount + vertices > ushort.MaxValue)
            Flush();
        _texture = handle;
        if (_vertexCount + vertices > _vertices.Length)
            Array.Resize(ref _vertices, Math.Max(_vertices.Length * 2, _vertexCount + vertices));
        if (_indexCount + indices > _indices.Length)
            Array.Resize(ref _indices, Math.Max(_indices.Length * 2, _indexCount + indices));
        first = _vertexCount;
        indexSpan = _indices.AsSpan(_indexCount, indices);
        var result = _vertices.AsSpan(_vertexCount, vertices);
        _vertexCount += vertices;
        _indexCount += indices;
        return result;
    }

    /// <summary>
    /// Draws a model; the caller fills in movement and colours. Where the view goes by order alone, the solid covers all before it and is
    /// covered by all after it. False when it is out of sight.
    /// </summary>
    public bool Solid(Model model, in Matrix4x4 toWorld, ref MeshLook look)
    {
        float scale = MathF.Sqrt(MathF.Max(toWorld.M11 * toWorld.M11 + toWorld.M12 * toWorld.M12 + toWorld.M13 * toWorld.M13,
            MathF.Max(toWorld.M21 * toWorld.M21 + toWorld.M22 * toWorld.M22 + toWorld.M23 * toWorld.M23,
                toWorld.M31 * toWorld.M31 + toWorld.M32 * toWorld.M32 + toWorld.M33 * toWorld.M33)));
        // Bending fish reach a little out of their box.
        float radius = model.Size.Length() * 0.6f * scale;
        var center = Vector3.Transform(model.Center, toWorld);
        var clip = Vector4.Transform(center, _viewProjection);
        float distance = MathF.Abs(clip.W) + 1e-3f;
        // How much of the view it takes to each side and up.
        float across = radius / distance * new Vector3(_viewProjection.M11, _viewProjection.M21, _viewProjection.M31).Length();
        float up = radius / distance * new Vector3(_viewProjection.M12, _viewProjection.M22, _viewProjection.M32).Length();
        if (MathF.Abs(clip.X) / distance > 1 + across || MathF.Abs(clip.Y) / distance > 1 + up)
            return false;
        Flush();
        look.ToWorld = toWorld;
        look.Light = _toLight;
        look.Viewer = _viewer;
        look.Depth = Camera.TestsDepth ? new Vector4(1, 0, 0, 0) : DepthSlice(center, radius);
        look.Tint *= new Vector4(_light, _light, _light, Alpha);
        if (_isSunlit)
        {
            var color = _sun!.Color;
            look.Light = new Vector4(-_sun.Transform.Forward, 0);
            var shine = new Vector3(color.R, color.G, color.B) * _sun.Intensity;
            float power = 1 / _sun.Gamma;
            look.Tint *= new Vector4(MathF.Pow(shine.X, power), MathF.Pow(shine.Y, power), MathF.Pow(shine.Z, power), 1);
        }
        if (Camera.TestsDepth && World.Current.Drawing.Fog is { IsActive: true } fog)
        {
            var over = fog.Over(new Color(look.Flash.X, look.Flash.Y, look.Flash.Z, look.Flash.W), Vector3.Distance(center, Camera.Transform.Position));
            look.Flash = new Vector4(over.R, over.G, over.B, over.A);
        }
        // Small solids are drawn with fewer corners: nobody sees them, but a machine without a graphics card pays for each.
        _device.DrawMesh(model.Mesh(up * _pixels.Height), model.Skin, look, _clip);
        return true;
    }

    /// <summary>A colour as vertices have it, dimmed by the groups above.</summary>
    public uint Bytes(Color color)
    {
        float alpha = color.A * Alpha;
        float strength = alpha * _light;
        uint bytes = new Color(color.R * strength, color.G * strength, color.B * strength, alpha).ToBytes();
        return _addsLight ? bytes & 0xffffff : bytes;
    }

    /// <summary>Writes the two triangles of a quad whose corners go round.</summary>
    public static void SetQuad(Span<ushort> indices, int first)
    {
        indices[0] = (ushort)first;
        indices[1] = (ushort)(first + 1);
        indices[2] = (ushort)(first + 2);
        indices[3] = (ushort)first;
        indices[4] = (ushort)(first + 2);
        indices[5] = (ushort)(first + 3);
    }

    /// <summary>Writes the triangles between rows of equally many corners.</summary>
    public static void SetGrid(Span<ushort> indices, int first, int rows, int columns)
    {
        int at = 0;
        for (int row = 0; row < rows - 1; row++)
        {
            for (int column = 0; column < columns - 1; column++, at += 6)
            {
                int corner = first + row * columns + column;
                indices[at] = indices[at + 3] = (ushort)corner;
                indices[at + 1] = (ushort)(corner + 1);
                indices[at + 2] = indices[at + 4] = (ushort)(corner + columns + 1);
                indices[at + 5] = (ushort)(corner + columns);
            }
        }
    }

    /// <summary>Where the camera shows a point, in pixels of the window.</summary>
    public Vector2 ToPixels(Vector3 point)
    {
        var clip = Vector4.Transform(point, _viewProjection);
        return _pixels.Min + (new Vector2(clip.X, clip.Y) / (clip.W == 0 ? 1 : clip.W) + Vector2.One) / 2 * _pixels.Size;
    }

    internal void Seabed(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices, Texture picture, Texture net, float time)
    {
        Flush();
        _device.DrawSeabed(vertices, indices, picture.Handle, net.Handle, time);
    }

    internal void Begin(Camera camera, in View view, Light? sun)
    {
        Camera = camera;
        _sun = sun;
        PixelsPerUnit = camera.IsOrthographic ? view.Pixels.Height / (2 * camera.OrthographicSize) : 100;
        _pixels = view.Pixels;
        _viewProjection = view.ViewProjection;
        (_clipArea, _clip) = (null, null);
        var (up, right, forward) = (camera.Transform.Up, camera.Transform.Right, camera.Transform.Forward);
        _toLight = new Vector4(Vector3.Normalize(up - right * 0.45f - forward * 0.75f), 0);
        _viewer = new Vector4(-forward, 0);
        if (view.Clear != null)
            _solidCount = 0;
        _device.Begin(view);
    }

    internal void Draw(in DrawList.Entry entry)
    {
        if (entry.Context.Clip != _clipArea)
        {
            Flush();
            _clipArea = entry.Context.Clip;
            _clip = _clipArea is { } area ? ToPixels(area) : null;
        }
        if (_clip is { Width: <= 0 } or { Height: <= 0 })
            return;
        Alpha = entry.Context.Alpha;
        _isSunlit = _sun != null && (_sun.CullingMask >> entry.Visual.Object.Layer & 1) != 0;
        float light = entry.Context.Light;
        _light = Math.Min(1, 1 + light);
        entry.Visual.Draw(this);
        if (light <= 0 || entry.Visual is not Image)
            return;
        // Drawn over itself once more as pure light; the letters on it stay dark.
        (_light, _addsLight) = (light, true);
        entry.Visual.Draw(this);
        _addsLight = false;
    }

    Rect ToPixels(Rect area)
    {
        var min = ToPixels(new Vector3(area.Min, 0));
        return new Rect(min, ToPixels(new Vector3(area.Max, 0)) - min);
    }

    internal void Flush()
    {
        if (_indexCount > 0)
            _device.DrawTriangles(_vertices.AsSpan(0, _vertexCount), _indices.AsSpan(0, _indexCount), _texture, _clip);
        _vertexCount = 0;
        _indexCount = 0;
    }

    /// <summary>Draws what has been taken since the last flush as the view's backdrop: it lies behind all solids, and hardly ever changes.</summary>
    internal void FlushBackdrop()
    {
        _device.DrawBackdrop(_vertices.AsSpan(0, _vertexCount), _indices.AsSpan(0, _indexCount));
        _vertexCount = 0;
        _indexCount = 0;
    }

    /// <summary>
    /// The views of a frame use the farther half of the depth buffer. Each solid of the interface gets a thin slice of the nearer half, in
    /// front of the one before it.
    /// </summary>
    Vector4 DepthSlice(Vector3 center, float radius)
    {
        const float Slice = 1f / 512;
        float depth = Vector4.Transform(center, _viewProjection).Z;
        float span = 2 * radius * new Vector3(_viewProjection.M13, _viewProjection.M23, _viewProjection.M33).Length();
        float factor = Slice / MathF.Max(span, 1e-9f);
        float middle = -(Math.Min(_solidCount++, 510) + 0.5f) * Slice;
        return new Vector4(factor, middle - depth * factor, 0, 0);
    }
}

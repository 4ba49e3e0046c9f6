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

    /// <summary>Where the camera shows a point, in pixels of the window.</summary>
    public Vector2 ToPixels(Vector3 point)
    {
        var clip = Vector4.Transform(point, _viewProjection);
        return _pixels.Min + (new Vector2(clip.X, clip.Y) / (clip.W == 0 ? 1 : clip.W) + Vector2.One) / 2 * _pixels.Size;
    }

    internal void Begin(Camera camera, in View view)
    {
        Camera = camera;
        PixelsPerUnit = camera.IsOrthographic ? view.Pixels.Height / (2 * camera.OrthographicSize) : 100;
        _pixels = view.Pixels;
        _viewProjection = view.ViewProjection;
        (_clipArea, _clip) = (null, null);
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
        float light = entry.Context.Light;
        _light = Math.Min(1, 1 + light);
        entry.Visual.Draw(this);
        if (light <= 0)
            return;
        // Drawn over itself once more as pure light.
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
}

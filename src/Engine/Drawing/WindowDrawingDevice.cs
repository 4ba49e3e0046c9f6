using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Oxnyl.Engine;

/// <summary>Draws into the open window.</summary>
sealed unsafe class WindowDrawingDevice : IDrawingDevice
{
    const int MaxVertices = 1 << 16;
    const int MaxIndices = MaxVertices * 3 / 2;

    const string VertexCode = """
        #version 330
        in vec3 position; in vec2 uv; in vec4 color;
        out vec2 texturePoint; out vec4 tint;
        uniform mat4 viewProjection;
        void main() {
            texturePoint = uv;
            tint = color;
            gl_Position = vec4(position, 1.0) * viewProjection;
        }
        """;

    const string PixelCode = """
        #version 330
        in vec2 texturePoint; in vec4 tint;
        out vec4 result;
        uniform sampler2D picture;
        void main() {
            result = texture(picture, texturePoint) * tint;
            if (result.a + result.r + result.g + result.b <= 0.002) discard;
        }
        """;

    readonly uint _shader;
    readonly int _viewProjectionAt;
    readonly uint _array;
    readonly uint _vertices;
    readonly uint _indices;
    readonly uint _white;
    View _view;

    public WindowDrawingDevice()
    {
        _shader = CompileShader(VertexCode, PixelCode);
        _viewProjectionAt = Uniform(_shader, "viewProjection");
        _array = Rlgl.LoadVertexArray();
        Rlgl.EnableVertexArray(_array);
        _vertices = Rlgl.LoadVertexBuffer(null, MaxVertices * sizeof(Vertex), true);
        Attribute("position", 3, isByte: false, 0);
        Attribute("uv", 2, isByte: false, 12);
        Attribute("color", 4, isByte: true, 20);
        _indices = Rlgl.LoadVertexBufferElement(null, MaxIndices * sizeof(ushort), true);
        Rlgl.DisableVertexArray();
        uint white = uint.MaxValue;
        _white = Rlgl.LoadTexture(&white, 1, 1, PixelFormat.UncompressedR8G8B8A8, 1);
        Rlgl.DisableBackfaceCulling();
    }

    public Vector2 Size => new(Raylib.GetRenderWidth(), Raylib.GetRenderHeight());

    public int CreateTexture(int width, int height, ReadOnlySpan<uint> pixels, bool smoothWhenSmall)
    {
        uint texture;
        fixed (uint* data = pixels)
            texture = Rlgl.LoadTexture(data, width, height, PixelFormat.UncompressedR8G8B8A8, 1);
        Rlgl.TextureParameters(texture, Rlgl.TEXTURE_WRAP_S, Rlgl.TEXTURE_WRAP_CLAMP);
        Rlgl.TextureParameters(texture, Rlgl.TEXTURE_WRAP_T, Rlgl.TEXTURE_WRAP_CLAMP);
        int minFilter = Rlgl.TEXTURE_FILTER_LINEAR;
        if (smoothWhenSmall)
        {
            int levels;
            Rlgl.GenTextureMipmaps(texture, width, height, PixelFormat.UncompressedR8G8B8A8, &levels);
            minFilter = Rlgl.TEXTURE_FILTER_MIP_LINEAR;
        }
        Rlgl.TextureParameters(texture, Rlgl.TEXTURE_MIN_FILTER, minFilter);
        Rlgl.TextureParameters(texture, Rlgl.TEXTURE_MAG_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
        return (int)texture;
    }

    public void UpdateTexture(int texture, int x, int y, int width, int height, ReadOnlySpan<uint> pixels)
    {
        fixed (uint* data = pixels)
            Rlgl.UpdateTexture((uint)texture, x, y, width, height, PixelFormat.UncompressedR8G8B8A8, data);
    }

    public void DestroyTexture(int texture) => Rlgl.UnloadTexture((uint)texture);

    public void Begin(in View view)
    {
        _view = view;
        Rlgl.DrawRenderBatchActive();
        Rlgl.Viewport((int)view.Pixels.Min.X, (int)view.Pixels.Min.Y, (int)view.Pixels.Width, (int)view.Pixels.Height);
        Rlgl.EnableDepthMask();
        if (view.Clear is { } color)
        {
            uint bytes = color.ToBytes();
            Rlgl.ClearColor((byte)bytes, (byte)(bytes >> 8), (byte)(bytes >> 16), (byte)(bytes >> 24));
            Rlgl.ClearScreenBuffers();
        }
    }

    public void DrawTriangles(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices, int texture, Rect? clip)
    {
        if (clip is { } area)
        {
            Rlgl.EnableScissorTest();
            Rlgl.Scissor((int)area.Min.X, (int)area.Min.Y, (int)MathF.Ceiling(area.Width), (int)MathF.Ceiling(area.Height));
        }
        if (_view.TestsDepth)
            Rlgl.EnableDepthTest();
        else
            Rlgl.DisableDepthTest();
        Rlgl.DisableDepthMask();
        Rlgl.EnableColorBlend();
        Rlgl.SetBlendMode(BlendMode.AlphaPremultiply);
        Rlgl.EnableShader(_shader);
        Rlgl.SetUniformMatrix(_viewProjectionAt, _view.ViewProjection);
        Rlgl.ActiveTextureSlot(0);
        Rlgl.EnableTexture(texture == 0 ? _white : (uint)texture);
        Rlgl.EnableVertexArray(_array);
        fixed (Vertex* data = vertices)
            Rlgl.UpdateVertexBuffer(_vertices, data, vertices.Length * sizeof(Vertex), 0);
        fixed (ushort* data = indices)
            Rlgl.UpdateVertexBufferElements(_indices, data, indices.Length * sizeof(ushort), 0);
        Rlgl.DrawVertexArrayElements(0, indices.Length, null);
        Rlgl.DisableVertexArray();
        Rlgl.DisableShader();
        if (clip != null)
            Rlgl.DisableScissorTest();
    }

    public uint[] ReadPixels()
    {
        int width = (int)Size.X, height = (int)Size.Y;
        var pixels = new uint[width * height];
        byte* data = Rlgl.ReadScreenPixels(width, height);
        new ReadOnlySpan<uint>(data, pixels.Length).CopyTo(pixels);
        Raylib.MemFree(data);
        return pixels;
    }

    static uint CompileShader(string vertexCode, string pixelCode)
    {
        fixed (byte* vertex = Text(vertexCode), pixel = Text(pixelCode))
            return Rlgl.LoadShaderCode((sbyte*)vertex, (sbyte*)pixel);
    }

    static int Uniform(uint shader, string name)
    {
        fixed (byte* text = Text(name))
            return Rlgl.GetLocationUniform(shader, (sbyte*)text);
    }

    static byte[] Text(string text) => System.Text.Encoding.ASCII.GetBytes(text + '\0');

    void Attribute(string name, int parts, bool isByte, int offset)
    {
        const int Float = 0x1406, Byte = 0x1401;
        uint at;
        fixed (byte* text = Text(name))
            at = (uint)Rlgl.GetLocationAttrib(_shader, (sbyte*)text);
        Rlgl.SetVertexAttribute(at, parts, isByte ? Byte : Float, isByte, sizeof(Vertex), offset);
        Rlgl.EnableVertexAttribute(at);
    }
}

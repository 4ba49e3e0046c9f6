using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Oxnyl.Engine;

/// <summary>Draws into the open window.</summary>
sealed unsafe class WindowDrawingDevice : IDrawingDevice
{
    const int MaxVertices = 1 << 16;
    const int MaxIndices = MaxVertices * 3 / 2;

    readonly uint _shader = CompileShader(Shaders.Vertex, Shaders.Pixel);
    readonly uint _plainShader = CompileShader(Shaders.Vertex, Shaders.PlainPixel);
    readonly int _viewProjectionAt;
    readonly int _plainViewProjectionAt;
    readonly uint _array;
    readonly uint _vertices;
    readonly uint _indices;
    readonly SolidShader _solidShader = new("");
    readonly SolidShader _dissolvingShader = new("#define DISSOLVES\n");
    readonly Dictionary<int, Solid> _solids = [];
    (uint Shader, int ViewProjectionAt, int TimeAt, int NetAt) _seabed;

    /// <summary>The frame buffers of the textures that are drawn into.</summary>
    readonly Dictionary<int, uint> _targets = [];
    readonly bool _hasGraphicsCard;
    int _lastSolid;
    View _view;
    Vector2 _size;

    public WindowDrawingDevice(bool hasGraphicsCard)
    {
        _hasGraphicsCard = hasGraphicsCard;
        _viewProjectionAt = Uniform(_shader, "viewProjection");
        _plainViewProjectionAt = Uniform(_plainShader, "viewProjection");
        _array = Rlgl.LoadVertexArray();
        Rlgl.EnableVertexArray(_array);
        _vertices = Rlgl.LoadVertexBuffer(null, MaxVertices * sizeof(Vertex), true);
        Attribute(0, 3, isByte: false, sizeof(Vertex), 0);
        Attribute(1, 2, isByte: false, sizeof(Vertex), 12);
        Attribute(2, 4, isByte: true, sizeof(Vertex), 20);
        _indices = Rlgl.LoadVertexBufferElement(null, MaxIndices * sizeof(ushort), true);
        Rlgl.DisableVertexArray();
        Rlgl.DisableBackfaceCulling();
        // The library remembers the blending of an earlier window, and would not set it again for this one.
        Rlgl.SetBlendMode(BlendMode.Alpha);
    }

    public string Name { get; } = ReadName();

    public Vector2 Size
    {
        get
        {
            // A minimised window has no size on Windows, but the game in it goes on.
            if (!Raylib.IsWindowMinimized())
                _size = new Vector2(Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
            return _size;
        }
    }

    public int CreateTexture(int width, int height, ReadOnlySpan<uint> pixels, bool smoothWhenSmall)
    {
        if (!smoothWhenSmall)
        {
            fixed (uint* data = pixels)
                return CreateTexture(width, height, data, PixelFormat.UncompressedR8G8B8A8, levels: 1);
        }
        // Large arrays would lie about until the next full collection.
        int length = Mipmaps.Length(width, height);
        uint* all = (uint*)NativeMemory.AllocZeroed((nuint)length, sizeof(uint));
        pixels.CopyTo(new Span<uint>(all, length));
        Mipmaps.Complete(new Span<uint>(all, length), width, height);
        int texture = CreateTexture(width, height, all, PixelFormat.UncompressedR8G8B8A8, Mipmaps.Levels(width, height));
        NativeMemory.Free(all);
        if (!_hasGraphicsCard)
        {
            // Blending two copies doubles a processor's work: it takes one, and always the larger.
            Rlgl.TextureParameters((uint)texture, Rlgl.TEXTURE_MIN_FILTER, Rlgl.TEXTURE_FILTER_LINEAR_MIP_NEAREST);
            Rlgl.TextureParameters((uint)texture, Rlgl.TEXTURE_MIPMAP_BIAS_RATIO, -50);
        }
        return texture;
    }

    public int CreateGreyTexture(int width, int height) => CreateTexture(width, height, null, PixelFormat.UncompressedGrayAlpha, levels: 1);

    static int CreateTexture(int width, int height, void* pixels, PixelFormat format, int levels)
    {
        uint texture = Rlgl.LoadTexture(pixels, width, height, format, levels);
        Rlgl.TextureParameters(texture, Rlgl.TEXTURE_WRAP_S, Rlgl.TEXTURE_WRAP_CLAMP);
        Rlgl.TextureParameters(texture, Rlgl.TEXTURE_WRAP_T, Rlgl.TEXTURE_WRAP_CLAMP);
        Rlgl.TextureParameters(texture, Rlgl.TEXTURE_MIN_FILTER, levels > 1 ? Rlgl.TEXTURE_FILTER_MIP_LINEAR : Rlgl.TEXTURE_FILTER_LINEAR);
        Rlgl.TextureParameters(texture, Rlgl.TEXTURE_MAG_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
        return (int)texture;
    }

    public int CreateTarget(int width, int height)
    {
        int texture = CreateTexture(width, height, default, smoothWhenSmall: false);
        uint buffer = _targets[texture] = Rlgl.LoadFramebuffer();
        Rlgl.FramebufferAttach(buffer, (uint)texture, FramebufferAttachType.ColorChannel0, FramebufferAttachTextureType.Texture2D, 0);
        Rlgl.FramebufferAttach(buffer, Rlgl.LoadTextureDepth(width, height, true), FramebufferAttachType.Depth, FramebufferAttachTextureType.Renderbuffer, 0);
        return texture;
    }

    public void UpdateGreyTexture(int texture, int x, int y, int width, int height, ReadOnlySpan<ushort> pixels)
    {
        fixed (ushort* data = pixels)
            Rlgl.UpdateTexture((uint)texture, x, y, width, height, PixelFormat.UncompressedGrayAlpha, data);
    }

    public void DestroyTexture(int texture)
    {
        if (_targets.Remove(texture, out uint buffer))
            Rlgl.UnloadFramebuffer(buffer);
        Rlgl.UnloadTexture((uint)texture);
    }

    public void Begin(in View view)
    {
        _view = view;
        Rlgl.DrawRenderBatchActive();
        Rlgl.EnableFramebuffer(_targets.GetValueOrDefault(view.Target));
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
        Clip(clip);
        if (_view.TestsDepth)
            Rlgl.EnableDepthTest();
        else
            Rlgl.DisableDepthTest();
        Rlgl.DisableDepthMask();
        Rlgl.EnableColorBlend();
        Rlgl.SetBlendMode(BlendMode.AlphaPremultiply);
        if (texture == 0)
        {
            Rlgl.EnableShader(_plainShader);
            Rlgl.SetUniformMatrix(_plainViewProjectionAt, _view.ViewProjection);
        }
        else
        {
            Rlgl.EnableShader(_shader);
            Rlgl.SetUniformMatrix(_viewProjectionAt, _view.ViewProjection);
            Rlgl.ActiveTextureSlot(0);
            Rlgl.EnableTexture((uint)texture);
        }
        Send(vertices, indices);
        if (clip != null)
            Rlgl.DisableScissorTest();
    }

    public void DrawSeabed(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices, int picture, int net, float time)
    {
        if (_seabed.Shader == 0)
        {
            uint shader = CompileShader(Shaders.SeabedVertex, Shaders.SeabedPixel);
            _seabed = (shader, Uniform(shader, "viewProjection"), Uniform(shader, "time"), Uniform(shader, "net"));
        }
        // The picture is never shown much smaller than it is, and blending with its smaller copies doubles the cost.
        Rlgl.TextureParameters((uint)picture, Rlgl.TEXTURE_MIN_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
        // The net is soft and fine enough to do without any blending.
        Rlgl.TextureParameters((uint)net, Rlgl.TEXTURE_MIN_FILTER, Rlgl.TEXTURE_FILTER_NEAREST);
        Rlgl.TextureParameters((uint)net, Rlgl.TEXTURE_MAG_FILTER, Rlgl.TEXTURE_FILTER_NEAREST);
        Rlgl.TextureParameters((uint)net, Rlgl.TEXTURE_WRAP_S, Rlgl.TEXTURE_WRAP_REPEAT);
        Rlgl.TextureParameters((uint)net, Rlgl.TEXTURE_WRAP_T, Rlgl.TEXTURE_WRAP_REPEAT);
        Rlgl.EnableDepthTest();
        Rlgl.DisableDepthMask();
        Rlgl.DisableColorBlend();
        Rlgl.EnableShader(_seabed.Shader);
        Rlgl.SetUniformMatrix(_seabed.ViewProjectionAt, _view.ViewProjection);
        Rlgl.SetUniform(_seabed.TimeAt, &time, (int)ShaderUniformDataType.Float, 1);
        int slot = 1;
        Rlgl.SetUniform(_seabed.NetAt, &slot, (int)ShaderUniformDataType.Int, 1);
        Rlgl.ActiveTextureSlot(slot);
        Rlgl.EnableTexture((uint)net);
        Rlgl.ActiveTextureSlot(0);
        Rlgl.EnableTexture((uint)picture);
        Send(vertices, indices);
    }

    void Send(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices)
    {
        Rlgl.EnableVertexArray(_array);
        fixed (Vertex* data = vertices)
            Rlgl.UpdateVertexBuffer(_vertices, data, vertices.Length * sizeof(Vertex), 0);
        fixed (ushort* data = indices)
            Rlgl.UpdateVertexBufferElements(_indices, data, indices.Length * sizeof(ushort), 0);
        Rlgl.DrawVertexArrayElements(0, indices.Length, null);
        Rlgl.DisableVertexArray();
        Rlgl.DisableShader();
    }

    public int CreateMesh(ReadOnlySpan<MeshVertex> vertices, ReadOnlySpan<ushort> indices)
    {
        uint array = Rlgl.LoadVertexArray(), vertexBuffer, indexBuffer;
        Rlgl.EnableVertexArray(array);
        fixed (MeshVertex* data = vertices)
            vertexBuffer = Rlgl.LoadVertexBuffer(data, vertices.Length * sizeof(MeshVertex), false);
        Attribute(0, 3, isByte: false, sizeof(MeshVertex), 0);
        Attribute(1, 3, isByte: false, sizeof(MeshVertex), 12);
        Attribute(2, 2, isByte: false, sizeof(MeshVertex), 24);
        Attribute(3, 4, isByte: true, sizeof(MeshVertex), 32);
        Attribute(4, 2, isByte: false, sizeof(MeshVertex), 36);
        fixed (ushort* data = indices)
            indexBuffer = Rlgl.LoadVertexBufferElement(data, indices.Length * sizeof(ushort), false);
        Rlgl.DisableVertexArray();
        _solids[++_lastSolid] = new Solid(array, vertexBuffer, indexBuffer, indices.Length);
        return _lastSolid;
    }

    public void DestroyMesh(int mesh)
    {
        if (!_solids.Remove(mesh, out var solid))
            return;
        Rlgl.UnloadVertexArray(solid.Array);
        Rlgl.UnloadVertexBuffer(solid.Vertices);
        Rlgl.UnloadVertexBuffer(solid.Indices);
    }

    public void DrawMesh(int mesh, int texture, in MeshLook look, Rect? clip)
    {
        var solid = _solids[mesh];
        Clip(clip);
        Rlgl.EnableDepthTest();
        Rlgl.EnableDepthMask();
        Rlgl.EnableBackfaceCulling();
        // A mirrored solid shows its faces the other way round.
        Rlgl.SetCullFace(look.ToWorld.GetDeterminant() < 0 ? 1 : 0);
        if (look.Tint.W < 1)
            Rlgl.EnableColorBlend();
        else
            Rlgl.DisableColorBlend();
        Rlgl.SetBlendMode(BlendMode.AlphaPremultiply);
        (look.Body.Z > 0 ? _dissolvingShader : _solidShader).Use(_view.ViewProjection, look);
        Rlgl.ActiveTextureSlot(0);
        Rlgl.EnableTexture((uint)texture);
        Rlgl.EnableVertexArray(solid.Array);
        Rlgl.DrawVertexArrayElements(0, solid.Count, null);
        Rlgl.DisableVertexArray();
        Rlgl.DisableShader();
        Rlgl.DisableBackfaceCulling();
        if (clip != null)
            Rlgl.DisableScissorTest();
    }

    static void Clip(Rect? clip)
    {
        if (clip is not { } area)
            return;
        Rlgl.EnableScissorTest();
        Rlgl.Scissor((int)area.Min.X, (int)area.Min.Y, (int)MathF.Ceiling(area.Width), (int)MathF.Ceiling(area.Height));
    }

    /// <summary>The driver adds its own versions in brackets.</summary>
    static string ReadName()
    {
        const uint renderer = 0x1F01;
        string library = OperatingSystem.IsWindows() ? "opengl32.dll"
            : OperatingSystem.IsMacOS() ? "/System/Library/Frameworks/OpenGL.framework/OpenGL"
            : "libGL.so.1";
        if (!NativeLibrary.TryLoad(library, out nint driver) || !NativeLibrary.TryGetExport(driver, "glGetString", out nint getString))
            return "";
        return Marshal.PtrToStringUTF8(((delegate* unmanaged<uint, nint>)getString)(renderer))?.Split(" (")[0] ?? "";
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

    static void Attribute(uint at, int parts, bool isByte, int size, int offset)
    {
        const int Float = 0x1406, Byte = 0x1401;
        Rlgl.SetVertexAttribute(at, parts, isByte ? Byte : Float, isByte, size, offset);
        Rlgl.EnableVertexAttribute(at);
    }

    /// <summary>Compiled when it is first used.</summary>
    sealed class SolidShader(string defines)
    {
        uint _shader;
        int _viewProjectionAt;
        int _lookAt;

        public void Use(in Matrix4x4 viewProjection, in MeshLook look)
        {
            if (_shader == 0)
            {
                _shader = CompileShader(Shaders.SolidVertex, "#version 330\n" + defines + Shaders.SolidPixel);
                _viewProjectionAt = Uniform(_shader, "viewProjection");
                _lookAt = Uniform(_shader, "look");
            }
            Rlgl.EnableShader(_shader);
            Rlgl.SetUniformMatrix(_viewProjectionAt, viewProjection);
            fixed (MeshLook* data = &look)
                Rlgl.SetUniform(_lookAt, data, (int)ShaderUniformDataType.Vec4, sizeof(MeshLook) / sizeof(Vector4));
        }
    }

    readonly record struct Solid(uint Array, uint Vertices, uint Indices, int Count);
}

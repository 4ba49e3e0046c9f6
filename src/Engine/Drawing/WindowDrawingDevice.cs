/*
 * Turns the engine's drawing calls into OpenGL calls through Raylib's low-level layer, with
 * shortcuts for machines where a processor does the drawing. Begin chooses the window or a texture
 * as the target and stores the view; the draw methods read that view, so it has to come first.
 * Loose triangles and the seabed share one pair of buffers that Send overwrites at each call,
 * while meshes keep buffers of their own under a number. Textures go by their OpenGL numbers, and
 * those that are drawn into have a frame buffer in a table beside them. Each draw method sets the
 * depth and blend state it needs, because the others leave theirs behind.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Oxnyl.Engine;

/// <summary>Draws into the open window.</summary>
sealed unsafe class WindowDrawingDevice : IDrawingDevice
{
    const int MaxVertices = 1 << 16;
    /// <summary>
    /// An index of 16 bits reaches 65536 corners. A quad takes 4 corners and 6 indices, so 16384
    /// quads fill both buffers exactly, with 98304 indices.
    /// </summary>
    const int MaxIndices = MaxVertices * 3 / 2;

    /// <summary>So many solids are enough to begin with where a processor draws.</summary>
    const int SolidsAtOnce = 8;

    /// <summary>
    /// The picture of the seabed is bound to slot 0 at the same time, so the net needs another.
    /// </summary>
    const int NetSlot = 1;

    /// <summary>Colour, depth and stencil.</summary>
    const uint AllBuffers = 0x4000 | 0x100 | 0x400;

    /// <summary>
    /// These are looked up once and are null where the driver does not export them. ClearBuffers
    /// then falls back on the library, StartDrawing does nothing, and CreateStart returns 0, so
    /// that StillScene never asks for a copy.
    /// </summary>
    static readonly delegate* unmanaged<uint, void> _clear = (delegate* unmanaged<uint, void>)DriverFunction("glClear");
    static readonly delegate* unmanaged<void> _flush = (delegate* unmanaged<void>)DriverFunction("glFlush");
    static readonly delegate* unmanaged<uint, uint, void> _bindBuffer = (delegate* unmanaged<uint, uint, void>)DriverFunction("glBindRenderbuffer");
    static readonly delegate* unmanaged<uint, uint, int, int, void> _formBuffer =
        (delegate* unmanaged<uint, uint, int, int, void>)DriverFunction("glRenderbufferStorage");
    static readonly delegate* unmanaged<int, int, int, int, int, int, int, int, uint, uint, void> _copyBuffers =
        (delegate* unmanaged<int, int, int, int, int, int, int, int, uint, uint, void>)DriverFunction("glBlitFramebuffer");

    readonly ShaderProgram _pictures = new(Shaders.Vertex, Shaders.Pixel);
    readonly ShaderProgram _plain = new(Shaders.Vertex, Shaders.Pixel, "PLAIN");
    readonly ShaderProgram _solid = new(Shaders.SolidVertex, Shaders.SolidPixel);
    readonly ShaderProgram _plainSolid = new(Shaders.SolidVertex, Shaders.SolidPixel, "PLAIN");
    readonly ShaderProgram _dissolvingSolid = new(Shaders.SolidVertex, Shaders.SolidPixel, "DISSOLVES");
    readonly ShaderProgram _seabed = new(Shaders.SeabedVertex, Shaders.SeabedPixel);
    readonly ShaderProgram _stillSeabed = new(Shaders.SeabedVertex, Shaders.SeabedPixel, "STILL");
    readonly uint _array;
    readonly uint _vertices;
    readonly uint _indices;
    /// <summary>
    /// By the number that CreateMesh gave out; the first is 1.
    /// </summary>
    readonly Dictionary<int, Solid> _solids = [];
    /// <summary>
    /// Stays at its default until DrawSeabed first runs without a graphics card, and returns to it
    /// in ForgetGround.
    /// </summary>
    StillGround _ground;

    /// <summary>The frame buffers of the textures that are drawn into.</summary>
    readonly Dictionary<int, uint> _targets = [];
    int _lastSolid;
    /// <summary>
    /// Counted since the last flush, not since the start of the frame.
    /// </summary>
    int _solidsWaiting;
    View _view;
    Vector2 _size;

    /// <summary>
    /// The window must be open before this runs, since OpenGL calls need its context.
    /// </summary>
    public WindowDrawingDevice(bool hasGraphicsCard)
    {
        HasGraphicsCard = hasGraphicsCard;
        _array = Rlgl.LoadVertexArray();
        Rlgl.EnableVertexArray(_array);
        _vertices = Rlgl.LoadVertexBuffer(null, MaxVertices * sizeof(Vertex), true);
        // The vertex array records the buffer that is bound at this moment, so the array is
        // enabled and the buffer loaded first. The offsets follow the fields of Vertex: 12 bytes
        // of position, 8 of texture coordinates and 4 of colour. A change to that struct has to be
        // repeated here.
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

    public bool HasGraphicsCard { get; }

    /// <summary>
    /// While the window is minimised this returns the size read last, or zero if none has been read
    /// yet.
    /// </summary>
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
        // An empty span is pinned as null, and the driver then reserves the memory without filling
        // it. CreateTarget relies on that.
        if (!smoothWhenSmall)
        {
            fixed (uint* data = pixels)
                return CreateTexture(width, height, data, PixelFormat.UncompressedR8G8B8A8, levels: 1);
        }
        // Large arrays would lie about until the next full collection.
        int length = Mipmaps.Length(width, height);
        // Holds the full picture first and its smaller copies behind it, which Complete works out
        // from the first. The driver has its own copy once the texture is made, so the memory can
        // be freed right after.
        uint* all = (uint*)NativeMemory.AllocZeroed((nuint)length, sizeof(uint));
        pixels.CopyTo(new Span<uint>(all, length));
        Mipmaps.Complete(new Span<uint>(all, length), width, height);
        int texture = CreateTexture(width, height, all, PixelFormat.UncompressedR8G8B8A8, Mipmaps.Levels(width, height));
        NativeMemory.Free(all);
        if (!HasGraphicsCard)
        {
            // Blending two copies doubles a processor's work: it takes one, and always the larger.
            Rlgl.TextureParameters((uint)texture, Rlgl.TEXTURE_MIN_FILTER, Rlgl.TEXTURE_FILTER_LINEAR_MIP_NEAREST);
            // The library divides this by 100, so the level is shifted by -0.5 before it is
            // rounded. A level of 1.9 becomes 1.4 and takes copy 1, where it would otherwise have
            // taken the smaller copy 2.
            Rlgl.TextureParameters((uint)texture, Rlgl.TEXTURE_MIPMAP_BIAS_RATIO, -50);
        }
        return texture;
    }

    /// <summary>
    /// Its pixels are undefined until UpdateGreyTexture writes them. Each takes two bytes, grey and
    /// alpha, which is why they are passed as ushort.
    /// </summary>
    public int CreateGreyTexture(int width, int height) => CreateTexture(width, height, null, PixelFormat.UncompressedGrayAlpha, levels: 1);

    static int CreateTexture(int width, int height, void* pixels, PixelFormat format, int levels)
    {
        uint texture = Rlgl.LoadTexture(pixels, width, height, format, levels);
        Rlgl.TextureParameters(texture, Rlgl.TEXTURE_WRAP_S, Rlgl.TEXTURE_WRAP_CLAMP);
        Rlgl.TextureParameters(texture, Rlgl.TEXTURE_WRAP_T, Rlgl.TEXTURE_WRAP_CLAMP);
        // A filter that reads smaller copies needs them to exist: with one level the texture would
        // count as incomplete.
        Rlgl.TextureParameters(texture, Rlgl.TEXTURE_MIN_FILTER, levels > 1 ? Rlgl.TEXTURE_FILTER_MIP_LINEAR : Rlgl.TEXTURE_FILTER_LINEAR);
        Rlgl.TextureParameters(texture, Rlgl.TEXTURE_MAG_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
        return (int)texture;
    }

    public int CreateTarget(int width, int height, bool isFlat)
    {
        int texture = CreateTexture(width, height, default, smoothWhenSmall: false);
        // Begin finds the frame buffer by the number of the texture, and DestroyTexture unloads it
        // by the same number.
        uint buffer = _targets[texture] = Rlgl.LoadFramebuffer();
        Rlgl.FramebufferAttach(buffer, (uint)texture, FramebufferAttachType.ColorChannel0, FramebufferAttachTextureType.Texture2D, 0);
        if (isFlat)
        {
            // A flat target is laid over the window pixel for pixel, so it needs neither blending
            // between pixels nor a depth buffer.
            Rlgl.TextureParameters((uint)texture, Rlgl.TEXTURE_MIN_FILTER, Rlgl.TEXTURE_FILTER_NEAREST);
            Rlgl.TextureParameters((uint)texture, Rlgl.TEXTURE_MAG_FILTER, Rlgl.TEXTURE_FILTER_NEAREST);
            return texture;
        }
        Rlgl.FramebufferAttach(buffer, Rlgl.LoadTextureDepth(width, height, true), FramebufferAttachType.Depth, FramebufferAttachTextureType.Renderbuffer, 0);
        return texture;
    }

    /// <summary>
    /// Its depth has the form of the window's, and lies the same way in memory. So a processor copies it as it is, which takes a tenth of the time of
    /// drawing it.
    /// </summary>
    public int CreateStart(int width, int height)
    {
        const uint Buffer = 0x8D41, DepthAndStencil = 0x88F0;
        // StillScene takes 0 as having no picture and goes on drawing everything itself. On
        // Windows the system library exports just the oldest functions, so these three are not
        // found there.
        if (_bindBuffer == null || _formBuffer == null || _copyBuffers == null)
            return 0;
        // Made flat so that it comes without a depth buffer; the one attached below takes that
        // place.
        int texture = CreateTarget(width, height, isFlat: true);
        uint depth = Rlgl.LoadTextureDepth(width, height, true);
        _bindBuffer(Buffer, depth);
        // Replaces the storage that the library has just reserved. Depth can be copied between
        // frame buffers only if both have the same format.
        _formBuffer(Buffer, DepthAndStencil, width, height);
        _bindBuffer(Buffer, 0);
        Rlgl.FramebufferAttach(_targets[texture], depth, FramebufferAttachType.Depth, FramebufferAttachTextureType.Renderbuffer, 0);
        Rlgl.FramebufferAttach(_targets[texture], depth, FramebufferAttachType.Stencil, FramebufferAttachTextureType.Renderbuffer, 0);
        return texture;
    }

    public void UpdateGreyTexture(int texture, int x, int y, int width, int height, ReadOnlySpan<ushort> pixels)
    {
        fixed (ushort* data = pixels)
            Rlgl.UpdateTexture((uint)texture, x, y, width, height, PixelFormat.UncompressedGrayAlpha, data);
    }

    public void DestroyTexture(int texture)
    {
        // Another picture may get its number.
        if (texture == _ground.Picture)
            ForgetGround();
        // The library deletes the attached depth buffer along with the frame buffer, so its number
        // is not kept anywhere here.
        if (_targets.Remove(texture, out uint buffer))
            Rlgl.UnloadFramebuffer(buffer);
        Rlgl.UnloadTexture((uint)texture);
    }

    public void Begin(in View view)
    {
        _view = view;
        // Whatever the library has gathered itself still belongs to the earlier target, and has to
        // be drawn before the switch.
        Rlgl.DrawRenderBatchActive();
        // A target of 0 is not in the table and gives frame buffer 0, the window.
        Rlgl.EnableFramebuffer(_targets.GetValueOrDefault(view.Target));
        Rlgl.Viewport((int)view.Pixels.Min.X, (int)view.Pixels.Min.Y, (int)view.Pixels.Width, (int)view.Pixels.Height);
        // Clearing skips the depth while its mask is off, and DrawTriangles and DrawSeabed leave
        // it off.
        Rlgl.EnableDepthMask();
        if (view.Clear is { } color)
        {
            // The lowest byte is red, then come green, blue and alpha. Clearing ignores the
            // viewport and covers the whole target.
            uint bytes = color.ToBytes();
            Rlgl.ClearColor((byte)bytes, (byte)(bytes >> 8), (byte)(bytes >> 16), (byte)(bytes >> 24));
            ClearBuffers();
        }
        if (view.Start != 0)
            CopyToWindow(view.Start, view.Pixels);
    }

    public void DrawTriangles(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices, int texture, Rect? clip)
    {
        Clip(clip);
        if (_view.TestsDepth)
            Rlgl.EnableDepthTest();
        else
            Rlgl.DisableDepthTest();
        // Triangles may be hidden by solids but leave no depth themselves, so those drawn later
        // are not hidden by them.
        Rlgl.DisableDepthMask();
        Rlgl.EnableColorBlend();
        // Colours come multiplied by their alpha. One with colour but an alpha of 0 therefore adds
        // light without covering anything, as the glowing corners of WaterBackdrop do.
        Rlgl.SetBlendMode(BlendMode.AlphaPremultiply);
        (texture == 0 ? _plain : _pictures).Use(_view.ViewProjection);
        Rlgl.ActiveTextureSlot(0);
        Rlgl.EnableTexture((uint)texture);
        Send(vertices, indices);
        if (clip != null)
            Rlgl.DisableScissorTest();
    }

    public void DrawSeabed(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices, int picture, int net, float time)
    {
        // The net is soft and fine enough to do without any blending.
        Rlgl.TextureParameters((uint)net, Rlgl.TEXTURE_MIN_FILTER, Rlgl.TEXTURE_FILTER_NEAREST);
        Rlgl.TextureParameters((uint)net, Rlgl.TEXTURE_MAG_FILTER, Rlgl.TEXTURE_FILTER_NEAREST);
        // Overrides the clamping that CreateTexture has set, so that the net can repeat over the
        // ground.
        Rlgl.TextureParameters((uint)net, Rlgl.TEXTURE_WRAP_S, Rlgl.TEXTURE_WRAP_REPEAT);
        Rlgl.TextureParameters((uint)net, Rlgl.TEXTURE_WRAP_T, Rlgl.TEXTURE_WRAP_REPEAT);
        // The picture is never shown much smaller than it is, and blending with its smaller copies doubles the cost.
        Rlgl.TextureParameters((uint)picture, Rlgl.TEXTURE_MIN_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
        // KeepGround has filled the kept picture by the time it returns true. While it returns
        // false the ground is drawn in full from its own picture.
        if (!HasGraphicsCard && KeepGround(vertices, indices, picture, net))
            DrawSeabed(_stillSeabed, vertices, indices, _ground.Texture, net, time);
        else
            DrawSeabed(_seabed, vertices, indices, picture, net, time);
    }

    void DrawSeabed(ShaderProgram shader, ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices, int picture, int net, float time)
    {
        Rlgl.EnableDepthTest();
        Rlgl.DisableDepthMask();
        // The ground covers what lies behind it, so no pixel has to be read back for blending.
        Rlgl.DisableColorBlend();
        shader.Use(_view.ViewProjection);
        shader.Set("time", time);
        shader.Set("net", NetSlot);
        Rlgl.ActiveTextureSlot(NetSlot);
        Rlgl.EnableTexture((uint)net);
        Rlgl.ActiveTextureSlot(0);
        Rlgl.EnableTexture((uint)picture);
        Send(vertices, indices);
    }

    /// <summary>
    /// Keeps the ground as it lies in the window, without its light, while the camera stands still: a processor that draws then has a quarter of the
    /// pixels to read. False while it moves.
    /// </summary>
    bool KeepGround(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices, int picture, int net)
    {
        // Needs at least one vertex. The first and last texture coordinates stand for all of them
        // in the comparison.
        var now = new StillGround(picture, _view.Pixels, _view.ViewProjection, vertices[0].Uv, vertices[^1].Uv);
        // The kept texture is left out of the comparison. In the first frame with a new view this
        // remembers it and returns false; in the second it draws the picture; from the third on it
        // returns true at the check below.
        if (now != _ground with { Texture = 0 })
        {
            ForgetGround();
            _ground = now;
            return false;
        }
        if (_ground.Texture != 0)
            return true;
        // Begin overwrites the field, and the view is needed again to return to the window.
        var view = _view;
        // Measured to the far corner, not by the size of the view, so that a pixel has the same
        // place in the picture as in the window. A view of 800 by 600 that begins at (100, 50)
        // gets a picture of 900 by 650.
        var corner = view.Pixels.Max;
        _ground.Texture = CreateTarget((int)corner.X, (int)corner.Y, isFlat: false);
        Begin(view with { Target = _ground.Texture, Clear = Color.Black });
        // A copy, because the caller's vertices are drawn with their colours afterwards, over the
        // kept picture.
        Span<Vertex> unlit = [.. vertices];
        foreach (ref var vertex in unlit)
            vertex.Color = 0;
        DrawSeabed(_seabed, unlit, indices, picture, net, time: 0);
        // Neither clears nor copies a start again, so what this frame has already drawn stays.
        Begin(view with { Clear = null, Start = 0 });
        return true;
    }

    void ForgetGround()
    {
        int texture = _ground.Texture;
        // Emptied before the texture goes, so that DestroyTexture finds no ground left to forget.
        _ground = default;
        if (texture != 0)
            DestroyTexture(texture);
    }

    /// <summary>
    /// Overwrites the shared buffers from their beginning, so the spans must fit into MaxVertices
    /// and MaxIndices; the length is not checked here. The caller has already chosen shader,
    /// textures and state, and the shader is switched off at the end.
    /// </summary>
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
        // As in the constructor, the offsets repeat the layout of MeshVertex, here 44 bytes in
        // all.
        Attribute(0, 3, isByte: false, sizeof(MeshVertex), 0);
        Attribute(1, 3, isByte: false, sizeof(MeshVertex), 12);
        Attribute(2, 2, isByte: false, sizeof(MeshVertex), 24);
        Attribute(3, 4, isByte: true, sizeof(MeshVertex), 32);
        Attribute(4, 2, isByte: false, sizeof(MeshVertex), 36);
        fixed (ushort* data = indices)
            indexBuffer = Rlgl.LoadVertexBufferElement(data, indices.Length * sizeof(ushort), false);
        Rlgl.DisableVertexArray();
        // Numbers count upwards and are not given out again after DestroyMesh.
        _solids[++_lastSolid] = new Solid(array, vertexBuffer, indexBuffer, indices.Length);
        return _lastSolid;
    }

    public void DestroyMesh(int mesh)
    {
        // An unknown number is ignored here, while DrawMesh throws for it.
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
        // The side to leave out follows the sign of the determinant, which each mirroring turns
        // round: StillScene scales the height by -1 for its picture, and a solid mirrored as well
        // would turn it back. Culling is switched off again at the end, as triangles and seabed
        // are drawn without it.
        Rlgl.EnableBackfaceCulling();
        // A mirrored solid shows its faces the other way round, and so does a mirrored view.
        Rlgl.SetCullFace((look.ToWorld * _view.ViewProjection).GetDeterminant() < 0 ? 1 : 0);
        if (look.Tint.W < 1)
            Rlgl.EnableColorBlend();
        else
            Rlgl.DisableColorBlend();
        Rlgl.SetBlendMode(BlendMode.AlphaPremultiply);
        // Dissolving goes before the question of a texture, so that shader also gets solids
        // without one and reads the white texture bound below.
        var shader = look.Body.Z > 0 ? _dissolvingSolid : texture == 0 ? _plainSolid : _solid;
        shader.Use(_view.ViewProjection);
        shader.Set("look", look);
        Rlgl.ActiveTextureSlot(0);
        // The library's own is white.
        Rlgl.EnableTexture(texture == 0 ? Rlgl.GetTextureIdDefault() : (uint)texture);
        Rlgl.EnableVertexArray(solid.Array);
        Rlgl.DrawVertexArrayElements(0, solid.Count, null);
        Rlgl.DisableVertexArray();
        Rlgl.DisableShader();
        Rlgl.DisableBackfaceCulling();
        if (clip != null)
            Rlgl.DisableScissorTest();
        if (!HasGraphicsCard)
            StartDrawing();
    }

    /// <summary>
    /// Has the other cores paint the solids that wait, while this one works out the next. By itself the driver lets them rest until the frame is complete.
    /// </summary>
    void StartDrawing()
    {
        // With 20 solids in a frame the driver is sent off after the 8th and the 16th, and the
        // last 4 count towards the next frame.
        if (++_solidsWaiting < SolidsAtOnce || _flush == null)
            return;
        _flush();
        _solidsWaiting = 0;
    }

    /// <summary>With the stencil, which nothing uses: to keep it, a processor that draws would have to read the depth of each pixel.</summary>
    static void ClearBuffers()
    {
        // The library's own call clears colour and depth but not the stencil.
        if (_clear != null)
            _clear(AllBuffers);
        else
            Rlgl.ClearScreenBuffers();
    }

    void CopyToWindow(int target, Rect pixels)
    {
        const uint Reading = 0x8CA8, Nearest = 0x2600;
        var (min, max, size) = (pixels.Min, pixels.Max, pixels.Size);
        Rlgl.BindFramebuffer(Reading, _targets[target]);
        // The source rows run from the top down to 0, which turns the picture over. StillScene has
        // drawn it upside down, so the two cancel out. Both sides have the same size, and depth
        // and stencil may be copied with the nearest filter alone.
        _copyBuffers(0, (int)size.Y, (int)size.X, 0, (int)min.X, (int)min.Y, (int)max.X, (int)max.Y, AllBuffers, Nearest);
        Rlgl.BindFramebuffer(Reading, 0);
    }

    /// <summary>
    /// Leaves the scissor test on, and the caller switches it off after drawing; otherwise it would
    /// also limit the next clearing. The corner is cut to a whole pixel and the size rounded up:
    /// 10.6 with a width of 20.2 gives 10 and 21.
    /// </summary>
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
        const uint Renderer = 0x1F01;
        var getString = (delegate* unmanaged<uint, nint>)DriverFunction("glGetString");
        // Keeps what stands before the first bracket, and is empty if the function or the name
        // itself is missing.
        return getString == null ? "" : Marshal.PtrToStringUTF8(getString(Renderer))?.Split(" (")[0] ?? "";
    }

    /// <summary>One that the library does not offer; 0 where the driver cannot be found.</summary>
    static nint DriverFunction(string name)
    {
        string library = OperatingSystem.IsWindows() ? "opengl32.dll"
            : OperatingSystem.IsMacOS() ? "/System/Library/Frameworks/OpenGL.framework/OpenGL"
            : "libGL.so.1";
        // The library is not released again, so the pointers stay valid as long as the program
        // runs.
        return NativeLibrary.TryLoad(library, out nint driver) && NativeLibrary.TryGetExport(driver, name, out nint function) ? function : 0;
    }

    static void Attribute(uint at, int parts, bool isByte, int size, int offset)
    {
        const int Float = 0x1406, Byte = 0x1401;
        // Bytes are normalised on their way to the shader: 255 arrives as 1.
        Rlgl.SetVertexAttribute(at, parts, isByte ? Byte : Float, isByte, size, offset);
        Rlgl.EnableVertexAttribute(at);
    }

    /// <summary>What the ground looks like depends on these; <paramref name="Texture"/> holds it once it has stood still for a frame.</summary>
    record struct StillGround(int Picture, Rect Pixels, Matrix4x4 ViewProjection, Vector2 FirstUv, Vector2 LastUv, int Texture = 0);

    readonly record struct Solid(uint Array, uint Vertices, uint Indices, int Count);
}

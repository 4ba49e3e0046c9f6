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
        layout(location = 0) in vec3 position;
        layout(location = 1) in vec2 uv;
        layout(location = 2) in vec4 color;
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
        }
        """;

    const string PlainPixelCode = """
        #version 330
        in vec4 tint;
        out vec4 result;
        void main() { result = tint; }
        """;

    const string SeabedVertexCode = """
        #version 330
        layout(location = 0) in vec3 position;
        layout(location = 1) in vec2 uv;
        layout(location = 2) in vec4 color;
        out vec2 texturePoint; out vec4 netPoints; out vec3 tint;
        uniform mat4 viewProjection;
        uniform float time;
        void main() {
            texturePoint = uv;
            tint = color.rgb;
            vec2 p = uv * vec2(2.2, 1.75);
            netPoints = vec4(p + time * vec2(0.011, 0.007), p.yx * 0.77 - time * vec2(0.006, 0.010))
                + 0.022 * sin(p.yxxy * vec4(4.1, 3.3, 3.7, 4.7) + time * vec4(0.7, 0.9, -0.8, 0.6));
            gl_Position = vec4(position, 1.0) * viewProjection;
        }
        """;

    /// <summary>Ground and light in one go: a processor that draws pays for each coat over the whole window.</summary>
    const string SeabedPixelCode = """
        #version 330
        in vec2 texturePoint; in vec4 netPoints; in vec3 tint;
        out vec4 result;
        uniform sampler2D picture;
        uniform sampler2D net;
        void main() {
            float a = texture(net, netPoints.xy).r, b = texture(net, netPoints.zw).r;
            result = vec4(texture(picture, vec2(fract(texturePoint.x), texturePoint.y)).rgb + tint * (0.6 * a + 0.3 * b + 1.6 * a * b), 1.0);
        }
        """;

    const string SolidVertexCode = """
        #version 330
        layout(location = 0) in vec3 position;
        layout(location = 1) in vec3 normal;
        layout(location = 2) in vec2 uv;
        layout(location = 3) in vec4 color;
        layout(location = 4) in vec2 part;
        out vec2 texturePoint; out vec4 coat; out vec3 shine; out vec3 place;
        uniform mat4 viewProjection;
        uniform vec4 look[11];
        void main() {
            vec4 motion = look[4]; vec4 body = look[5];
            vec3 p = position + normal * part.y;
            // The body bends in a wave that runs from nose to tail and grows on the way.
            float along = clamp((body.x - position.z) / body.y, 0.0, 1.3);
            float angle = motion.x - along * 4.2;
            float reach = 0.10 + along * along;
            float bend = motion.y * body.y * reach * sin(angle);
            float slope = -motion.y * (2.0 * along * sin(angle) - 4.2 * reach * cos(angle));
            vec3 bent = vec3(bend + p.x, p.y + part.x * motion.z * sin(motion.x * 0.9 - along * 3.0), p.z - slope * p.x);
            bent.xz += vec2(1.0, 0.6) * motion.w * position.y * position.y * sin(motion.x * 0.5 + position.y * 1.3 + position.x);
            vec3 n = vec3(normal.x + slope * normal.z, normal.y, normal.z - slope * normal.x);
            vec3 world = look[0].xyz * bent.x + look[1].xyz * bent.y + look[2].xyz * bent.z + look[3].xyz;
            // The line lies a little farther off than what it surrounds.
            world -= look[9].xyz * part.y * length(look[1].xyz) * 0.2;
            n = normalize(look[0].xyz * n.x + look[1].xyz * n.y + look[2].xyz * n.z);
            // Light is worked out here and not for each pixel: a processor that draws has far fewer corners than pixels.
            vec3 shade = vec3(1.0);
            shine = vec3(0.0);
            if (part.y <= 0.0) {
                float light = smoothstep(-0.35, 0.25, dot(n, look[8].xyz));
                shade = mix(vec3(0.58, 0.60, 0.80), vec3(1.06, 1.05, 1.0), light);
                float gloss = smoothstep(0.90, 0.97, dot(n, normalize(look[8].xyz + look[9].xyz))) * look[5].w;
                float rim = pow(1.0 - max(dot(n, look[9].xyz), 0.0), 3.0) * max(n.y, 0.0);
                shine = vec3(gloss * 0.42) + rim * vec3(0.10, 0.22, 0.28);
            }
            float alpha = color.a * look[6].a;
            float own = alpha * (1.0 - look[7].a);
            coat = vec4(color.rgb * look[6].rgb * shade * own, alpha);
            shine = shine * own + look[7].rgb * look[7].a * alpha;
            texturePoint = uv;
            place = position;
            gl_Position = vec4(world, 1.0) * viewProjection;
            gl_Position.z = gl_Position.z * look[10].x + look[10].y * gl_Position.w;
        }
        """;

    /// <summary>
    /// With DISSOLVES for solids that fade into grains. That has a program of its own, as a processor that draws works out both sides of every branch.
    /// </summary>
    const string SolidPixelCode = """
        in vec2 texturePoint; in vec4 coat; in vec3 shine; in vec3 place;
        out vec4 result;
        uniform sampler2D picture;
        uniform vec4 look[11];
        void main() {
            result = vec4(texture(picture, texturePoint).rgb * coat.rgb + shine, coat.a);
        #ifdef DISSOLVES
            vec3 cell = place * (14.0 / look[5].y);
            float grain = 0.5 + 0.25 * (sin(cell.x * 2.1 + cell.y * 1.3) * cos(cell.z * 1.7) + sin(cell.z * 3.1 + cell.x) * cos(cell.y * 2.9 + cell.z));
            float left = grain - look[5].z * 1.1 + 0.05;
            if (left < 0.0) discard;
            result.rgb += (1.0 - smoothstep(0.0, 0.12, left)) * vec3(1.0, 0.85, 0.35) * coat.a;
        #endif
        }
        """;

    readonly uint _shader = CompileShader(VertexCode, PixelCode);
    readonly uint _plainShader = CompileShader(VertexCode, PlainPixelCode);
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
    int _lastSolid;
    View _view;

    public WindowDrawingDevice()
    {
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

    public Vector2 Size => new(Raylib.GetRenderWidth(), Raylib.GetRenderHeight());

    public int CreateTexture(int width, int height, ReadOnlySpan<uint> pixels, bool smoothWhenSmall) =>
        CreateTexture(width, height, pixels, PixelFormat.UncompressedR8G8B8A8, smoothWhenSmall);

    public int CreateGreyTexture(int width, int height) => CreateTexture(width, height, default, PixelFormat.UncompressedGrayAlpha, smoothWhenSmall: false);

    static int CreateTexture(int width, int height, ReadOnlySpan<uint> pixels, PixelFormat format, bool smoothWhenSmall)
    {
        uint texture;
        fixed (uint* data = pixels)
            texture = Rlgl.LoadTexture(data, width, height, format, 1);
        Rlgl.TextureParameters(texture, Rlgl.TEXTURE_WRAP_S, Rlgl.TEXTURE_WRAP_CLAMP);
        Rlgl.TextureParameters(texture, Rlgl.TEXTURE_WRAP_T, Rlgl.TEXTURE_WRAP_CLAMP);
        int minFilter = Rlgl.TEXTURE_FILTER_LINEAR;
        if (smoothWhenSmall)
        {
            int levels;
            Rlgl.GenTextureMipmaps(texture, width, height, format, &levels);
            minFilter = Rlgl.TEXTURE_FILTER_MIP_LINEAR;
        }
        Rlgl.TextureParameters(texture, Rlgl.TEXTURE_MIN_FILTER, minFilter);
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
            uint shader = CompileShader(SeabedVertexCode, SeabedPixelCode);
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
                _shader = CompileShader(SolidVertexCode, "#version 330\n" + defines + SolidPixelCode);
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

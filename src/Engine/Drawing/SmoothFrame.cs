using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Oxnyl.Engine;

/// <summary>
/// A frame with four samples a pixel, drawn beside the window and then copied into it. A window with smooth edges of its own has them for good;
/// this way a processor that draws can do without them in a busy scene, where they would double its work.
/// </summary>
sealed unsafe class SmoothFrame
{
    const uint Frame = 0x8D40, ReadFrame = 0x8CA8, DrawFrame = 0x8CA9, Buffer = 0x8D41, ColorBit = 0x4000;

    readonly delegate* unmanaged<uint, uint, void> _bindBuffer;
    readonly delegate* unmanaged<uint, int, uint, int, int, void> _store;
    readonly delegate* unmanaged<uint, uint, uint, uint, void> _attach;
    readonly delegate* unmanaged<int, int, int, int, int, int, int, int, uint, uint, void> _copy;
    readonly uint _color, _depth;
    (int Width, int Height) _size;

    SmoothFrame(nint driver)
    {
        _bindBuffer = (delegate* unmanaged<uint, uint, void>)NativeLibrary.GetExport(driver, "glBindRenderbuffer");
        _store = (delegate* unmanaged<uint, int, uint, int, int, void>)NativeLibrary.GetExport(driver, "glRenderbufferStorageMultisample");
        _attach = (delegate* unmanaged<uint, uint, uint, uint, void>)NativeLibrary.GetExport(driver, "glFramebufferRenderbuffer");
        _copy = (delegate* unmanaged<int, int, int, int, int, int, int, int, uint, uint, void>)NativeLibrary.GetExport(driver, "glBlitFramebuffer");
        uint* buffers = stackalloc uint[2];
        ((delegate* unmanaged<int, uint*, void>)NativeLibrary.GetExport(driver, "glGenRenderbuffers"))(2, buffers);
        (_color, _depth) = (buffers[0], buffers[1]);
    }

    public uint Handle { get; } = Rlgl.LoadFramebuffer();

    /// <summary>None where the driver does not show what it takes.</summary>
    public static SmoothFrame? Open() =>
        NativeLibrary.TryLoad("libGL.so.1", out nint driver)
        && NativeLibrary.TryGetExport(driver, "glRenderbufferStorageMultisample", out _) ? new(driver) : null;

    public void Begin(Vector2 size)
    {
        const uint Rgb8 = 0x8051, Depth24 = 0x81A6, ColorPlace = 0x8CE0, DepthPlace = 0x8D00;
        Rlgl.BindFramebuffer(Frame, Handle);
        var pixels = (Math.Max(1, (int)size.X), Math.Max(1, (int)size.Y));
        if (pixels == _size)
            return;
        _size = pixels;
        Attach(_color, Rgb8, ColorPlace);
        Attach(_depth, Depth24, DepthPlace);
    }

    public void End()
    {
        Rlgl.BindFramebuffer(ReadFrame, Handle);
        Rlgl.BindFramebuffer(DrawFrame, 0);
        _copy(0, 0, _size.Width, _size.Height, 0, 0, _size.Width, _size.Height, ColorBit, Rlgl.TEXTURE_FILTER_NEAREST);
        Rlgl.BindFramebuffer(Frame, 0);
    }

    void Attach(uint buffer, uint format, uint place)
    {
        _bindBuffer(Buffer, buffer);
        _store(Buffer, 4, format, _size.Width, _size.Height);
        _attach(Frame, place, Buffer, buffer);
    }
}

using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Oxnyl.Engine;

/// <summary>Runs a world in a window until it is closed or the game quits.</summary>
public sealed class WindowHost : IDisposable
{
    static readonly string[] _fatalMarks = ["Failed to initialize", "Error: 65542", "Error: 65543", "Error: 65545"];

    readonly WindowSoundDevice? _sound;

    /// <param name="application">The program that runs in the window.</param>
    /// <param name="title">Stands over the window.</param>
    /// <param name="width">In pixels.</param>
    /// <param name="height">In pixels.</param>
    /// <param name="input">Stands in for the player's own hands.</param>
    public WindowHost(Application application, string title, int width, int height, IInputDevice? input = null)
    {
        Raylib.SetTraceLogLevel(TraceLogLevel.Warning);
        // Without a graphics card the processor draws, and smooth edges would cost it more than all the rest.
        Raylib.SetConfigFlags(
            ConfigFlags.ResizableWindow | ConfigFlags.VSyncHint | ConfigFlags.AlwaysRunWindow | (HasGraphicsCard ? ConfigFlags.Msaa4xHint : 0));
        unsafe
        {
            Raylib.SetTraceLogCallback(&EndWithoutWindow);
            Raylib.InitWindow(width, height, title);
            Raylib.SetTraceLogCallback(null);
        }
        Raylib.SetExitKey(KeyboardKey.Null);
        Raylib.SetWindowMinSize(800, 450);
        FitScreen(new Vector2(width, height));
        var drawing = new WindowDrawingDevice(HasGraphicsCard);
        World = new World(application, HasGraphicsCard ? drawing : new StillPictures(new StillScene(drawing)), input ?? new WindowInputDevice());
        _sound = WindowSoundDevice.Open(World.Sound);
    }

    public World World { get; }

    /// <summary>The library goes on without a window until it crashes, so this is the last moment for a clear word.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static unsafe void EndWithoutWindow(int level, sbyte* text, sbyte* args)
    {
        string line = Logging.GetLogMessage((nint)text, (nint)args);
        // The numbers stand for OpenGL that is missing, too old, or without a fitting format.
        if (!_fatalMarks.Any(line.Contains))
            return;
        LastWord.Say($"No window can be opened: there is no screen, or its driver lacks OpenGL 3.3 ({line})");
        Environment.Exit(1);
    }

    static bool HasGraphicsCard => !OperatingSystem.IsLinux() || (Directory.Exists("/dev/dri") && Directory.EnumerateFiles("/dev/dri", "renderD*").Any());

    /// <summary>On a screen with small pixels the window takes more of them, as far as there is room.</summary>
    static void FitScreen(Vector2 size)
    {
        int monitor = Raylib.GetCurrentMonitor();
        var room = new Vector2(Raylib.GetMonitorWidth(monitor), Raylib.GetMonitorHeight(monitor));
        // On macOS sizes do not count pixels.
        float scale = OperatingSystem.IsMacOS() ? 1 : Raylib.GetWindowScaleDPI().X;
        scale = MathF.Min(scale, 0.9f * MathF.Min(room.X / size.X, room.Y / size.Y));
        if (scale <= 1)
            return;
        size *= scale;
        var corner = Raylib.GetMonitorPosition(monitor) + (room - size) / 2;
        Raylib.SetWindowSize((int)size.X, (int)size.Y);
        Raylib.SetWindowPosition((int)corner.X, (int)corner.Y);
    }

    public void Run()
    {
        bool focused = true;
        while (!Raylib.WindowShouldClose() && !World.Application.IsQuitting)
        {
            // A long pause (the window was dragged, the machine slept) is one long frame, not a jump.
            RunFrame(Math.Min(Raylib.GetFrameTime(), 0.25f));
            if (Raylib.IsWindowFocused() != focused)
                World.TellFocus(focused = !focused);
        }
    }

    /// <summary>One frame: the world's passes, then the picture appears.</summary>
    public void RunFrame(float seconds)
    {
        // Nobody sees a minimised game, but its player stays with the others.
        Raylib.SetTargetFPS(Raylib.IsWindowMinimized() ? 10 : World.Application.FrameCap);
        World.RunFrame(seconds);
        Raylib.EndDrawing();
    }

    /// <summary>Writes what the window shows as a PNG file.</summary>
    public static void SavePicture(string path)
    {
        // Without a window the library crashes.
        if (!Raylib.IsWindowReady())
            throw new InvalidOperationException("There is no window to take a picture of");
        var picture = Raylib.LoadImageFromScreen();
        Raylib.ExportImage(picture, path);
        Raylib.UnloadImage(picture);
    }

    public void Resize(int width, int height) => Raylib.SetWindowSize(width, height);

    /// <summary>Gives the window its picture in lists and bars.</summary>
    public static void ShowIcon(Texture picture)
    {
        var icon = Raylib.LoadImageFromMemory(".png", picture.ToPng());
        Raylib.SetWindowIcon(icon);
        Raylib.UnloadImage(icon);
    }

    public void Dispose()
    {
        _sound?.Dispose();
        World.Dispose();
        (World.Input as IDisposable)?.Dispose();
        Raylib.CloseWindow();
    }
}

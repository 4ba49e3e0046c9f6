using System.Numerics;
using Raylib_cs;

namespace Oxnyl.Engine;

/// <summary>Mouse and keyboard of the open window.</summary>
sealed class WindowInputDevice : IInputDevice, IDisposable
{
    static readonly (KeyboardKey Key, ControlKeys Control)[] _keys =
    [
        (KeyboardKey.Enter, ControlKeys.Enter), (KeyboardKey.KpEnter, ControlKeys.Enter), (KeyboardKey.Escape, ControlKeys.Escape),
        (KeyboardKey.Tab, ControlKeys.Tab), (KeyboardKey.Backspace, ControlKeys.Backspace), (KeyboardKey.Delete, ControlKeys.Delete),
        (KeyboardKey.Left, ControlKeys.Left), (KeyboardKey.Right, ControlKeys.Right), (KeyboardKey.Home, ControlKeys.Home),
        (KeyboardKey.End, ControlKeys.End),
    ];

    static readonly KeyboardKey[] _commandKeys = [KeyboardKey.LeftControl, KeyboardKey.RightControl, KeyboardKey.LeftSuper, KeyboardKey.RightSuper];

    readonly IQuickClicks _quickClicks = OperatingSystem.IsWindows() ? new WindowsClicks() : new X11Clicks();
    bool _wasDown;

    public string Clipboard
    {
        get => Raylib.GetClipboardText_() ?? "";
        set => Raylib.SetClipboardText(value);
    }

    public InputState Read()
    {
        // The mouse is counted in window units from above, which differ from pixels on some screens.
        var window = new Vector2(Raylib.GetScreenWidth(), Raylib.GetScreenHeight());
        var pixels = new Vector2(Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        var mouse = Raylib.GetMousePosition();
        bool isDown = Raylib.IsMouseButtonDown(MouseButton.Left);
        // A click that is over already is held for one frame.
        isDown |= _quickClicks.TakePress() && !_wasDown && Raylib.IsCursorOnScreen();
        _wasDown = isDown;
        var state = new InputState
        {
            Pointer = new Vector2(mouse.X, window.Y - mouse.Y) * pixels / Vector2.Max(window, Vector2.One),
            IsPointerDown = isDown,
            Wheel = Raylib.GetMouseWheelMove(),
            Arrows = new Vector2(
                Held(KeyboardKey.Right, KeyboardKey.D) - Held(KeyboardKey.Left, KeyboardKey.A),
                Held(KeyboardKey.Up, KeyboardKey.W) - Held(KeyboardKey.Down, KeyboardKey.S)),
            Typed = "",
        };
        bool isCommand = Array.Exists(_commandKeys, key => Raylib.IsKeyDown(key));
        // The queue also holds keys that went down and up between two frames.
        for (int pressed = Raylib.GetKeyPressed(); pressed != 0; pressed = Raylib.GetKeyPressed())
        {
            isCommand |= _commandKeys.Contains((KeyboardKey)pressed);
            foreach (var (key, control) in _keys)
                state.Keys |= key == (KeyboardKey)pressed ? control : ControlKeys.None;
            state.Keys |= !isCommand ? ControlKeys.None : (KeyboardKey)pressed switch
            {
                KeyboardKey.V => ControlKeys.Paste,
                KeyboardKey.A => ControlKeys.SelectAll,
                _ => ControlKeys.None,
            };
        }
        foreach (var (key, control) in _keys)
            state.Keys |= Raylib.IsKeyPressedRepeat(key) ? control : ControlKeys.None;
        if (Raylib.IsKeyDown(KeyboardKey.LeftShift) || Raylib.IsKeyDown(KeyboardKey.RightShift))
            state.Keys |= ControlKeys.Shift;
        for (int character = Raylib.GetCharPressed(); character != 0; character = Raylib.GetCharPressed())
            state.Typed += char.ConvertFromUtf32(character);
        return state;
    }

    public void Dispose() => _quickClicks.Dispose();

    static int Held(KeyboardKey key, KeyboardKey other) => Raylib.IsKeyDown(key) || Raylib.IsKeyDown(other) ? 1 : 0;
}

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

    readonly Keystrokes _strokes = new();
    readonly List<KeyboardKey> _pressed = [];
    readonly Queue<int> _letters = new();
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
        };
        ReadKeys();
        _strokes.TakeInto(ref state);
        // Held down, Enter must not buy one thing after the other.
        foreach (var (key, control) in _keys)
            state.Keys |= control != ControlKeys.Enter && Raylib.IsKeyPressedRepeat(key) ? control : ControlKeys.None;
        if (Raylib.IsKeyDown(KeyboardKey.LeftShift) || Raylib.IsKeyDown(KeyboardKey.RightShift))
            state.Keys |= ControlKeys.Shift;
        return state;
    }

    public void Dispose() => _quickClicks.Dispose();

    /// <summary>Keys and letters come apart, each in their order. They also tell of those that went down and up between two frames.</summary>
    void ReadKeys()
    {
        _pressed.Clear();
        for (int key = Raylib.GetKeyPressed(); key != 0; key = Raylib.GetKeyPressed())
            _pressed.Add((KeyboardKey)key);
        for (int letter = Raylib.GetCharPressed(); letter != 0; letter = Raylib.GetCharPressed())
            _letters.Enqueue(letter);
        bool isCommand = Array.Exists(_commandKeys, WasHeld);
        for (int i = 0; i < _pressed.Count; i++)
        {
            isCommand |= _commandKeys.Contains(_pressed[i]);
            int lettersAfter = _pressed.Skip(i + 1).Count(Writes);
            // Nothing tells when Ctrl was let go, but a key that goes down with it brings no letter.
            if (Writes(_pressed[i]) && (!isCommand || _letters.Count > lettersAfter))
                Type(1);
            else if (ControlOf(_pressed[i], isCommand) is var control and not ControlKeys.None)
            {
                Type(_letters.Count - lettersAfter);
                _strokes.Press(control);
            }
        }
        Type(_letters.Count);
    }

    void Type(int count)
    {
        for (; count > 0 && _letters.TryDequeue(out int letter); count--)
            _strokes.Type(char.ConvertFromUtf32(letter));
    }

    /// <summary>When the last frame ended.</summary>
    static bool WasHeld(KeyboardKey key) => Raylib.IsKeyDown(key) ? !Raylib.IsKeyPressed(key) : Raylib.IsKeyReleased(key);

    static ControlKeys ControlOf(KeyboardKey pressed, bool isCommand) => pressed switch
    {
        KeyboardKey.V when isCommand => ControlKeys.Paste,
        KeyboardKey.A when isCommand => ControlKeys.SelectAll,
        _ => Array.Find(_keys, pair => pair.Key == pressed).Control,
    };

    /// <summary>The keys of letters, digits and signs are numbered below all others, but for those of the number pad.</summary>
    static bool Writes(KeyboardKey key) => key is < KeyboardKey.Escape or (>= KeyboardKey.Kp0 and <= KeyboardKey.KpEqual and not KeyboardKey.KpEnter);

    static int Held(KeyboardKey key, KeyboardKey other) => Raylib.IsKeyDown(key) || Raylib.IsKeyDown(other) ? 1 : 0;
}

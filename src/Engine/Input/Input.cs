using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>The keys that the interface itself answers to.</summary>
[Flags]
public enum ControlKeys
{
    None = 0,
    Enter = 1,
    Escape = 2,
    Tab = 4,
    Backspace = 8,
    Delete = 16,
    Left = 32,
    Right = 64,
    Home = 128,
    End = 256,
    Paste = 512,
    Shift = 1024,
    SelectAll = 2048,
}

/// <summary>What the player's hands did since the last frame.</summary>
public struct InputState
{
    /// <summary>In pixels of the window, from its lower left corner.</summary>
    public Vector2 Pointer;

    public bool IsPointerDown;

    /// <summary>Notches of the wheel, away from the player positive.</summary>
    public float Wheel;

    /// <summary>Keys that went down, or repeat; <see cref="ControlKeys.Shift"/> while it is held.</summary>
    public ControlKeys Keys;

    /// <summary>Where the arrow keys, or W, A, S and D, point while they are held: -1, 0 or 1 on each axis.</summary>
    public Vector2 Arrows;

    /// <summary>Characters that were typed.</summary>
    public string Typed;
}

/// <summary>Where input comes from: a window, or a test.</summary>
public interface IInputDevice
{
    InputState Read();

    string Clipboard { get; set; }
}

/// <summary>Input that a test sets; it holds until changed, except for keys, characters and wheel, which are read once.</summary>
public sealed class ManualInputDevice : IInputDevice
{
    readonly Keystrokes _strokes = new();
    InputState _state;

    public string Clipboard { get; set; } = "";

    public void Point(Vector2 pixel, bool isDown) => (_state.Pointer, _state.IsPointerDown) = (pixel, isDown);

    public void Type(string text) => _strokes.Type(text);

    public void Press(ControlKeys keys) => _strokes.Press(keys);

    public void Hold(Vector2 arrows) => _state.Arrows = arrows;

    public void Turn(float notches) => _state.Wheel += notches;

    public InputState Read()
    {
        var state = _state;
        _strokes.TakeInto(ref state);
        _state.Wheel = 0;
        return state;
    }
}

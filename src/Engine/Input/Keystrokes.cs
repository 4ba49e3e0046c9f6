namespace Oxnyl.Engine;

/// <summary>
/// What was typed, in its order. A frame takes letters, and the first key after them: that key may lead to another field, and what follows it is meant
/// for that one.
/// </summary>
sealed class Keystrokes
{
    readonly Queue<(ControlKeys Key, string Typed)> _waiting = new();

    public void Press(ControlKeys key) => _waiting.Enqueue((key, ""));

    public void Type(string text) => _waiting.Enqueue((ControlKeys.None, text));

    public void TakeInto(ref InputState state)
    {
        state.Typed = "";
        while (state.Keys == ControlKeys.None && _waiting.TryDequeue(out var stroke))
            (state.Keys, state.Typed) = (stroke.Key, state.Typed + stroke.Typed);
    }
}

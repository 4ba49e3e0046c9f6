namespace Oxnyl.Engine;

/// <summary>A function of the scripts in native hands.</summary>
public sealed class ScriptFunction : ScriptReference
{
    Delegate[] _callbacks = [];

    internal ScriptFunction(ScriptHost host, int id)
        : base(host, id) { }

    /// <summary>The function as a native callback: the same one for the same type at every call.</summary>
    public T As<T>()
        where T : Delegate
    {
        foreach (var known in _callbacks)
        {
            if (known is T callback)
                return callback;
        }
        var made = (T)CallBuilder.Callback(this, typeof(T));
        _callbacks = [.. _callbacks, made];
        return made;
    }

    public object? Call(params ReadOnlySpan<object?> arguments)
    {
        nint state = Begin(out int top);
        if (state == 0)
            return null;
        try
        {
            Lua.CheckStack(state, arguments.Length + 4);
            foreach (var argument in arguments)
                Crossing.PushAny(argument, Host, state);
            Host.Call(state, arguments.Length, 1);
            return Crossing.ReadAny(Host, state, -1);
        }
        finally
        {
            Lua.SetTop(state, top);
        }
    }

    /// <summary>Puts the function on the stack; 0 when the scripts have ended, and the call with them.</summary>
    internal nint Begin(out int top)
    {
        nint state = Host.Enter(out top);
        if (state != 0)
            Push(state);
        return state;
    }
}

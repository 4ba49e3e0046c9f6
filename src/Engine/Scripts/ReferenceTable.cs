using System.Collections.Concurrent;

namespace Oxnyl.Engine;

/// <summary>The script values that native code holds, by numbers that are never used again.</summary>
sealed class ReferenceTable
{
    readonly ScriptHost _host;
    readonly ConcurrentQueue<int> _dropped = new();
    readonly Dictionary<int, WeakReference<ScriptFunction>> _functions = [];
    readonly int _values;
    readonly int _numbers;
    int _last;
    int _released;

    /// <param name="host">The host whose values these are.</param>
    /// <param name="values">The slot of the table that keeps the values.</param>
    /// <param name="numbers">The slot of the table that knows the number of a function, without keeping it.</param>
    public ReferenceTable(ScriptHost host, int values, int numbers)
    {
        _host = host;
        _values = values;
        _numbers = numbers;
    }

    public int Count => _last - _released;

    /// <summary>Called by the finalizer's thread.</summary>
    public void DropLater(int id) => _dropped.Enqueue(id);

    public void Push(nint state, int id)
    {
        Lua.RawGet(state, Lua.Registry, _values);
        Lua.RawGet(state, -1, id);
        Lua.DropBelowTop(state);
    }

    public ScriptTable Table(nint state, int index) => new(_host, Keep(state, index));

    /// <summary>The same object for the same function as long as native code holds it, so that a listener can be found again.</summary>
    public ScriptFunction Function(nint state, int index)
    {
        index = Lua.AbsoluteIndex(state, index);
        Lua.RawGet(state, Lua.Registry, _numbers);
        Lua.PushCopy(state, index);
        int id = Lua.RawGet(state, -2) == LuaType.Number ? (int)Crossing.ToInteger(state, -1) : 0;
        Lua.Pop(state);
        if (id == 0 || !_functions.TryGetValue(id, out var known) || !known.TryGetTarget(out var function))
        {
            ReleaseDropped();
            id = Keep(state, index);
            function = new ScriptFunction(_host, id);
            _functions[id] = new WeakReference<ScriptFunction>(function);
            Lua.PushCopy(state, index);
            Lua.Push(state, id);
            Lua.RawSet(state, -3);
        }
        Lua.Pop(state);
        return function;
    }

    public void ReleaseDropped()
    {
        if (_dropped.IsEmpty)
            return;
        nint state = _host.State;
        Lua.CheckStack(state, 4);
        Lua.RawGet(state, Lua.Registry, _values);
        while (_dropped.TryDequeue(out int id))
        {
            _functions.Remove(id);
            _released++;
            Lua.PushNil(state);
            Lua.RawSet(state, -2, id);
        }
        Lua.Pop(state);
    }

    int Keep(nint state, int index)
    {
        index = Lua.AbsoluteIndex(state, index);
        Lua.RawGet(state, Lua.Registry, _values);
        Lua.PushCopy(state, index);
        Lua.RawSet(state, -2, ++_last);
        Lua.Pop(state);
        return _last;
    }
}

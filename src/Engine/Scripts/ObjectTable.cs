namespace Oxnyl.Engine;

/// <summary>The native objects that scripts hold. One object is one script value while any script has it.</summary>
sealed unsafe class ObjectTable(ScriptHost host, int values)
{
    readonly Dictionary<object, int> _slots = new(ReferenceEqualityComparer.Instance);
    readonly Stack<int> _free = new();
    object?[] _objects = new object?[256];
    int _used;

    public int Count => _used - _free.Count;

    public object? this[int slot] => _objects[slot];

    public void Push(nint state, object obj)
    {
        Lua.RawGet(state, Lua.Registry, values);
        if (_slots.TryGetValue(obj, out int slot))
        {
            if (Lua.RawGet(state, -1, slot) == LuaType.Userdata)
            {
                Lua.DropBelowTop(state);
                return;
            }
            // The script value is being collected; its slot is freed by its own finalizer.
            Lua.Pop(state);
        }
        // May collect garbage, which frees slots: take one only afterwards.
        var head = (ValueHead*)Lua.NewUserdata(state, (nuint)sizeof(ValueHead), 0);
        *head = default;
        host.Shapes.PushMetatable(state, obj);
        if (!_free.TryPop(out slot))
        {
            if (_used == _objects.Length)
                Array.Resize(ref _objects, _used * 2);
            slot = _used++;
        }
        _objects[slot] = obj;
        _slots[obj] = slot;
        head->Slot = slot;
        Lua.SetMetatable(state, -2);
        Lua.PushCopy(state, -1);
        Lua.RawSet(state, -3, slot);
        Lua.DropBelowTop(state);
    }

    /// <summary>A script value has been collected.</summary>
    public void Free(int slot)
    {
        Forget(slot);
        _free.Push(slot);
    }

    /// <summary>
    /// Lets destroyed engine objects go although scripts still have them. This ends the circles that the two collectors cannot see: a button
    /// that holds a script function that holds the button.
    /// </summary>
    public void ForgetDestroyed()
    {
        for (int slot = 0; slot < _used; slot++)
        {
            if (_objects[slot] is EngineObject { IsDestroyed: true })
                Forget(slot);
        }
    }

    void Forget(int slot)
    {
        if (_objects[slot] is not { } obj)
            return;
        _objects[slot] = null;
        if (_slots.TryGetValue(obj, out int latest) && latest == slot)
            _slots.Remove(obj);
    }
}

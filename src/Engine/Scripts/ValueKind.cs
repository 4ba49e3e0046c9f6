using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Oxnyl.Engine;

/// <summary>What begins the memory of every native value that scripts hold. A plain value follows it; an object lies in its slot.</summary>
struct ValueHead
{
    /// <summary>The number of a <see cref="ValueKind"/>, or zero for an object.</summary>
    public int Kind;
    public int Slot;
}

/// <summary>A struct or enumeration without references: scripts hold a copy of its bytes.</summary>
abstract unsafe class ValueKind
{
    static readonly ConcurrentDictionary<Type, bool> _plain = new();
    static readonly List<ValueKind> _all = [];

    protected ValueKind(Type type)
    {
        Type = type;
        _all.Add(this);
        Id = _all.Count;
    }

    public int Id { get; }

    public Type Type { get; }

    public static ValueKind ById(int id) => _all[id - 1];

    public static ValueKind For(Type type) =>
        (ValueKind)typeof(ValueKind<>).MakeGenericType(type).GetField(nameof(ValueKind<int>.Instance))!.GetValue(null)!;

    /// <summary>Whether values of the type are bytes alone.</summary>
    public static bool IsPlain(Type type) => type.IsPrimitive || type.IsEnum || type.IsValueType && !type.IsByRefLike && _plain.GetOrAdd(type, static t =>
        Nullable.GetUnderlyingType(t) == null
        && Array.TrueForAll(t.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic), field => IsPlain(field.FieldType)));

    public abstract object Box(ValueHead* head);

    public abstract void PushBoxed(ScriptHost host, nint state, object value);
}

sealed unsafe class ValueKind<T> : ValueKind
    where T : unmanaged
{
    public static readonly ValueKind<T> Instance = new();

    ValueKind()
        : base(typeof(T)) { }

    public override object Box(ValueHead* head) => Read(head);

    public override void PushBoxed(ScriptHost host, nint state, object value) => Push(host, state, (T)value);

    public static T Read(ValueHead* head) => Unsafe.ReadUnaligned<T>(head + 1);

    public void Push(ScriptHost host, nint state, T value)
    {
        if (typeof(T).IsEnum)
            PushShared(host, state, value);
        else
            PushNew(host, state, value);
    }

    /// <summary>One script value for each value of an enumeration, so that scripts can use it as a key.</summary>
    void PushShared(ScriptHost host, nint state, T value)
    {
        long key = (long)Id << 32 ^ Crossing.EnumToInteger(value);
        Lua.RawGet(state, Lua.Registry, RegistrySlot.EnumValues);
        if (Lua.RawGet(state, -1, key) != LuaType.Userdata)
        {
            Lua.Pop(state);
            PushNew(host, state, value);
            Lua.PushCopy(state, -1);
            Lua.RawSet(state, -3, key);
        }
        Lua.DropBelowTop(state);
    }

    void PushNew(ScriptHost host, nint state, T value)
    {
        var head = (ValueHead*)Lua.NewUserdata(state, (nuint)(sizeof(ValueHead) + sizeof(T)), 0);
        head->Kind = Id;
        head->Slot = 0;
        Unsafe.WriteUnaligned(head + 1, value);
        host.Shapes.PushMetatable(state, this);
        Lua.SetMetatable(state, -2);
    }
}

using System.Numerics;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Oxnyl.Engine;

/// <summary>A value from a script that does not fit where it was given.</summary>
sealed class CrossingException(int index, string problem) : Exception(problem)
{
    /// <summary>The place among the values given, from 1; 0 for others.</summary>
    public int Index => index;
}

/// <summary>
/// How values cross the border, one reader and one writer for each sort of type. <see cref="CallBuilder"/> binds them into its calls.
/// </summary>
static unsafe class Crossing
{
    /// <summary>Readers and writers stay calls: built into each member's code, they would make its compilation several times as long.</summary>
    const MethodImplOptions Apart = MethodImplOptions.NoInlining;

    const BindingFlags OwnMethods = BindingFlags.Static | BindingFlags.Public;

    static readonly Dictionary<Type, string> _readers = new()
    {
        [typeof(bool)] = nameof(ReadBool),
        [typeof(float)] = nameof(ReadFloat),
        [typeof(double)] = nameof(ReadDouble),
        [typeof(char)] = nameof(ReadChar),
        [typeof(string)] = nameof(ReadString),
        [typeof(byte[])] = nameof(ReadBytes),
        [typeof(object)] = nameof(ReadAny),
        [typeof(ScriptTable)] = nameof(ReadTable),
        [typeof(ScriptFunction)] = nameof(ReadFunction),
    };

    static readonly Dictionary<Type, string> _writers = new()
    {
        [typeof(bool)] = nameof(PushBool),
        [typeof(float)] = nameof(PushFloat),
        [typeof(double)] = nameof(PushDouble),
        [typeof(char)] = nameof(PushChar),
        [typeof(string)] = nameof(PushString),
        [typeof(byte[])] = nameof(PushBytes),
    };

    static readonly Dictionary<Type, Func<ScriptHost, nint, int, object?>> _boxedReaders = [];

    /// <summary>Types that cross as strings of bytes, with their two conversions.</summary>
    static readonly Dictionary<Type, (Func<object, byte[]> ToBytes, Delegate FromBytes)> _byteLike = [];

    public static void TreatAsBytes<T>(Func<T, byte[]> toBytes, Func<byte[], T> fromBytes)
        where T : class => _byteLike[typeof(T)] = (value => toBytes((T)value), fromBytes);

    public static bool IsByteLike(Type type) => type == typeof(byte[]) || _byteLike.ContainsKey(type);

    public static bool IsInteger(Type type) => !type.IsEnum && Type.GetTypeCode(type) is >= TypeCode.SByte and <= TypeCode.UInt64;

    /// <summary><c>static T Read(ScriptHost host, nint state, int index)</c></summary>
    public static MethodInfo Reader(Type type)
    {
        if (_readers.TryGetValue(type, out var name))
            return Own(name);
        if (_byteLike.ContainsKey(type))
            return Own(nameof(ReadByteLike), type);
        if (IsInteger(type))
            return Own(nameof(ReadInteger), type);
        if (type.IsEnum)
            return Own(nameof(ReadEnum), type);
        if (Nullable.GetUnderlyingType(type) is { } inner)
            return Own(nameof(ReadNullable), inner);
        if (ValueKind.IsPlain(type))
            return Own(nameof(ReadValue), type);
        if (type.IsSubclassOf(typeof(Delegate)))
            return Own(nameof(ReadCallback), type);
        if (ListElement(type) is { } element)
            return Own(nameof(ReadList), type, element);
        if (IsCollection(type))
            return Own(nameof(ReadCollection), type);
        return type.IsInterface ? Own(nameof(ReadInterface), type) : Own(nameof(ReadObject), type);
    }

    /// <summary><c>static void Push(T value, ScriptHost host, nint state)</c></summary>
    public static MethodInfo Writer(Type type)
    {
        if (_writers.TryGetValue(type, out var name))
            return Own(name);
        if (IsInteger(type))
            return Own(nameof(PushInteger), type);
        if (Nullable.GetUnderlyingType(type) is { } inner)
            return Own(nameof(PushNullable), inner);
        if (ValueKind.IsPlain(type))
            return Own(nameof(PushValue), type);
        return Own(nameof(PushAny), type);
    }

    /// <summary>The element type, where a script may give a table for an array or a list.</summary>
    public static Type? ListElement(Type type)
    {
        if (type.IsSZArray)
            return type.GetElementType();
        return type.IsGenericType && type.GetGenericArguments() is [var element] && type.IsAssignableFrom(typeof(List<>).MakeGenericType(element))
            ? element
            : null;
    }

    /// <summary>Whether it is another list or a map that can be made and filled from a table.</summary>
    public static bool IsCollection(Type type) => type.IsClass && type.GetConstructor(Type.EmptyTypes) != null && Filler(type) != null;

    /// <summary><c>static void Fill(ICollection&lt;T&gt; target, ScriptHost host, nint state, int index)</c>; none for what is no collection.</summary>
    public static MethodInfo? Filler(Type type)
    {
        Type[]? Arguments(Type face) =>
            Array.Find(type.GetInterfaces(), i => i.IsGenericType && i.GetGenericTypeDefinition() == face)?.GetGenericArguments();

        if (Arguments(typeof(IDictionary<,>)) is { } pair)
            return Own(nameof(FillMap), pair);
        return !type.IsArray && Arguments(typeof(IList<>)) is { } element ? Own(nameof(FillList), element) : null;
    }

    [MethodImpl(Apart)]
    public static bool ReadBool(ScriptHost host, nint state, int index) => Lua.Type(state, index) <= LuaType.Boolean
        ? Lua.ToBoolean(state, index)
        : throw Unfit(host, state, index, "boolean");

    [MethodImpl(Apart)]
    public static float ReadFloat(ScriptHost host, nint state, int index) => (float)ReadDouble(host, state, index);

    [MethodImpl(Apart)]
    public static double ReadDouble(ScriptHost host, nint state, int index)
    {
        if (Lua.Type(state, index) == LuaType.Number)
            return Lua.ToNumber(state, index, null);
        return ReadNative(host, state, index) is Enum value ? Convert.ToDouble(value) : throw Unfit(host, state, index, "number");
    }

    [MethodImpl(Apart)]
    public static T ReadInteger<T>(ScriptHost host, nint state, int index)
        where T : unmanaged, IBinaryInteger<T>
    {
        long value;
        int whole = 0;
        if (Lua.Type(state, index) == LuaType.Number)
            value = Lua.ToInteger(state, index, &whole);
        else
            value = ReadNative(host, state, index) is Enum entry ? EntryNumber(entry, out whole) : throw Unfit(host, state, index, "whole number");
        if (whole == 0)
            throw new CrossingException(index, $"whole number expected, got {Lua.ToNumber(state, index, null)}");
        if (typeof(T) == typeof(ulong))
            return T.CreateTruncating(value);
        var result = T.CreateTruncating(value);
        return long.CreateTruncating(result) == value ? result : throw new CrossingException(index, $"{value} is outside of {typeof(T).Name}");
    }

    [MethodImpl(Apart)]
    public static char ReadChar(ScriptHost host, nint state, int index) =>
        ReadString(host, state, index) is [var only] ? only : throw Unfit(host, state, index, "one character");

    [MethodImpl(Apart)]
    public static string? ReadString(ScriptHost host, nint state, int index) => Lua.Type(state, index) switch
    {
        LuaType.String or LuaType.Number => Lua.ToText(state, index),
        LuaType.None or LuaType.Nil => null,
        _ => throw Unfit(host, state, index, "string"),
    };

    [MethodImpl(Apart)]
    public static byte[]? ReadBytes(ScriptHost host, nint state, int index) => Lua.Type(state, index) switch
    {
        LuaType.String or LuaType.Number => Lua.ToBytes(state, index).ToArray(),
        LuaType.None or LuaType.Nil => null,
        _ => throw Unfit(host, state, index, "string"),
    };

    [MethodImpl(Apart)]
    public static T? ReadByteLike<T>(ScriptHost host, nint state, int index)
        where T : class
    {
        if (Lua.Type(state, index) == LuaType.Userdata)
            return ReadObject<T>(host, state, index);
        return ReadBytes(host, state, index) is { } bytes ? ((Func<byte[], T>)_byteLike[typeof(T)].FromBytes)(bytes) : null;
    }

    [MethodImpl(Apart)]
    public static T ReadEnum<T>(ScriptHost host, nint state, int index)
        where T : unmanaged
    {
        var head = Head(state, index);
        if (head != null && head->Kind == ValueKind<T>.Instance.Id)
            return ValueKind<T>.Read(head);
        int whole = 0;
        long value = Lua.Type(state, index) == LuaType.Number ? Lua.ToInteger(state, index, &whole) : 0;
        return whole != 0 ? EnumFromInteger<T>(value) : throw Unfit(host, state, index, typeof(T).Name);
    }

    [MethodImpl(Apart)]
    public static T ReadValue<T>(ScriptHost host, nint state, int index)
        where T : unmanaged
    {
        var head = Head(state, index);
        return head != null && head->Kind == ValueKind<T>.Instance.Id ? ValueKind<T>.Read(head) : throw Unfit(host, state, index, typeof(T).Name);
    }

    [MethodImpl(Apart)]
    public static T? ReadNullable<T>(ScriptHost host, nint state, int index)
        where T : struct => Lua.Type(state, index) <= LuaType.Nil ? null : Convert<T>.Read(host, state, index);

    [MethodImpl(Apart)]
    public static T? ReadCallback<T>(ScriptHost host, nint state, int index)
        where T : Delegate => Lua.Type(state, index) == LuaType.Function
            ? host.References.Function(state, index).As<T>()
            : ReadObject<T>(host, state, index);

    [MethodImpl(Apart)]
    public static ScriptFunction? ReadFunction(ScriptHost host, nint state, int index) => Lua.Type(state, index) switch
    {
        LuaType.Function => host.References.Function(state, index),
        LuaType.None or LuaType.Nil => null,
        _ => throw Unfit(host, state, index, "function"),
    };

    [MethodImpl(Apart)]
    public static ScriptTable? ReadTable(ScriptHost host, nint state, int index) => Lua.Type(state, index) switch
    {
        LuaType.Table => host.References.Table(state, index),
        LuaType.None or LuaType.Nil => null,
        _ => throw Unfit(host, state, index, "table"),
    };

    [MethodImpl(Apart)]
    public static TList? ReadList<TList, T>(ScriptHost host, nint state, int index)
        where TList : class
    {
        if (Lua.Type(state, index) != LuaType.Table)
            return ReadObject<TList>(host, state, index);
        index = Lua.AbsoluteIndex(state, index);
        var items = new T[Lua.RawLength(state, index)];
        Lua.CheckStack(state, 4);
        for (int i = 0; i < items.Length; i++)
        {
            Lua.RawGet(state, index, i + 1);
            items[i] = Convert<T>.Read(host, state, -1);
            Lua.Pop(state);
        }
        return items as TList ?? (TList)(object)new List<T>(items);
    }

    [MethodImpl(Apart)]
    public static T? ReadCollection<T>(ScriptHost host, nint state, int index)
        where T : class, new()
    {
        if (Lua.Type(state, index) != LuaType.Table)
            return ReadObject<T>(host, state, index);
        var collection = new T();
        Fill(collection, host, state, index);
        return collection;
    }

    /// <summary>Puts the entries of a script's table in place of the collection's own.</summary>
    public static void Fill(object collection, ScriptHost host, nint state, int index)
    {
        if (Lua.Type(state, index) != LuaType.Table)
            throw Unfit(host, state, index, "table");
        Filler(collection.GetType())!.Invoke(null, BindingFlags.DoNotWrapExceptions, null, [collection, host, state, Lua.AbsoluteIndex(state, index)], null);
    }

    public static void FillList<T>(IList<T> list, ScriptHost host, nint state, int index)
    {
        var items = ReadList<T[], T>(host, state, index)!;
        list.Clear();
        foreach (var item in items)
            list.Add(item);
    }

    public static void FillMap<TKey, TValue>(IDictionary<TKey, TValue> map, ScriptHost host, nint state, int index)
    {
        map.Clear();
        Lua.CheckStack(state, 6);
        for (Lua.PushNil(state); Lua.Next(state, index); Lua.Pop(state, 2))
        {
            // The key is read from a copy: reading a number as text changes it, and the walk needs it as it was.
            Lua.PushCopy(state, -2);
            map[Convert<TKey>.Read(host, state, -1)] = Convert<TValue>.Read(host, state, -2);
        }
    }

    /// <summary>The values from an index on, for a last parameter that takes any number.</summary>
    [MethodImpl(Apart)]
    public static T[] ReadRest<T>(ScriptHost host, nint state, int index)
    {
        int count = Lua.Top(state) - index + 1;
        if (count <= 0)
            return [];
        if (count == 1 && ReadNative(host, state, index) is T[] whole)
            return whole;
        var items = new T[count];
        for (int i = 0; i < count; i++)
            items[i] = Convert<T>.Read(host, state, index + i);
        return items;
    }

    [MethodImpl(Apart)]
    public static T? ReadInterface<T>(ScriptHost host, nint state, int index)
        where T : class => Lua.Type(state, index) == LuaType.Table
            ? host.References.Table(state, index).As<T>()
            : ReadObject<T>(host, state, index);

    /// <summary>A native object; a destroyed one counts as none.</summary>
    [MethodImpl(Apart)]
    public static T? ReadObject<T>(ScriptHost host, nint state, int index)
    {
        if (Lua.Type(state, index) <= LuaType.Nil && default(T) == null)
            return default;
        var head = Head(state, index);
        var obj = head == null ? null : head->Kind == 0 ? host.Objects[head->Slot] : ValueKind.ById(head->Kind).Box(head);
        if (obj is T fitting)
            return obj is EngineObject { IsDestroyed: true } ? default : fitting;
        return head != null && obj == null && default(T) == null ? default : throw Unfit(host, state, index, NameOf(typeof(T)));
    }

    /// <summary>The object whose member is called.</summary>
    [MethodImpl(Apart)]
    public static T ReadSelf<T>(ScriptHost host, nint state, int index)
    {
        var head = Head(state, index);
        if (head == null)
            throw new CrossingException(0, $"{NameOf(typeof(T))} expected before its member, got {Describe(host, state, index)}: call methods with ':'");
        var obj = head->Kind == 0 ? host.Objects[head->Slot] : ValueKind.ById(head->Kind).Box(head);
        if (obj is null or EngineObject { IsDestroyed: true })
            throw new CrossingException(0, "the object was destroyed");
        return obj is T fitting
            ? fitting
            : throw new CrossingException(0, $"{NameOf(typeof(T))} expected before its member, got {Describe(host, state, index)}");
    }

    [MethodImpl(Apart)]
    public static object? ReadAny(ScriptHost host, nint state, int index) => Lua.Type(state, index) switch
    {
        LuaType.Boolean => Lua.ToBoolean(state, index),
        LuaType.Number => Lua.IsInteger(state, index) ? (object)ToInteger(state, index) : Lua.ToNumber(state, index, null),
        LuaType.String => Lua.ToText(state, index),
        LuaType.Table => host.References.Table(state, index),
        LuaType.Function => host.References.Function(state, index),
        LuaType.Userdata => ReadNative(host, state, index),
        LuaType.Thread => throw Unfit(host, state, index, "value"),
        _ => null,
    };

    /// <summary>A value as a type that is known only at run time.</summary>
    public static object? ReadAs(Type type, ScriptHost host, nint state, int index)
    {
        if (!_boxedReaders.TryGetValue(type, out var read))
            _boxedReaders[type] = read = Own(nameof(ReadBoxed), type).CreateDelegate<Func<ScriptHost, nint, int, object?>>();
        return read(host, state, index);
    }

    public static object? ReadBoxed<T>(ScriptHost host, nint state, int index) => Convert<T>.Read(host, state, index);

    [MethodImpl(Apart)]
    public static void PushBool(bool value, ScriptHost host, nint state) => Lua.Push(state, value);

    [MethodImpl(Apart)]
    public static void PushFloat(float value, ScriptHost host, nint state) => Lua.Push(state, (double)value);

    [MethodImpl(Apart)]
    public static void PushDouble(double value, ScriptHost host, nint state) => Lua.Push(state, value);

    [MethodImpl(Apart)]
    public static void PushChar(char value, ScriptHost host, nint state) => Lua.Push(state, value.ToString());

    [MethodImpl(Apart)]
    public static void PushInteger<T>(T value, ScriptHost host, nint state)
        where T : unmanaged, IBinaryInteger<T> => Lua.Push(state, long.CreateTruncating(value));

    [MethodImpl(Apart)]
    public static void PushString(string? value, ScriptHost host, nint state)
    {
        if (value == null)
            Lua.PushNil(state);
        else
            Lua.Push(state, value);
    }

    [MethodImpl(Apart)]
    public static void PushBytes(byte[]? value, ScriptHost host, nint state)
    {
        if (value == null)
            Lua.PushNil(state);
        else
            Lua.Push(state, value);
    }

    [MethodImpl(Apart)]
    public static void PushValue<T>(T value, ScriptHost host, nint state)
        where T : unmanaged => ValueKind<T>.Instance.Push(host, state, value);

    [MethodImpl(Apart)]
    public static void PushNullable<T>(T? value, ScriptHost host, nint state)
        where T : struct
    {
        if (value is { } known)
            Convert<T>.Push(known, host, state);
        else
            Lua.PushNil(state);
    }

    [MethodImpl(Apart)]
    public static void PushAny<T>(T value, ScriptHost host, nint state)
    {
        switch (value)
        {
            case null or EngineObject { IsDestroyed: true }: Lua.PushNil(state); break;
            case string text: Lua.Push(state, text); break;
            case byte[] bytes: Lua.Push(state, bytes); break;
            case ScriptReference reference: reference.Push(state); break;
            case TableProxy proxy: proxy.Table.Push(state); break;
            case Delegate { Target: ScriptFunction function }: function.Push(state); break;
            case ValueType boxed: PushBoxed(boxed, host, state); break;
            default:
                if (_byteLike.TryGetValue(value.GetType(), out var like))
                    Lua.Push(state, like.ToBytes(value));
                else
                    host.Objects.Push(state, value);
                break;
        }
    }

    public static long ToInteger(nint state, int index) => Lua.ToInteger(state, index, null);

    public static long EnumToInteger<T>(T value)
        where T : unmanaged => sizeof(T) switch
        {
            1 => Unsafe.As<T, byte>(ref value),
            2 => Unsafe.As<T, short>(ref value),
            4 => Unsafe.As<T, int>(ref value),
            _ => Unsafe.As<T, long>(ref value),
        };

    public static T EnumFromInteger<T>(long value)
        where T : unmanaged => Unsafe.As<long, T>(ref value);

    /// <summary>The native value or object at an index, or null.</summary>
    [MethodImpl(Apart)]
    public static object? ReadNative(ScriptHost host, nint state, int index)
    {
        var head = Head(state, index);
        if (head == null)
            return null;
        var obj = head->Kind == 0 ? host.Objects[head->Slot] : ValueKind.ById(head->Kind).Box(head);
        return obj is EngineObject { IsDestroyed: true } ? null : obj;
    }

    /// <summary>What scripts made themselves has no head: the border alone makes userdata.</summary>
    public static ValueHead* Head(nint state, int index) =>
        Lua.Type(state, index) == LuaType.Userdata ? (ValueHead*)Lua.ToUserdata(state, index) : null;

    public static string NameOf(Type type) => type.IsGenericType
        ? $"{type.Name.Split('`')[0]}<{string.Join(", ", type.GetGenericArguments().Select(NameOf))}>"
        : type.Name;

    /// <summary>What a script gave, for a message.</summary>
    public static string Describe(ScriptHost host, nint state, int index) => Lua.Type(state, index) switch
    {
        LuaType.None or LuaType.Nil => "nil",
        LuaType.Userdata => ReadNative(host, state, index) is { } obj ? NameOf(obj.GetType()) : "a destroyed object",
        var type => type.ToString().ToLowerInvariant(),
    };

    static CrossingException Unfit(ScriptHost host, nint state, int index, string wanted) =>
        new(index, $"{wanted} expected, got {Describe(host, state, index)}");

    static long EntryNumber(Enum entry, out int whole)
    {
        whole = 1;
        return ((IConvertible)entry).ToInt64(null);
    }

    static void PushBoxed(ValueType value, ScriptHost host, nint state)
    {
        switch (value)
        {
            case bool flag: Lua.Push(state, flag); break;
            case int number: Lua.Push(state, (long)number); break;
            case long number: Lua.Push(state, number); break;
            case float number: Lua.Push(state, (double)number); break;
            case double number: Lua.Push(state, number); break;
            case ulong number: Lua.Push(state, (long)number); break;
            case char letter: Lua.Push(state, letter.ToString()); break;
            default:
                var type = value.GetType();
                if (IsInteger(type))
                    Lua.Push(state, ((IConvertible)value).ToInt64(null));
                else if (ValueKind.IsPlain(type))
                    ValueKind.For(type).PushBoxed(host, state, value);
                else
                    host.Objects.Push(state, value);
                break;
        }
    }

    static MethodInfo Own(string name, params Type[] types)
    {
        var method = typeof(Crossing).GetMethod(name, OwnMethods)!;
        return method.IsGenericMethodDefinition ? method.MakeGenericMethod(types) : method;
    }

    /// <summary>Reader and writer of a type, for generic code.</summary>
    public static class Convert<T>
    {
        public static readonly Func<ScriptHost, nint, int, T> Read = Reader(typeof(T)).CreateDelegate<Func<ScriptHost, nint, int, T>>();
        public static readonly Action<T, ScriptHost, nint> Push = Writer(typeof(T)).CreateDelegate<Action<T, ScriptHost, nint>>();
    }
}

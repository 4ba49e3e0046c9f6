using System.Reflection;
using System.Runtime.CompilerServices;

namespace Oxnyl.Engine;

/// <summary>
/// How values cross the border, one reader and one writer for each sort of type. <see cref="CallBuilder"/> binds them into its calls.
/// </summary>
static unsafe partial class Crossing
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

    /// <summary>The type arguments with which a type has a generic interface; none when it lacks it.</summary>
    public static Type[]? ArgumentsOf(Type type, Type face) =>
        Array.Find(type.GetInterfaces(), i => i.IsGenericType && i.GetGenericTypeDefinition() == face)?.GetGenericArguments();

    /// <summary>Whether it is another list or a map that can be made and filled from a table.</summary>
    public static bool IsCollection(Type type) => type.IsClass && type.GetConstructor(Type.EmptyTypes) != null && Filler(type) != null;

    /// <summary><c>static void Fill(ICollection&lt;T&gt; target, ScriptHost host, nint state, int index)</c>; none for what is no collection.</summary>
    public static MethodInfo? Filler(Type type)
    {
        if (ArgumentsOf(type, typeof(IDictionary<,>)) is { } pair)
            return Own(nameof(FillMap), pair);
        return !type.IsArray && ArgumentsOf(type, typeof(IList<>)) is { } element ? Own(nameof(FillList), element) : null;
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

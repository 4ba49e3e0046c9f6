/*
 * Turns values at Lua stack indices into native values of a wanted type, and throws a
 * CrossingException when one does not fit. Reader picks a method by type and Convert<T> keeps it
 * as a delegate, so readers of composite values, such as ReadList, ReadNullable and ReadRest, come
 * back through Convert<T>.Read for their parts. Userdata goes through Head and ValueOf, which give
 * either a boxed plain value or an object that the host holds. Reader finds the methods by name
 * among the public static ones, so a reader must stay public and its name must not be overloaded.
 */
using System.Numerics;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Oxnyl.Engine;

/// <summary>From scripts to native code.</summary>
static unsafe partial class Crossing
{
    /// <summary>
    /// The comparison leans on the order of LuaType: None is -1, Nil 0 and Boolean 1. A missing
    /// argument or nil therefore reads as false, while a number or string is refused instead of
    /// counting as true.
    /// </summary>
    [MethodImpl(Apart)]
    public static bool ReadBool(ScriptHost host, nint state, int index) => Lua.Type(state, index) <= LuaType.Boolean
        ? Lua.ToBoolean(state, index)
        : throw Unfit(host, state, index, "boolean");

    [MethodImpl(Apart)]
    public static float ReadFloat(ScriptHost host, nint state, int index) => (float)ReadDouble(host, state, index);

    [MethodImpl(Apart)]
    public static double ReadDouble(ScriptHost host, nint state, int index)
    {
        // The type is tested first because Lua's own conversion would also accept a string such as
        // "12", which is refused here.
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
        // Lua clears the flag for a number with a fraction: 3.0 reads as 3, but 3.5 ends here. An
        // enum entry cannot, as EntryNumber sets the flag to 1.
        if (whole == 0)
            throw new CrossingException(index, $"whole number expected, got {Lua.ToNumber(state, index, null)}");
        // Lua integers are signed, so for ulong the 64 bits are taken as they are: a script's -1
        // arrives as 18446744073709551615.
        if (typeof(T) == typeof(ulong))
            return T.CreateTruncating(value);
        var result = T.CreateTruncating(value);
        // Converting back shows whether the type was too narrow: 300 as a byte becomes 44, which
        // differs from 300, and -1 becomes 255, so both throw.
        return long.CreateTruncating(result) == value ? result : throw new CrossingException(index, $"{value} is outside of {typeof(T).Name}");
    }

    /// <summary>
    /// The pattern wants exactly one UTF-16 unit, so nil, an empty string and a letter that takes a
    /// surrogate pair are refused. The number 7 passes as '7', because ReadString accepts numbers.
    /// </summary>
    [MethodImpl(Apart)]
    public static char ReadChar(ScriptHost host, nint state, int index) =>
        ReadString(host, state, index) is [var only] ? only : throw Unfit(host, state, index, "one character");

    /// <summary>
    /// Asking Lua for the text of a number turns the stack slot itself into a string, so a later
    /// read of the same index no longer finds a number.
    /// </summary>
    [MethodImpl(Apart)]
    public static string? ReadString(ScriptHost host, nint state, int index) => Lua.Type(state, index) switch
    {
        LuaType.String or LuaType.Number => Lua.ToText(state, index),
        LuaType.None or LuaType.Nil => null,
        _ => throw Unfit(host, state, index, "string"),
    };

    /// <summary>
    /// The bytes are copied because the span points into Lua's memory, which is valid only while
    /// the value stays on the stack.
    /// </summary>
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
        // The conversion is the one registered with TreatAsBytes; for a type without one the
        // lookup throws. Nil never gets that far and gives null.
        return ReadBytes(host, state, index) is { } bytes ? ((Func<byte[], T>)_byteLike[typeof(T)].FromBytes)(bytes) : null;
    }

    [MethodImpl(Apart)]
    public static T ReadEnum<T>(ScriptHost host, nint state, int index)
        where T : unmanaged
    {
        var head = Head(state, index);
        // An entry of another enum has another kind, so it falls through and is refused, even if
        // its number would fit.
        if (head != null && head->Kind == ValueKind<T>.Instance.Id)
            return ValueKind<T>.Read(head);
        int whole = 0;
        long value = Lua.Type(state, index) == LuaType.Number ? Lua.ToInteger(state, index, &whole) : 0;
        // The flag is still 0 for a string, nil or 2.5, which therefore throw. A whole number is
        // taken by its low bytes, without a look at whether T declares such an entry.
        return whole != 0 ? EnumFromInteger<T>(value) : throw Unfit(host, state, index, typeof(T).Name);
    }

    [MethodImpl(Apart)]
    public static T ReadValue<T>(ScriptHost host, nint state, int index)
        where T : unmanaged
    {
        var head = Head(state, index);
        return head != null && head->Kind == ValueKind<T>.Instance.Id ? ValueKind<T>.Read(head) : throw Unfit(host, state, index, typeof(T).Name);
    }

    /// <summary>
    /// T is the type inside the nullable, so its own reader handles whatever is not nil or missing.
    /// </summary>
    [MethodImpl(Apart)]
    public static T? ReadNullable<T>(ScriptHost host, nint state, int index)
        where T : struct => Lua.Type(state, index) <= LuaType.Nil ? null : Convert<T>.Read(host, state, index);

    /// <summary>
    /// A script's function is wrapped as a delegate; nil and native delegates that a script hands
    /// back are left to ReadObject.
    /// </summary>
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
        // A relative index would point elsewhere once RawGet pushes an item.
        index = Lua.AbsoluteIndex(state, index);
        var items = new T[Lua.RawLength(state, index)];
        Lua.CheckStack(state, 4);
        for (int i = 0; i < items.Length; i++)
        {
            Lua.RawGet(state, index, i + 1);
            items[i] = Convert<T>.Read(host, state, -1);
            Lua.Pop(state);
        }
        // The array itself serves where TList is T[] or an interface that arrays implement, such
        // as IReadOnlyList<T>; a List<T> is built only when the array does not fit.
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
        // Without DoNotWrapExceptions a CrossingException from the filler would arrive inside a
        // TargetInvocationException. The index is made absolute because the fillers push values
        // before they use it again.
        Filler(collection.GetType())!.Invoke(null, BindingFlags.DoNotWrapExceptions, null, [collection, host, state, Lua.AbsoluteIndex(state, index)], null);
    }

    public static void FillList<T>(IList<T> list, ScriptHost host, nint state, int index)
    {
        // Reading the whole table before clearing keeps the old items when one entry does not fit
        // and throws.
        var items = ReadList<T[], T>(host, state, index)!;
        list.Clear();
        foreach (var item in items)
            list.Add(item);
    }

    public static void FillMap<TKey, TValue>(IDictionary<TKey, TValue> map, ScriptHost host, nint state, int index)
    {
        map.Clear();
        Lua.CheckStack(state, 6);
        // Next takes the previous key from the top and pushes the next key and its value. With the
        // copy above them, popping two leaves the key in place for the next step. Keys that read
        // alike, such as 1 and "1" in a map with string keys, share one entry, and the later one
        // wins.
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
        // With 5 values on the stack and index 3 the count is 3. The index must be positive, both
        // here and for the additions below.
        int count = Lua.Top(state) - index + 1;
        if (count <= 0)
            return [];
        // A native array given as the sole value is passed on as it is, not wrapped as one item or
        // copied.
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
        // The default is null for classes and nullables, which accept nil; for other value types
        // nil goes on to the exception at the end.
        if (Lua.Type(state, index) <= LuaType.Nil && default(T) == null)
            return default;
        var head = Head(state, index);
        var obj = head == null ? null : ValueOf(host, head);
        if (obj is T fitting)
            return obj is EngineObject { IsDestroyed: true } ? default : fitting;
        if (Lua.Type(state, index) == LuaType.String && ScriptHost.FromBytes(typeof(T), Lua.ToBytes(state, index).ToArray()) is T made)
            return made;
        // A head whose object is null reads as null where T allows it; an object of the wrong type
        // throws.
        return head != null && obj == null && default(T) == null ? default : throw Unfit(host, state, index, NameOf(typeof(T)));
    }

    /// <summary>The object whose member is called.</summary>
    [MethodImpl(Apart)]
    public static T ReadSelf<T>(ScriptHost host, nint state, int index)
    {
        var head = Head(state, index);
        // Index 0 says that the problem lies in no argument. Calling with '.' puts the first
        // argument in the object's place, hence the hint.
        if (head == null)
            throw new CrossingException(0, $"{NameOf(typeof(T))} expected before its member, got {Describe(host, state, index)}: call methods with ':'");
        var obj = ValueOf(host, head);
        if (obj is null or EngineObject { IsDestroyed: true })
            throw new CrossingException(0, "the object was destroyed");
        return obj is T fitting
            ? fitting
            : throw new CrossingException(0, $"{NameOf(typeof(T))} expected before its member, got {Describe(host, state, index)}");
    }

    /// <summary>
    /// The cast to object keeps integers apart from floats: without it both branches would become
    /// double, and 3 would arrive as 3.0. Light userdata falls to the last case and reads as null.
    /// </summary>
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
        // Reflection runs once for a type; later reads reuse the stored delegate.
        if (!_boxedReaders.TryGetValue(type, out var read))
            _boxedReaders[type] = read = Own(nameof(ReadBoxed), type).CreateDelegate<Func<ScriptHost, nint, int, object?>>();
        return read(host, state, index);
    }

    public static object? ReadBoxed<T>(ScriptHost host, nint state, int index) => Convert<T>.Read(host, state, index);

    /// <summary>The native value or object at an index, or null.</summary>
    [MethodImpl(Apart)]
    public static object? ReadNative(ScriptHost host, nint state, int index)
    {
        // Null stands for a value the script made itself as well as for a destroyed object, so
        // callers that must tell them apart look at Head, as ReadSelf does.
        var head = Head(state, index);
        if (head == null)
            return null;
        var obj = ValueOf(host, head);
        return obj is EngineObject { IsDestroyed: true } ? null : obj;
    }

    /// <summary>
    /// Kind 0 marks an object kept in the host's table under its slot; other kinds carry a plain
    /// value, which is boxed.
    /// </summary>
    static object? ValueOf(ScriptHost host, ValueHead* head) => head->Kind == 0 ? host.Objects[head->Slot] : ValueKind.ById(head->Kind).Box(head);

    /// <summary>
    /// Returns the exception instead of throwing it, so that callers can write a throw expression
    /// in a conditional or switch.
    /// </summary>
    static CrossingException Unfit(ScriptHost host, nint state, int index, string wanted) =>
        new(index, $"{wanted} expected, got {Describe(host, state, index)}");

    static long EntryNumber(Enum entry, out int whole)
    {
        whole = 1;
        return ((IConvertible)entry).ToInt64(null);
    }
}

/*
 * Gives native objects, classes and plain values their metatables, which the script side builds
 * once and native code then finds by number. PushMetatable looks for the number in a cache; if
 * there is none, Make calls the script function in the MakeShape slot and keeps its result in the
 * registry's Shapes table under the next number. Make also hands over a finder, FindInObject or
 * FindInClass, which takes a member name and returns no results for an unknown member, or a Member
 * kind followed by what serves it.
 */
using System.Collections;
using System.Reflection;

namespace Oxnyl.Engine;

/// <summary>What scripts find on native objects: one shape for the objects of a class, one for the class itself, made at first use.</summary>
sealed class ShapeTable(ScriptHost host)
{
    const BindingFlags OfObject = BindingFlags.Public | BindingFlags.Instance;
    const BindingFlags OfClass = BindingFlags.Public | BindingFlags.Static | BindingFlags.FlattenHierarchy;

    /// <summary>
    /// One type can need both an object shape and a class shape, which use different finders, so
    /// each has its own map to a number in the Shapes table.
    /// </summary>
    readonly Dictionary<Type, int> _objects = [];
    readonly Dictionary<Type, int> _classes = [];
    /// <summary>
    /// Indexed by ValueKind.Id. Zero means that no shape has been made yet, which works because
    /// Make numbers from 1.
    /// </summary>
    int[] _values = [];
    int _count;

    /// <summary>The kinds of answers to the script side's question for a member.</summary>
    enum Member
    {
        /// <summary>
        /// These numbers cross to the script side as integers, so both sides must agree on them. A
        /// method kind is followed by one function, Property by a getter or nil and perhaps a
        /// setter, Constant by the value itself.
        /// </summary>
        Method = 1,
        MethodWithManyResults,
        Property,
        Constant,
    }

    public void PushMetatable(nint state, object obj)
    {
        // A Type object stands for the class it describes, so scripts reach that class's static
        // members, not those of System.Type.
        bool isClass = obj is Type;
        var known = isClass ? _classes : _objects;
        var type = isClass ? (Type)obj : obj.GetType();
        // Both branches leave one value, the shape, on the stack: Make does not pop what it has
        // built.
        if (known.TryGetValue(type, out int number))
            Push(state, number);
        else
            known[type] = Make(state, type, isClass ? "class" : IsList(type) ? "list" : "object");
    }

    public void PushMetatable(nint state, ValueKind kind)
    {
        if (kind.Id < _values.Length && _values[kind.Id] != 0)
        {
            Push(state, _values[kind.Id]);
            return;
        }
        // Ids start at 1, so doubling makes enough room: Id 5 with a length of 4 grows the array
        // to 10.
        if (kind.Id >= _values.Length)
            Array.Resize(ref _values, kind.Id * 2);
        _values[kind.Id] = Make(state, kind.Type, kind.Type.IsEnum ? "enum" : "value");
    }

    static void Push(nint state, int number)
    {
        Lua.RawGet(state, Lua.Registry, RegistrySlot.Shapes);
        Lua.RawGet(state, -1, number);
        Lua.DropBelowTop(state);
    }

    /// <summary>
    /// An int indexer and a Count make a list unless the type is a map: a dictionary with int keys
    /// has both, and MapOf rules it out.
    /// </summary>
    static bool IsList(Type type) => type.IsArray || typeof(IList).IsAssignableFrom(type)
        || type.GetProperty("Item", OfObject, null, null, [typeof(int)], null) != null && type.GetProperty("Count", OfObject) != null
            && MapOf(type) == null;

    static Type[]? MapOf(Type type) => Crossing.ArgumentsOf(type, typeof(IDictionary<,>));

    int Make(nint state, Type type, string sort)
    {
        Lua.CheckStack(state, 20);
        string name = Crossing.NameOf(type);
        Lua.RawGet(state, Lua.Registry, RegistrySlot.MakeShape);
        Lua.Push(state, name);
        if (sort == "class")
            host.PushCall(state, (_, at) => FindInClass(at, type, name), name);
        else
            host.PushCall(state, (_, at) => FindInObject(at, type, name), name);
        // A plain value is a copy of bytes with no object slot to release, so nil takes the
        // finalizer's place.
        if (sort is "value" or "enum")
            Lua.PushNil(state);
        else
            ScriptHost.PushFinalizer(state);
        Lua.Push(state, sort);
        host.Call(state, 4, 1);
        // The call left the shape on top. A copy goes into the Shapes table and the table is
        // popped, so the shape itself remains for the caller.
        Lua.RawGet(state, Lua.Registry, RegistrySlot.Shapes);
        Lua.PushCopy(state, -2);
        Lua.RawSet(state, -2, ++_count);
        Lua.Pop(state);
        return _count;
    }

    int FindInObject(nint state, Type type, string shape)
    {
        string name = Lua.ToText(state, 1);
        if (!host.Classes.IsOpen(type))
            return 0;
        string label = $"{shape}.{name}";
        if (type.IsSubclassOf(typeof(Delegate)))
            return name == "Invoke" ? PushMethods(state, [type.GetMethod(name)!], label, 1) : 0;
        switch (name)
        {
            case "#":
                var length = type.GetProperty("Count", OfObject) ?? type.GetProperty("Length", OfObject);
                return length == null ? 0 : PushProperty(state, length, label);
            // Reflection finds no get_Item or set_Item on an array type, so helpers closed over
            // the element type stand in.
            case "get_Item" or "set_Item" when type.IsSZArray:
                return PushMethods(state, [Helper(name == "get_Item" ? nameof(GetItem) : nameof(SetItem), type.GetElementType()!)], label, 1);
            // LookUp and Store read the script stack themselves instead of going through
            // Overloads, so a missing key can give nil where the indexer would throw.
            case "get_Item" or "set_Item" when MapOf(type) is { } map:
                Lua.Push(state, (long)Member.Method);
                host.PushCall(state, Helper(name == "get_Item" ? nameof(LookUp) : nameof(Store), map).CreateDelegate<NativeCall>(), label, 1);
                return 2;
            case "Value" or "Name" when type.IsEnum:
                Lua.Push(state, (long)Member.Property);
                host.PushCall(state, () => CallBuilder.Method(Helper(name == "Value" ? nameof(ValueOfEntry) : nameof(NameOfEntry), type), 1), label);
                return 2;
            // Enumerations have no comparison operators as methods, so the helpers compare the
            // integers behind the entries.
            case "op_LessThan" or "op_LessThanOrEqual" when type.IsEnum:
                return PushMethods(state, [Helper(name == "op_LessThan" ? nameof(IsBelow) : nameof(IsNotAbove), type)], label, 0);
        }
        // Operators are static methods, hence the search with OfClass even though objects use
        // them.
        if (name.StartsWith("op_", StringComparison.Ordinal))
            return PushMethods(state, type.GetMember(name, MemberTypes.Method, OfClass).Cast<MethodBase>(), label, 0);
        // The root class is closed but for its text: GetType would lead out to the whole runtime.
        var members = type.GetMember(name, OfObject).Where(member => member.DeclaringType != typeof(object) || name is "ToString" or "Equals").ToArray();
        // A second name counts only when no real member has the name, so real members win.
        if (members.Length == 0 && SecondNameAttribute.Find(type, name) is { } field)
            return PushValueMember(state, [field], label);
        // All is also true for an empty array, so a name that the type itself lacks still reaches
        // the extension methods.
        if (members.All(member => member is MethodInfo))
            return PushMethods(state, members.Cast<MethodBase>().Concat(host.Classes.Extensions(type, name)), label, 1);
        return PushValueMember(state, members, label);
    }

    int FindInClass(nint state, Type type, string shape)
    {
        string name = Lua.ToText(state, 1);
        if (!host.Classes.IsExposed(type))
            return 0;
        string label = $"{shape}.{name}";
        if (name == ".ctor")
        {
            // This also turns away interfaces and static classes, which reflection reports as
            // abstract.
            if (type.IsAbstract)
                return 0;
            // An enumeration is made from an integer by ToEntry. A struct gains MakeEmpty because
            // GetConstructors does not list its implicit parameterless constructor.
            IEnumerable<MethodBase> constructors = type.GetConstructors();
            if (type.IsEnum)
                constructors = [Helper(nameof(ToEntry), type)];
            else if (type.IsValueType)
                constructors = constructors.Append(Helper(nameof(MakeEmpty), type));
            return PushMethods(state, constructors, shape, 0);
        }
        var members = type.GetMember(name, MemberTypes.All, OfClass);
        // Entries that were generated from a schema have lost the underscores of their names there.
        if (type.IsEnum && members.Length == 0)
            members = type.GetMember(name.Replace("_", ""), MemberTypes.Field, OfClass);
        if (members is [Type nested])
        {
            Lua.Push(state, (long)Member.Constant);
            host.Objects.Push(state, nested);
            return 2;
        }
        // An entry never changes, so its value is pushed directly instead of a getter.
        if (type.IsEnum && members is [FieldInfo entry])
        {
            Lua.Push(state, (long)Member.Constant);
            Crossing.PushAny(entry.GetValue(null), host, state);
            return 2;
        }
        // An unknown name gives an empty array, for which All is true; PushMethods then finds no
        // overloads and returns 0.
        return members.All(member => member is MethodInfo) ? PushMethods(state, members.Cast<MethodBase>(), label, 0) : PushValueMember(state, members, label);
    }

    /// <summary>
    /// The callers pass 1 for before when the object itself is the first argument, and 0 for
    /// operators, constructors and class methods.
    /// </summary>
    int PushMethods(nint state, IEnumerable<MethodBase> methods, string label, int before)
    {
        var overloads = new Overloads(methods);
        if (overloads.Count == 0)
            return 0;
        Lua.Push(state, (long)(overloads.HasManyResults ? Member.MethodWithManyResults : Member.Method));
        host.PushCall(state, overloads.Make, label, before);
        return 2;
    }

    int PushValueMember(nint state, MemberInfo[] members, string label)
    {
        // Of members that hide each other the nearest class comes first.
        var member = members.Where(member => member is FieldInfo || member is PropertyInfo property && property.GetIndexParameters().Length == 0)
            .OrderByDescending(member => Depth(member.DeclaringType)).FirstOrDefault();
        if (member is PropertyInfo found)
            return PushProperty(state, found, label);
        if (member is not FieldInfo field)
            return 0;
        Lua.Push(state, (long)Member.Property);
        host.PushCall(state, () => CallBuilder.Getter(field), label);
        // Read-only and constant fields get no setter, nor do instance fields of a struct, since
        // scripts hold a copy. A struct's static fields keep theirs.
        if (field.IsInitOnly || field.IsLiteral || !field.IsStatic && field.DeclaringType!.IsValueType)
            return 2;
        host.PushCall(state, () => CallBuilder.Setter(field), label, -1);
        return 3;
    }

    int PushProperty(nint state, PropertyInfo property, string label)
    {
        Lua.Push(state, (long)Member.Property);
        // Without a public getter, nil holds the second place so that a setter still comes third.
        if (property.GetGetMethod() is { } getter)
            host.PushCall(state, () => CallBuilder.Method(getter, 2), label);
        else
            Lua.PushNil(state);
        // CanWrite is true even for a private setter, so such a collection property is not
        // refilled and, lacking a public setter, stays read-only.
        if (property is { CanWrite: false, GetMethod.IsStatic: false } && Crossing.IsCollection(property.PropertyType))
        {
            host.PushCall(state, (_, at) => Refill(at, property), label, -1);
            return 3;
        }
        // A struct is a copy: to set a part of it would change nothing.
        if (property.GetSetMethod() is not { } setter || !setter.IsStatic && property.DeclaringType!.IsValueType)
            return 2;
        host.PushCall(state, () => CallBuilder.Method(setter, 2), label, -1);
        return 3;
    }

    /// <summary>A list or map that its object keeps for good, as messages do, is set by filling it.</summary>
    int Refill(nint state, PropertyInfo property)
    {
        // The object is at stack place 1 and the new contents at 2. The property keeps its
        // collection instance, which must not be null.
        Crossing.Fill(property.GetValue(Crossing.ReadSelf<object>(host, state, 1))!, host, state, 2);
        return 0;
    }

    /// <summary>
    /// Counts the classes up to the root: object gives 1, a class directly below it 2, so a larger
    /// number means a nearer declaration.
    /// </summary>
    static int Depth(Type? type) => type == null ? 0 : Depth(type.BaseType) + 1;

    /// <summary>
    /// Finds helpers by name among the private static methods, so each name must stay unique and
    /// types must match the helper's type parameters in number and order.
    /// </summary>
    static MethodInfo Helper(string name, params Type[] types) =>
        typeof(ShapeTable).GetMethod(name, BindingFlags.Static | BindingFlags.NonPublic)!.MakeGenericMethod(types);

    /// <summary>
    /// The index is used as it comes, from 0; one outside the array throws.
    /// </summary>
    static T GetItem<T>(T[] array, int index) => array[index];

    static void SetItem<T>(T[] array, int index, T value) => array[index] = value;

    static T MakeEmpty<T>()
        where T : struct => default;

    static T ToEntry<T>(long value)
        where T : unmanaged => Crossing.EnumFromInteger<T>(value);

    static long ValueOfEntry<T>(T entry)
        where T : unmanaged => Crossing.EnumToInteger(entry);

    /// <summary>
    /// A value without a named entry gives its number as text, such as 7.
    /// </summary>
    static string NameOfEntry<T>(T entry)
        where T : unmanaged => entry.ToString()!;

    static bool IsBelow<T>(T a, T b)
        where T : unmanaged => Crossing.EnumToInteger(a) < Crossing.EnumToInteger(b);

    static bool IsNotAbove<T>(T a, T b)
        where T : unmanaged => Crossing.EnumToInteger(a) <= Crossing.EnumToInteger(b);

    /// <summary>The value of a key, nil when the map has none.</summary>
    static int LookUp<TKey, TValue>(ScriptHost host, nint state)
    {
        var map = Crossing.ReadSelf<IDictionary<TKey, TValue>>(host, state, 1);
        if (map.TryGetValue(Crossing.Convert<TKey>.Read(host, state, 2), out var value))
            Crossing.Convert<TValue>.Push(value, host, state);
        else
            Lua.PushNil(state);
        return 1;
    }

    /// <summary>As in a script's own tables, nil takes the key out of the map.</summary>
    static int Store<TKey, TValue>(ScriptHost host, nint state)
    {
        var map = Crossing.ReadSelf<IDictionary<TKey, TValue>>(host, state, 1);
        var key = Crossing.Convert<TKey>.Read(host, state, 2);
        // In Lua's numbering an absent argument lies below nil, so leaving out the value removes
        // the key too. Removing a key that the map lacks does nothing.
        if (Lua.Type(state, 3) <= LuaType.Nil)
            map.Remove(key);
        else
            map[key] = Crossing.Convert<TValue>.Read(host, state, 3);
        return 0;
    }
}

using System.Reflection;

namespace Oxnyl.Engine;

/// <summary>What a component class lets templates set, found once per class.</summary>
public sealed class ComponentShape
{
    static readonly Dictionary<Type, ComponentShape> _shapes = [];
    static readonly Dictionary<string, Type> _types = new(StringComparer.Ordinal);
    static readonly HashSet<Assembly> _assemblies = [];

    readonly Dictionary<string, SettingMember> _byName = new(StringComparer.OrdinalIgnoreCase);

    static ComponentShape() => RegisterAssembly(typeof(Component).Assembly);

    ComponentShape(Type type)
    {
        const BindingFlags Flags = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;
        // Inherited ones are set first: a class of its own knows better, as a rectangle does about its place.
        foreach (var member in type.GetMembers(Flags).OrderBy(member => member.DeclaringType == type))
        {
            if (member.IsDefined(typeof(SettingAttribute)) && member is PropertyInfo or FieldInfo)
                _byName[member.Name] = new SettingMember(member);
        }
        Settings = [.. _byName.Values];
        ListensToFocus = type.GetMethod("OnFocus", Flags)?.DeclaringType != typeof(Component);
    }

    public IReadOnlyList<SettingMember> Settings { get; }

    internal bool ListensToFocus { get; }

    /// <summary>Makes the component classes of an assembly known to templates, by their names.</summary>
    public static void RegisterAssembly(Assembly assembly)
    {
        if (!_assemblies.Add(assembly))
            return;
        foreach (var type in assembly.GetTypes())
        {
            if (!type.IsAbstract && type.IsSubclassOf(typeof(Component)))
                _types[type.Name] = type;
        }
    }

    public static Type? FindType(string name) => _types.GetValueOrDefault(name);

    public static ComponentShape For(Type type)
    {
        if (!_shapes.TryGetValue(type, out var shape))
            _shapes[type] = shape = new ComponentShape(type);
        return shape;
    }

    /// <summary>A setting by name, whatever its case.</summary>
    public SettingMember? Find(string name) => _byName.GetValueOrDefault(name);
}

/// <summary>One field or property marked with <see cref="SettingAttribute"/>.</summary>
public sealed class SettingMember(MemberInfo member)
{
    public string Name => member.Name;

    public Type Type { get; } = member is PropertyInfo property ? property.PropertyType : ((FieldInfo)member).FieldType;

    /// <summary>It names an object or an asset without which the component does not work.</summary>
    public bool IsNeeded => Type.IsSubclassOf(typeof(EngineObject)) && (member is PropertyInfo property
        ? new NullabilityInfoContext().Create(property)
        : new NullabilityInfoContext().Create((FieldInfo)member)).WriteState == NullabilityState.NotNull;

    public object? Get(Component component) =>
        member is PropertyInfo property ? property.GetValue(component) : ((FieldInfo)member).GetValue(component);

    public void Set(Component component, object? value)
    {
        if (member is PropertyInfo property)
            property.SetValue(component, value);
        else
            ((FieldInfo)member).SetValue(component, value);
    }
}

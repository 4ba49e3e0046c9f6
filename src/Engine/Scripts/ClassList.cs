using System.Collections;
using System.Numerics;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Oxnyl.Engine;

/// <summary>
/// The classes that scripts know by name. Names are looked up at their first use, so a long list costs nothing at the start. The engine's own
/// objects, components, enumerations and plain values are always among them; its ways to files and settings never are.
/// </summary>
public sealed class ClassList
{
    static readonly Assembly _engine = typeof(ClassList).Assembly;

    readonly Dictionary<string, (Assembly Assembly, string FullName)> _names = [];
    readonly Dictionary<string, Type> _types = [];
    readonly HashSet<Type> _exposed = [];
    readonly HashSet<Assembly> _assemblies = [];
    readonly List<(Assembly Assembly, string Space, Func<Type, bool> Takes)> _rules = [];
    readonly List<Type> _extensions = [typeof(EngineObjects), typeof(Tweens)];

    internal ClassList() => Add(
        typeof(Vector2), typeof(Vector3), typeof(Vector4), typeof(Quaternion), typeof(Angles), typeof(Layers), typeof(Log), typeof(Time), typeof(Tweens),
        typeof(Tween), typeof(Signal), typeof(Signal<>), typeof(PointerEvent), typeof(PointerSystem), typeof(Routine), typeof(Wait), typeof(Scene));

    /// <summary>Exposes classes of an assembly by name; a nested one through the class around it.</summary>
    public void Add(Assembly assembly, string space, params ReadOnlySpan<string> names)
    {
        _assemblies.Add(assembly);
        foreach (string name in names)
            _names[name] = (assembly, space.Length == 0 ? name : $"{space}.{name}");
    }

    /// <summary>Exposes those public classes of a namespace that the rule takes. Where names are alike, the engine's class wins, then the earlier rule.</summary>
    public void Add(Assembly assembly, string space, Func<Type, bool> takes)
    {
        _assemblies.Add(assembly);
        _rules.Add((assembly, space, takes));
    }

    /// <summary>Exposes a class under another name than its own.</summary>
    public void Add(string name, Type type)
    {
        _types[name] = type;
        _exposed.Add(type);
    }

    public void Add(params ReadOnlySpan<Type> types)
    {
        foreach (var type in types)
        {
            _types[type.Name] = type;
            _exposed.Add(type);
            if (type.Assembly != typeof(object).Assembly && type.Assembly != _engine)
                _assemblies.Add(type.Assembly);
        }
    }

    /// <summary>Lets scripts call the static methods of a class as methods of their first argument.</summary>
    public void AddExtensions(Type type) => _extensions.Add(type);

    /// <summary>The names of the list that no class stands for.</summary>
    public IEnumerable<string> Missing => _names.Keys.Where(name => Find(name) == null);

    internal Type? Find(string name)
    {
        if (_types.TryGetValue(name, out var known))
            return known;
        var type = _names.TryGetValue(name, out var place) ? place.Assembly.GetType(place.FullName) : OfEngine(name) ?? ByRule(name);
        if (type == null)
            return null;
        _exposed.Add(type);
        return _types[name] = type;
    }

    /// <summary>Whether scripts may use the static members of a class and make objects of it.</summary>
    internal bool IsExposed(Type type) =>
        _exposed.Contains(type) || type.IsEnum && (type.Assembly == _engine || _assemblies.Contains(type.Assembly))
            || type.DeclaringType is { } outer && IsExposed(outer);

    /// <summary>Whether scripts may use the members of an object: those of the game and the engine, collections and plain values.</summary>
    internal bool IsOpen(Type type)
    {
        if (_assemblies.Contains(type.Assembly) || typeof(IEnumerable).IsAssignableFrom(type) || typeof(ITuple).IsAssignableFrom(type)
            || type.Namespace is "System.Numerics" or "System.Collections.Generic" || type == typeof(DateTime) || type == typeof(TimeSpan)
            || type.IsSubclassOf(typeof(Delegate)) || type.Assembly == _engine && (type.IsValueType || type.IsSubclassOf(typeof(EngineObject))))
            return true;
        for (var at = type; at != null; at = at.BaseType)
        {
            if (_exposed.Contains(at.IsGenericType ? at.GetGenericTypeDefinition() : at))
                return true;
        }
        return false;
    }

    internal IEnumerable<MethodInfo> Extensions(Type self, string name) => _extensions
        .SelectMany(type => type.GetMember(name, MemberTypes.Method, BindingFlags.Static | BindingFlags.Public))
        .Cast<MethodInfo>()
        .Where(method => !method.IsGenericMethodDefinition && method.GetParameters() is [var first, ..] && first.ParameterType.IsAssignableFrom(self));

    Type? ByRule(string name) => _rules
        .Select(rule => rule.Assembly.GetType($"{rule.Space}.{name}") is { IsPublic: true } type && rule.Takes(type) ? type : null)
        .FirstOrDefault(type => type != null);

    static Type? OfEngine(string name) =>
        _engine.GetType($"{typeof(ClassList).Namespace}.{name}") is { IsPublic: true } type
        && (type.IsSubclassOf(typeof(EngineObject)) || type == typeof(EngineObject) || ValueKind.IsPlain(type))
            ? type
            : null;
}

namespace ZqNetWork;

/// <summary>Makes entities by the name of their kind.</summary>
public sealed class EntityFactory
{
    readonly Dictionary<string, Func<Entity>> _creations = [];

    EntityFactory() { }

    public static EntityFactory Instance { get; } = new();

    /// <summary>The first registration of a name stays.</summary>
    public void RegisterEntity(string name, Func<Entity> create) => _creations.TryAdd(name, create);

    public Entity? CreateEntity(string name) => _creations.TryGetValue(name, out var create) ? create() : null;
}

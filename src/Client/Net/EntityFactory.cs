namespace ZqNetWork;

/// <summary>Makes entities by the name of their kind.</summary>
public sealed class EntityFactory
{
    readonly Dictionary<string, CreateFunc> mCreations = [];

    EntityFactory() { }

    public delegate Entity CreateFunc();

    public static EntityFactory Instance { get; } = new();

    /// <summary>The first registration of a name stays.</summary>
    public void RegisterEntity(string name, CreateFunc? create)
    {
        if (create != null)
            mCreations.TryAdd(name, create);
    }

    public Entity? CreateEntity(string name) => mCreations.TryGetValue(name, out var create) ? create() : null;
}

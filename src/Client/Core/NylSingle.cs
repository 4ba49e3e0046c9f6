using System.Collections;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>One instance of each manager. Components live on the root object, others are plain objects; each is made when first asked for.</summary>
public static class NylSingle
{
    static readonly Map<Type, object> managers = new(30);

    /// <summary>The root object; none before the game starts and after it ends.</summary>
    public static SceneObject? root { get; internal set; }

    /// <summary>The picture of players without one of their own.</summary>
    public static Sprite? DefaultHead { get; internal set; }

    /// <summary>Runs a routine on the root component, for objects that are no components.</summary>
    public static Func<IEnumerator, Routine>? StartCoroutine { get; internal set; }

    public static T? GetSingle<T>()
        where T : class => (T?)GetManager(typeof(T));

    public static object? GetManager(Type? type)
    {
        if (type == null)
            return null;
        if (managers.TryGetValue(type, out object? manager))
            return manager;
        if (!type.IsSubclassOf(typeof(Component)))
            manager = Activator.CreateInstance(type);
        else if (root.Exists())
            manager = root.GetComponent(type) ?? root.AddComponent(type);
        if (manager != null)
            managers[type] = manager;
        return manager;
    }

    public static void ClearMap()
    {
        managers.Clear();
        root = null;
        StartCoroutine = null;
        DefaultHead = null;
    }
}

/*
 * Queues idle components by class, so that CreateEmpty reuses one that Push has returned and makes
 * a new one only when none of that class is waiting.
 */
namespace Oxnyl.Client;

/// <summary>Keeps the components of gone units for the next ones.</summary>
public static class NylCustomComponentPool
{
    static readonly Map<Type, Queue<NylCustomBase>> dataMap = new();

    public static T CreateEmpty<T>()
        where T : NylCustomBase => (T)CreateEmpty(typeof(T));

    public static NylCustomBase CreateEmpty(Type type) => Idle(type).TryDequeue(out var component) ? component : (NylCustomBase)Activator.CreateInstance(type)!;

    public static void Push(NylCustomBase component) => Push(component.GetType(), component);

    /// <summary>
    /// The component must be of the given class or derived from it, as CreateEmpty&lt;T&gt; casts
    /// what it finds under that key.
    /// </summary>
    public static void Push(Type type, NylCustomBase component) => Idle(type).Enqueue(component);

    static Queue<NylCustomBase> Idle(Type type)
    {
        if (!dataMap.TryGetValue(type, out var idle))
            dataMap.Add(type, idle = new Queue<NylCustomBase>(100));
        return idle;
    }
}

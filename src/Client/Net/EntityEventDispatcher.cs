using System.Runtime.CompilerServices;
using Oxnyl.Client;

namespace ZqNetWork;

/// <summary>
/// The bus that the game itself listens to: one listener for each event. Its parameters must have exactly the types that the event is raised with,
/// else it is not called and the log says so. Scripts hear each event afterwards, on <see cref="EntityDeal"/>, with the same arguments.
/// </summary>
public sealed class EntityEventDispatcher
{
    readonly Dictionary<EntityEventType, Delegate> _listeners = new(150);

    EntityEventDispatcher() { }

    public static EntityEventDispatcher Instance { get; } = new();

    /// <summary>Sets the event's listener, an <see cref="Action{T}"/> of one to four arguments, in place of an earlier one.</summary>
    public void AddListener(EntityEventType type, Delegate listener) => _listeners[type] = listener;

    /// <summary>Removes whichever listener the event has, not only the one named.</summary>
    public void RemoveListener(EntityEventType type, Delegate? listener = null) => _listeners.Remove(type);

    [ForOthers]
    public Delegate? GetMethod(EntityEventType type) => _listeners.GetValueOrDefault(type);

    public void Dispatch<T1>(EntityEventType type, T1 a1) =>
        Call(type, ValueTuple.Create(a1), static (listener, a) => ((Action<T1>)listener)(a.Item1));

    public void Dispatch<T1, T2>(EntityEventType type, T1 a1, T2 a2) =>
        Call(type, (a1, a2), static (listener, a) => ((Action<T1, T2>)listener)(a.a1, a.a2));

    public void Dispatch<T1, T2, T3>(EntityEventType type, T1 a1, T2 a2, T3 a3) =>
        Call(type, (a1, a2, a3), static (listener, a) => ((Action<T1, T2, T3>)listener)(a.a1, a.a2, a.a3));

    public void Dispatch<T1, T2, T3, T4>(EntityEventType type, T1 a1, T2 a2, T3 a3, T4 a4) =>
        Call(type, (a1, a2, a3, a4), static (listener, a) => ((Action<T1, T2, T3, T4>)listener)(a.a1, a.a2, a.a3, a.a4));

    static void LogError(Exception e) => Failures.Report(Failures.Whole(e));

    /// <summary>In nobody's name: what others do concerns the player, too, and the first argument tells who it is.</summary>
    static void HandOn(EntityEventType type, ITuple values)
    {
        object[] args = new object[values.Length];
        for (int i = 0; i < args.Length; i++)
            args[i] = values[i]!;
        EntityDeal.Instance.Implementation(type, null, args);
    }

    void Call<T>(EntityEventType type, T args, Action<Delegate, T> call) where T : struct, ITuple
    {
        try
        {
            if (_listeners.TryGetValue(type, out var listener))
                call(listener, args);
        }
        catch (Exception e)
        {
            LogError(e);
        }
        // Asked first, so that what no script hears makes no garbage.
        if (EntityDeal.Instance.IsHeard(type))
            HandOn(type, args);
    }
}

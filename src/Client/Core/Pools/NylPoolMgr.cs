/*
 * Makes each pool on first request, stores it by its type and passes calls on to it. Making a pool
 * does not initialise it: OnInit has to run before the pool can create objects.
 */
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The pools, one of each kind, made when they are first asked for.</summary>
public sealed class NylPoolMgr
{
    readonly Map<Type, INylPoolMgr> PoolMap = new();

    public TPool LoadPoolMgr<TPool>()
        where TPool : INylPoolMgr, new() => (TPool)InitPool(typeof(TPool))!;

    public void OnInit<TPool>()
        where TPool : INylPoolMgr, new() => LoadPoolMgr<TPool>().OnInit();

    /// <summary>
    /// The pool stays in the map, so a later OnInit reaches the same instance.
    /// </summary>
    public void UnInit<TPool>()
        where TPool : INylPoolMgr, new() => LoadPoolMgr<TPool>().UnInit();

    public void Load<TPool, T>(int id, Action<T?>? callback)
        where TPool : INylPoolMgr, new()
        where T : Component => LoadPoolMgr<TPool>().Load(id, callback);

    /// <summary>
    /// For a type that is no pool nothing happens, and the callback is not called.
    /// </summary>
    public void Load<T>(Type pool, int id, Action<T?>? callback)
        where T : Component => InitPool(pool)?.Load(id, callback);

    public void Push<TPool>(int id, EngineObject? obj)
        where TPool : INylPoolMgr, new() => LoadPoolMgr<TPool>().Push(id, obj);

    public void Create<TPool>(int id, Action? callback)
        where TPool : INylPoolMgr, new() => LoadPoolMgr<TPool>().Create(id, callback);

    /// <summary>None for a class that is no pool.</summary>
    public INylPoolMgr? InitPool(Type type)
    {
        if (PoolMap.TryGetValue(type, out var pool))
            return pool;
        pool = Activator.CreateInstance(type) as INylPoolMgr;
        // Only real pools are stored; any other type is instantiated again at each call.
        if (pool != null)
            PoolMap.Add(type, pool);
        return pool;
    }
}

namespace ZqNetWork;

public delegate T DataCtor<out T>();

/// <summary>Free model objects for their next use, with a pool of its own for each kind. For the main thread.</summary>
public class BaseDataPool<T> where T : class, new()
{
    readonly Queue<T> _free = [];
    readonly Dictionary<int, (BaseDataPool<T> Pool, DataCtor<T>? Create)> _kinds = [];
    int _kind, _maximum = 5000;

    public bool IsDataPoolEmpty => _free.Count == 0;

    /// <summary>Sets how many free objects are kept at most.</summary>
    public virtual void Init(int maxCount) => _maximum = maxCount;

    public T NewData() => _free.TryDequeue(out var data) ? data : new T();

    public T NewData(int subType)
    {
        if (!_kinds.TryGetValue(subType, out var kind))
            return new T();
        return kind.Pool.IsDataPoolEmpty ? kind.Create?.Invoke() ?? new T() : kind.Pool.NewData();
    }

    public void RecyleData(T? data)
    {
        if (data == null || _free.Count >= _maximum)
            return;
        if (_free.Contains(data))
            Dbg.LogError($"DataPool[{typeof(T).FullName}-{_kind}] recyle data already in pool");
        else
            _free.Enqueue(data);
    }

    public void RecyleData(int subType, T? data)
    {
        if (_kinds.TryGetValue(subType, out var kind))
            kind.Pool.RecyleData(data);
    }

    /// <summary>Gives a kind its own pool. The first registration of a kind stays.</summary>
    public void RegisterSubDataPool(int subType, int maxCount, DataCtor<T>? create)
    {
        var pool = new BaseDataPool<T> { _kind = subType };
        pool.Init(maxCount);
        _kinds.TryAdd(subType, (pool, create));
    }
}

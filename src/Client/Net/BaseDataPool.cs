namespace ZqNetWork;

public delegate T DataCtor<out T>();

/// <summary>Free model objects for their next use, with a pool of its own for each kind. For the main thread.</summary>
public class BaseDataPool<T> where T : class, new()
{
    readonly Queue<T> m_Datas = [];
    readonly Dictionary<int, (BaseDataPool<T> Pool, DataCtor<T>? Create)> m_SubDatas = [];
    int m_SubId, m_MaxCount = 5000;

    public bool IsDataPoolEmpty => m_Datas.Count == 0;

    /// <summary>Sets how many free objects are kept at most.</summary>
    public virtual void Init(int maxCount) => m_MaxCount = maxCount;

    public T NewData() => m_Datas.TryDequeue(out var data) ? data : new T();

    public T NewData(int subType)
    {
        if (!m_SubDatas.TryGetValue(subType, out var kind))
            return new T();
        return kind.Pool.IsDataPoolEmpty ? kind.Create?.Invoke() ?? new T() : kind.Pool.NewData();
    }

    public void RecyleData(T? data)
    {
        if (data == null || m_Datas.Count >= m_MaxCount)
            return;
        if (m_Datas.Contains(data))
            Dbg.LogError($"DataPool[{typeof(T).FullName}-{m_SubId}] recyle data already in pool");
        else
            m_Datas.Enqueue(data);
    }

    public void RecyleData(int subType, T? data)
    {
        if (m_SubDatas.TryGetValue(subType, out var kind))
            kind.Pool.RecyleData(data);
    }

    /// <summary>Gives a kind its own pool. The first registration of a kind stays.</summary>
    public void RegisterSubDataPool(int subType, int maxCount, DataCtor<T>? create)
    {
        var pool = new BaseDataPool<T> { m_SubId = subType };
        pool.Init(maxCount);
        m_SubDatas.TryAdd(subType, (pool, create));
    }
}

using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Hands out the managers of expressions. None is given back: one is free when its model has been destroyed.</summary>
public static class NylExpressionPool
{
    static readonly Queue<NylExpressionMgr> emptyQueue = new();

    /// <summary>Every one that was made.</summary>
    static readonly HashSet<NylExpressionMgr> data = [];

    public static NylExpressionMgr CreateEmpty(NylUnit unit)
    {
        var manager = Take();
        manager.OnInit(unit);
        return manager;
    }

    public static NylExpressionMgr CreateEmpty(Transform model)
    {
        var manager = Take();
        manager.OnInit(model);
        return manager;
    }

    /// <summary>Gathers those that have become free, and hands one out.</summary>
    public static NylExpressionMgr PushEmpty()
    {
        emptyQueue.Clear();
        foreach (var known in data)
        {
            if (!known.master.Exists())
                emptyQueue.Enqueue(known);
        }
        if (!emptyQueue.TryDequeue(out var manager))
            data.Add(manager = new NylExpressionMgr());
        return manager;
    }

    static NylExpressionMgr Take() => emptyQueue.TryDequeue(out var manager) ? manager : PushEmpty();
}

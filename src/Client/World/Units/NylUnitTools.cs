using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>A listener to events of one unit.</summary>
public delegate void CheckBuffBackCall(NylUnit unit, object?[] args);

/// <summary>
/// Who is whose enemy, and the events of single units. Listeners belong to the server's number of the unit, not to the object: what is registered
/// before the unit has its number is not called afterwards.
/// </summary>
public static class NylUnitTools
{
    /// <summary>How many events can be under way at once, each announced by a listener of the one before.</summary>
    const int DataSize = 5;

    const int MostListeners = 128;

    static readonly Map<(long NetId, ZqUnitEventType Type), HashSet<CheckBuffBackCall>> backCall = new(150);
    static readonly Stack<HashSet<CheckBuffBackCall>> emptied = new();
    static readonly NylCircularQueue<CheckBuffBackCall?[]> EventDataQueue = new(DataSize);

    public static void OnInit()
    {
        while (!EventDataQueue.IsFull)
            EventDataQueue.Enquene(new CheckBuffBackCall?[MostListeners]);
    }

    /// <summary>Whether a unit of the camp may attack the target. A target that shares a bit of the mask is spared.</summary>
    public static bool IsEnemy(NylUnit target, ZqCamp camp, ZqUnitSelectMask mask)
    {
        if (camp == ZqCamp.Chaos && target.Camp == ZqCamp.Chaos)
            return true;
        return camp != ZqCamp.Peace && target.Camp != ZqCamp.Peace && target.Camp != camp && (target.selectMask & mask) == 0;
    }

    /// <summary>Whether the attacker may choose the target.</summary>
    public static bool IsTarget(NylUnit target, NylUnit attacker, ZqTargetType type, ZqRelationType relation, ZqUnitSelectMask mask) =>
        IsRelation(target, relation) && type switch
        {
            ZqTargetType.AllTarget => true,
            ZqTargetType.Enemy => target != attacker && IsEnemy(target, attacker.Camp, mask),
            ZqTargetType.Friend => target == attacker || (target.Camp == attacker.Camp && !IsEnemy(target, attacker.Camp, mask)),
            ZqTargetType.Neutrality => target.Camp == ZqCamp.Neutral,
            _ => false,
        };

    public static bool IsRelation(NylUnit target, ZqRelationType relation) =>
        relation == ZqRelationType.AllTarget || relation == (target.IsPlayer ? ZqRelationType.Player : ZqRelationType.Npc);

    /// <summary>The first object of this name or path below another, depth first; without a name that one itself.</summary>
    public static Transform? FindTransformByName(string? name, Transform? parent)
    {
        if (!parent.Exists() || string.IsNullOrEmpty(name))
            return parent.OrNone();
        var found = parent.Find(name);
        for (int i = 0; found == null && i < parent.ChildCount; i++)
            found = FindTransformByName(name, parent.GetChild(i));
        return found;
    }

    /// <summary>Shows that a unit has appeared.</summary>
    public static void CreateResult(NylUnit unit, int effect, int sound, string? action)
    {
        var pools = NylSingle.GetSingle<NylPoolMgr>()!;
        if (effect > 0)
            pools.Load<NylEffectPool, Transform>(effect, shown => shown.OrNone()?.SetParent(unit.OrNone()?.Transform, keepWorldPose: false));
        // Sounds have no place here; played so, it goes back to its pool.
        pools.LoadPoolMgr<NylSoundPool>().OnAutoPlayAudio(sound);
        OnCreateResult(unit, effect, action);
    }

    public static void OnCreateResult(NylUnit unit, int effect, string? action) => unit.GetCustomComponent<NylAnimatorMgr>()?.PlayAction(action);

    public static void AddListener(NylUnit? unit, ZqUnitEventType type, CheckBuffBackCall? listener)
    {
        if (!unit.Exists() || !unit.IsAlive || listener == null)
            return;
        if (!backCall.TryGetValue((unit.NetId, type), out var listeners))
            backCall.Add((unit.NetId, type), listeners = emptied.TryPop(out var kept) ? kept : []);
        listeners.Add(listener);
    }

    public static void RemoveEvent(NylUnit? unit, ZqUnitEventType type, CheckBuffBackCall? listener)
    {
        if (unit.Exists())
            RemoveEvent(unit.NetId, type, listener);
    }

    /// <summary>The same by the number that the unit had when the listener was added.</summary>
    public static void RemoveEvent(long netId, ZqUnitEventType type, CheckBuffBackCall? listener)
    {
        // Each fish has a new number, so nothing may stay behind of one.
        if (listener != null && backCall.TryGetValue((netId, type), out var listeners) && listeners.Remove(listener) && listeners.Count == 0)
        {
            backCall.Remove((netId, type));
            // Else the set would fill its freed places last one first, and call its next listeners in that order.
            listeners.Clear();
            emptied.Push(listeners);
        }
    }

    public static void ClearEvent() => backCall.Clear();

    /// <summary>Calls the listeners of this moment: one that is added or removed meanwhile counts from the next event on.</summary>
    public static void Diepatch(ZqUnitEventType type, NylUnit? unit, params object?[] args)
    {
        if (!unit.Exists() || !backCall.TryGetValue((unit.NetId, type), out var listeners) || listeners.Count == 0)
            return;
        if (EventDataQueue.Dequeue() is not { } calls)
        {
            Log.Error("ZqUnitTools事件分发系统错误Diepatch队列已满需要检查:" + type);
            return;
        }
        int count = 0;
        foreach (var listener in listeners)
        {
            if (count == MostListeners)
                break;
            calls[count++] = listener;
        }
        for (int i = 0; i < count; i++)
        {
            try
            {
                calls[i]!(unit, args);
            }
            catch (Exception e)
            {
                Log.Error("事件分发系统错误Diepatch:" + e);
            }
        }
        Array.Clear(calls, 0, count);
        EventDataQueue.Enquene(calls);
    }
}

/// <summary>What spares a unit from being chosen.</summary>
[Flags]
public enum ZqUnitSelectMask
{
    None = 0,
    NoSkill = 1,
    NoBullet = 2,
}

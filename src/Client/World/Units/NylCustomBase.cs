using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// One side of a unit: its bond to the server, its movement, its skills. Units are many and short-lived, so their components come from a pool:
/// <see cref="OnAwake"/> resets whatever the component uses.
/// </summary>
public abstract class NylCustomBase
{
    public NylUnit Own { get; private set; } = null!;

    public NylUnit Master => Own;

    public Transform mTransform { get; private set; } = null!;

    /// <summary>Asks for <see cref="OnUpdate"/>; set in <see cref="OnAwake"/>.</summary>
    public bool IsUpdate { get; set; }

    /// <summary>Asks for <see cref="OnLateUpdate"/>; set in <see cref="OnAwake"/>.</summary>
    public bool IsLateUpdate { get; set; }

    protected static NylTimerMgr Timers => NylSingle.GetSingle<NylTimerMgr>()!;

    protected static NylPoolMgr Pools => NylSingle.GetSingle<NylPoolMgr>()!;

    /// <summary>None while the game ends.</summary>
    protected static NylSceneMgr? Scenes => NylGameCore.Instance?.SceneMgr;

    public virtual void OnAwake(NylUnit own) => (Own, mTransform) = (own, own.mTransform);

    /// <summary>The unit's model is in place.</summary>
    public virtual void OnReset(Transform model) => mTransform = model;

    public virtual void OnUpdate() { }

    public virtual void OnLateUpdate() { }

    public virtual void Destroy() { }

    /// <summary>The unit now stands for an entity of the server, with that entity's id and attributes.</summary>
    public virtual void OnBound(NylNetAgent agent) { }

    /// <summary>The unit begins a cast; the servers are told next.</summary>
    public virtual void OnCast(NylSkillEmpty skill) { }

    /// <summary>The unit has been forbidden something, or is allowed it again.</summary>
    public virtual void OnBan(ZqEBanType code, BanChange change) { }
}

public enum BanChange
{
    Added,

    /// <summary>The last ban of its kind is gone.</summary>
    Ended,

    /// <summary>All bans of the unit were dropped at once.</summary>
    Dropped,
}

using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>What an effect does by itself each time that it leaves the pool. It stands on the effect's root.</summary>
public abstract class NylEffectTools : Component, IFrameStep
{
    /// <summary>Set while it works every frame.</summary>
    public bool IsReset { get; protected set; }

    public virtual void OnReset(int effect, Transform? slot) { }

    public virtual void OnCustomDisable() => IsReset = false;

    public virtual void OnUpdate() { }

    public void OnFrame()
    {
        if (IsReset)
            OnUpdate();
    }
}

/// <summary>Brings an effect back to the pool after a time.</summary>
public sealed class NylRecyclePool : NylEffectTools
{
    int timer = -1;

    [Setting]
    public float Delay { get; set; }

    public override void OnReset(int effect, Transform? slot) => RecycleEffect(effect);

    public void RecycleEffect(int effect)
    {
        OnCustomDisable();
        timer = DelayEx.After(Delay, () =>
        {
            timer = -1;
            NylSingle.GetSingle<NylPoolMgr>()!.Push<NylEffectPool>(effect, Transform.OrNone());
        });
    }

    public override void OnCustomDisable()
    {
        DelayEx.Cancel(ref timer);
        base.OnCustomDisable();
    }
}

/// <summary>A part of an effect that appears late.</summary>
public sealed class DelayEx : Component
{
    int timer = -1;

    [Setting]
    public float delayTime { get; set; } = 1;

    public void OnInit(int effect)
    {
        UnInit();
        if (!NylSingle.root.Exists())
            return;
        Object.IsActive = false;
        timer = After(delayTime, () =>
        {
            timer = -1;
            if (Transform.Exists())
                Object.IsActive = true;
        });
    }

    public void UnInit() => Cancel(ref timer);

    /// <summary>None while the game ends.</summary>
    internal static int After(float seconds, Action action) => !NylSingle.root.Exists() ? -1 : NylSingle.GetSingle<NylTimerMgr>()!.AddTimer(() =>
    {
        action();
        return false;
    }, seconds, 0, 0);

    internal static void Cancel(ref int timer)
    {
        if (timer >= 0 && NylSingle.root.Exists())
            NylSingle.GetSingle<NylTimerMgr>()!.RemoveTimer(timer);
        timer = -1;
    }
}

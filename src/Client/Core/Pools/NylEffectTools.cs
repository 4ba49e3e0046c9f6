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

/// <summary>Waits once for a time, again and again, without making anything anew. Nothing waits while the game ends.</summary>
struct Alarm(Action ring)
{
    readonly Func<bool> _step = () =>
    {
        ring();
        return false;
    };

    int _timer = -1;

    public void Set(float seconds)
    {
        Cancel();
        if (NylSingle.root.Exists())
            _timer = NylSingle.GetSingle<NylTimerMgr>()!.AddTimer(_step, seconds, 0, 0);
    }

    public void Cancel()
    {
        if (_timer >= 0 && NylSingle.root.Exists())
            NylSingle.GetSingle<NylTimerMgr>()!.RemoveTimer(_timer);
        _timer = -1;
    }
}

/// <summary>Brings an effect back to the pool after a time.</summary>
public sealed class NylRecyclePool : NylEffectTools
{
    Alarm timer;
    int effect;

    public NylRecyclePool() => timer = new Alarm(() => NylSingle.GetSingle<NylPoolMgr>()!.Push<NylEffectPool>(effect, Transform));

    [Setting]
    public float Delay { get; set; }

    public override void OnReset(int effect, Transform? slot) => RecycleEffect(effect);

    public void RecycleEffect(int effect)
    {
        this.effect = effect;
        timer.Set(Delay);
    }

    public override void OnCustomDisable()
    {
        timer.Cancel();
        base.OnCustomDisable();
    }
}

/// <summary>A part of an effect that appears late.</summary>
public sealed class DelayEx : Component
{
    Alarm timer;

    public DelayEx() => timer = new Alarm(() => ZqEngineTools.SetActive(Transform, true));

    [Setting]
    public float delayTime { get; set; } = 1;

    public void OnInit(int effect)
    {
        Object.IsActive = false;
        timer.Set(delayTime);
    }

    public void UnInit() => timer.Cancel();
}

/*
 * Resetting the effect starts an alarm of Delay, which pushes its transform into the effect pool
 * under the id given last.
 */
using Oxnyl.Engine;

namespace Oxnyl.Client;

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
        // Otherwise the alarm of an effect disabled early could still push it during its next use.
        timer.Cancel();
        base.OnCustomDisable();
    }
}

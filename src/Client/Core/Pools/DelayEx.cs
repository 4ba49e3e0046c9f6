/*
 * Hides its object on OnInit and lets an alarm show it again after delayTime seconds; UnInit
 * cancels a wait still under way.
 */
using Oxnyl.Engine;

namespace Oxnyl.Client;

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

using System.Collections;
using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>What all special deaths share: one show at a time, amounts that count up, and the way to the gun.</summary>
/// <param name="top">How far from a far gun the show ends, upwards.</param>
/// <param name="bottom">And from a near one.</param>
public abstract class FishDieShow(float top, float bottom) : Component, IFishDieEff
{
    Routine? aniCo;
    Routine? counting;

    [Setting]
    public float Top { get; set; } = top;

    [Setting]
    public float Buttom { get; set; } = bottom;

    /// <summary>Played when it begins, and each time that an amount counts up.</summary>
    [Setting]
    public int StartSound { get; set; }

    [Setting]
    public int CountSound { get; set; }

    public void ShowEff(decimal award, Vector3 end, EffEndFunc? callback, int up)
    {
        Stop();
        NylLuaUtils.PlaySound(StartSound);
        aniCo = StartRoutine(Run(Show(award, end + new Vector3(0, up == 1 ? Buttom : Top, 0)), callback));
    }

    /// <summary>Ends the show where it is, without its callback.</summary>
    public void Stop()
    {
        aniCo?.Stop();
        StopCounting();
        foreach (var part in Object.GetComponentsBelow<Transform>())
            part.KillTweens();
    }

    /// <param name="goal">Where it ends, by the gun.</param>
    protected abstract IEnumerator Show(decimal award, Vector3 goal);

    protected static void Switch(bool isOn, params ReadOnlySpan<Transform?> parts)
    {
        foreach (var part in parts)
            ZqEngineTools.SetActive(part, isOn);
    }

    /// <summary>Counts to the exact amount. Whole amounts count in whole numbers.</summary>
    protected void Count(Text text, decimal from, decimal to, float seconds)
    {
        StopCounting();
        NylLuaUtils.PlaySound(CountSound);
        counting = StartRoutine(Counting(text, from, to, seconds));
    }

    protected void StopCounting() => counting?.Stop();

    static IEnumerator Run(IEnumerator show, EffEndFunc? callback)
    {
        yield return show;
        callback?.Invoke();
    }

    static IEnumerator Counting(Text text, decimal from, decimal to, float seconds)
    {
        for (float time = 0; time < seconds; time += World.Current.Time.Delta)
        {
            decimal value = from + (to - from) * (decimal)Easing.At(Ease.OutQuad, time / seconds);
            text.Content = Money.Text(decimal.IsInteger(to) ? decimal.Floor(value) : value);
            yield return null;
        }
        text.Content = Money.Text(to);
    }
}

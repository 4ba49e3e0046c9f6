using System.Collections;
using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>What all special deaths share: one show at a time, amounts that count up, and the way to the gun.</summary>
/// <param name="top">How far from a far gun the show ends, upwards.</param>
/// <param name="bottom">And from a near one.</param>
public abstract class FishDieShow(float top, float bottom) : Component, IFishDieEff
{
    /// <summary>For so many seconds a long show has the middle of the pond.</summary>
    const float FirstMoment = 1.5f;

    /// <summary>By so much it grows again when it pays out.</summary>
    const float Finale = 1.5f;

    Routine? aniCo;
    Routine? counting;
    Routine? leaving;

    [Setting]
    public float Top { get; set; } = top;

    [Setting]
    public float Buttom { get; set; } = bottom;

    /// <summary>Played when it begins, and each time that an amount counts up.</summary>
    [Setting]
    public int StartSound { get; set; }

    [Setting]
    public int CountSound { get; set; }

    /// <summary>Where a long show plays on after its first moment, and how large.</summary>
    public (Vector3 Place, float Size) Aside { get; set; } = (Vector3.Zero, 1);

    /// <summary>It lasts too long to stay before the fish.</summary>
    public virtual bool IsLong => false;

    public void ShowEff(decimal award, Vector3 end, EffEndFunc? callback, int up)
    {
        Stop();
        NylLuaUtils.PlaySound(StartSound);
        Transform.LocalScale = Vector3.One;
        leaving = IsLong ? StartRoutine(Leaving()) : null;
        aniCo = StartRoutine(Run(Show(award, end + new Vector3(0, up == 1 ? Buttom : Top, 0)), callback));
        // One that lacks a part has failed by now, and would stand in the pond for good.
        if (aniCo.IsDone)
            callback?.Invoke();
    }

    /// <summary>Ends a long show's first moment, unless that is over.</summary>
    public void StepAside()
    {
        if (leaving == null)
            return;
        leaving.Stop();
        GoAside();
    }

    /// <summary>Ends the show where it is, without its callback.</summary>
    public void Stop()
    {
        aniCo?.Stop();
        leaving?.Stop();
        leaving = null;
        StopCounting();
        foreach (var part in Object.GetComponentsBelow<Transform>())
            part.KillTweens();
    }

    /// <param name="goal">Where it ends, by the gun.</param>
    protected abstract IEnumerator Show(decimal award, Vector3 goal);

    /// <summary>A long show's last way.</summary>
    protected void GoToGun(Vector3 goal)
    {
        Transform.MoveTo(goal, 1);
        Transform.ScaleTo(Math.Min(1, Aside.Size * Finale), 1);
    }

    protected static void Switch(bool isOn, params ReadOnlySpan<Transform?> parts)
    {
        foreach (var part in parts)
            ZqEngineTools.SetActive(part, isOn);
    }

    /// <summary>To one size and then to another, in so many seconds each.</summary>
    protected static void DoScale(Transform part, float start, float end, float seconds) =>
        part.ScaleTo(start, seconds).OnDone(() => part.ScaleTo(end, seconds));

    /// <summary>Counts to the exact amount. Whole amounts count in whole numbers.</summary>
    protected void Count(Text text, decimal from, decimal to, float seconds)
    {
        StopCounting();
        NylLuaUtils.PlaySound(CountSound);
        counting = StartRoutine(Counting(text, from, to, seconds));
    }

    protected void StopCounting() => counting?.Stop();

    IEnumerator Leaving()
    {
        yield return Wait.Seconds(FirstMoment);
        GoAside();
    }

    void GoAside()
    {
        leaving = null;
        Transform.MoveTo(Aside.Place, 0.5f);
        Transform.ScaleTo(Aside.Size, 0.5f);
    }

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
            text.Content = Money.Number(decimal.IsInteger(to) ? decimal.Floor(value) : value);
            yield return null;
        }
        text.Content = Money.Number(to);
    }
}

/*
 * Plays the toad's death as one timed coroutine: an amount climbs in four steps, the show moves to
 * the gun, and a second text counts the award from zero. FishDieShow runs Show and may stop it
 * midway, so Show begins by resetting its parts.
 */
using System.Collections;
using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The golden toad spits out its gold in four heaps.</summary>
public sealed class NylJinChanDie() : FishDieShow(-5, 1)
{
    [Setting]
    public Transform? goldobj { get; set; }

    [Setting]
    public Transform? body { get; set; }

    [Setting]
    public Transform? settleObj { get; set; }

    /// <summary>Counts while the toad spits.</summary>
    [Setting]
    public Text txtaward1 { get; set; } = null!;

    /// <summary>Counts at the gun.</summary>
    [Setting]
    public Text txtaward2 { get; set; } = null!;

    public override bool IsLong => true;

    protected override IEnumerator Show(decimal award, Vector3 goal)
    {
        Reset();
        Switch(true, body, goldobj);
        decimal shown = 0;
        for (int quarter = 1; quarter <= 4; quarter++)
        {
            yield return Wait.Seconds(2.5f);
            // The old amount is passed as the start before the assignment raises it. An award of
            // 10 climbs to 2, 5, 7 and then exactly 10, as the last step skips the rounding.
            Count(txtaward1, shown, shown = quarter == 4 ? award : decimal.Floor(award * quarter / 4), 1);
        }
        yield return Wait.Seconds(0.5f);
        Switch(false, body);
        yield return Wait.Seconds(0.5f);
        DoScale(txtaward1.Transform, 1.3f, 1, 0.3f);
        yield return Wait.Seconds(0.6f);
        // A count still running would write over the cleared text in its next frame.
        StopCounting();
        txtaward1.Content = "";
        GoToGun(goal);
        // Outlasts the one-second way to the gun.
        yield return Wait.Seconds(1.2f);
        Switch(false, goldobj);
        Switch(true, settleObj);
        Count(txtaward2, 0, award, 1);
        yield return Wait.Seconds(3);
    }

    void Reset()
    {
        Switch(false, goldobj, body, settleObj);
        txtaward1.Content = txtaward2.Content = "";
        txtaward1.Transform.LocalScale = Vector3.One;
    }
}

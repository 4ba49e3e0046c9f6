using System.Collections;
using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>A shark passes a gem three times, and each time leaves a third of the award on it.</summary>
public sealed class NylSharkDie() : GemDieShow(-2.5f, 2.5f)
{
    /// <summary>The shark.</summary>
    [Setting]
    public Transform? shayu { get; set; }

    [Setting]
    public Transform? gemEff1 { get; set; }

    [Setting]
    public Transform? gemEff2 { get; set; }

    protected override IEnumerator Show(decimal award, Vector3 goal)
    {
        Reset(shayu, gemEff1, gemEff2);
        Switch(true, gem, gemEff1, gemEff2, shayu);
        yield return Wait.Seconds(1.5f);
        yield return Step(1.2f, 1, award * 0.33m, 1.9f);
        yield return Step(1.35f, 1.15f, award * 0.66m, 1.6f);
        yield return Step(1.5f, 1.35f, award, 1.5f);
        Switch(false, shayu, gemEff1, gemEff2);
        Leave(goal);
        yield return Wait.Seconds(1.5f);
        Switch(false, gem);
        yield return Settle(award);
    }
}

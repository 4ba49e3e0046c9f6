using System.Collections;
using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The award counts up on a medal, which then flies to the gun.</summary>
public sealed class NylBigFishDie() : FishDieShow(-1, 1)
{
    [Setting]
    public Text txtAward { get; set; } = null!;

    protected override IEnumerator Show(decimal award, Vector3 goal)
    {
        txtAward.Object.IsActive = true;
        Count(txtAward, 0, award, 1);
        yield return Wait.Seconds(2);
        Transform.MoveTo(goal, 0.5f).Ease(Ease.OutCirc);
        Transform.ScaleTo(0.3f, 0.5f).Ease(Ease.OutBack);
        yield return Wait.Seconds(0.5f);
    }
}

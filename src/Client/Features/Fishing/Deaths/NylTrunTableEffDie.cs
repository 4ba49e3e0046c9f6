using System.Collections;
using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>A wheel with the award turns for a moment before the gun.</summary>
public sealed class NylTrunTableEffDie() : FishDieShow(-2.5f, 2.5f)
{
    static readonly Vector3 endVec = Vector3.Zero;

    [Setting]
    public Text txtaward { get; set; } = null!;

    protected override IEnumerator Show(decimal award, Vector3 goal)
    {
        Transform.Position = goal;
        Count(txtaward, 0, award, 0.8f);
        yield return Wait.Seconds(1.5f);
        Transform.ScaleTo(endVec, 0.3f).Ease(Ease.OutBack);
        yield return Wait.Seconds(0.3f);
    }
}

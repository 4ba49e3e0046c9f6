/*
 * Times an octopus show on top of GemDieShow: the body comes first, the gem 8.5 seconds later, and
 * four steps raise its amount to the whole award before it leaves for the gun and settles.
 */
using System.Collections;
using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>An octopus brings up a gem and strikes it with its arms, a quarter of the award each time.</summary>
public sealed class NylOctopusDie() : GemDieShow(-3, 3)
{
    [Setting]
    public Transform? body { get; set; }

    [Setting]
    public Transform? foot1 { get; set; }

    [Setting]
    public Transform? foot2 { get; set; }

    protected override IEnumerator Show(decimal award, Vector3 goal)
    {
        Reset(body, foot1, foot2);
        Switch(true, body);
        yield return Wait.Seconds(8.5f);
        Switch(true, foot1, gem);
        yield return Wait.Seconds(1.8f);
        // Step rounds down and counts on from the last amount: an award of 10 shows 2, 5, 7 and
        // 10.
        yield return Step(1.2f, 1, award * 0.25m, 0.7f);
        Switch(true, foot2);
        yield return Wait.Seconds(1.7f);
        yield return Step(1.3f, 1.1f, award * 0.5m, 1.4f);
        yield return Step(1.4f, 1.2f, award * 0.75m, 1.5f);
        yield return Step(1.5f, 1.3f, award, 1);
        Switch(false, body, foot1, foot2);
        Leave(goal);
        yield return Wait.Seconds(1);
        yield return Settle(award);
    }
}

using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>A beam that stands for a moment and hurts each fish in it once. It reaches from the muzzle to the objects below its own.</summary>
public sealed class NylFishLaserBallistic : NylFishingBallistic
{
    const float Lifetime = 0.3f;

    List<Transform> HarmTransform = [];
    float timing;

    public override void OnInit(int toward)
    {
        timing = 0;
        base.OnInit(toward);
    }

    public override void OnUpdate()
    {
        timing += World.Current.Time.Delta;
        if (timing > Lifetime)
            GunAgent.OnRemoveBallistic(this);
    }

    public override bool OnHarm(in FishOutline fish)
    {
        var muzzle = Transform.Position.AsVector2();
        foreach (var point in HarmTransform)
        {
            if (fish.Touches(muzzle, point.Position.AsVector2()))
                return true;
        }
        return false;
    }

    protected override void OnCreated() => HarmTransform = Object.GetComponentsBelow<Transform>();
}

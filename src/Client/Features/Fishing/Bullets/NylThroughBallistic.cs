using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Flies straight on at one speed, through every fish in its way.</summary>
public sealed class NylThroughBallistic : NylFishingBallistic
{
    public override void OnUpdate() => Fly(World.Current.Time.Delta);
}

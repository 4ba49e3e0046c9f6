namespace Oxnyl.Client;

/// <summary>Where it hits, it hurts all fish around.</summary>
public sealed class NylBombBallistic : NylFishingBallistic;

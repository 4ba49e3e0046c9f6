namespace Oxnyl.Server;

/// <summary>A fish that was caught, with the stake of the bullet and the multiple that it pays.</summary>
public sealed record Catch(Seat Seat, Fish Fish, int Stake, int Multiple)
{
    public long Gold => (long)Stake * Multiple;
}

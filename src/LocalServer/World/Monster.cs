using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>A fish or another creature in a room. Features derive their own kinds.</summary>
/// <param name="info">What clients are told of it; the room gives it its guid.</param>
public class Monster(PbNpcInfo info)
{
    public PbNpcInfo Info { get; } = info;

    public long Guid => Info.Guid;

    /// <summary>The record for a client that sees it from now on.</summary>
    public virtual PbNpcInfo Describe() => Info;
}

using Oxnyl.Client;

namespace Oxnyl.Server;

/// <summary>A room in which fish are shot: its rules, its pond and its four seats.</summary>
public sealed class FishingTable(Room room, Config_CopyType rules, int[] bets, Pond pond)
{
    public Room Room { get; } = room;

    public Config_CopyType Rules { get; } = rules;

    /// <summary>From the lowest up.</summary>
    public int[] Bets { get; } = bets;

    public Pond Pond { get; } = pond;

    /// <summary>0 and 1 lie on the near side, 2 and 3 on the far one.</summary>
    public Seat?[] Seats { get; } = new Seat[4];

    public IEnumerable<Seat> Taken => Seats.OfType<Seat>();
}

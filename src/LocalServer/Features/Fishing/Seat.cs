namespace Oxnyl.Server;

/// <summary>A role at a table, for as long as it sits there.</summary>
public sealed class Seat(FishingTable table, int number, Role role)
{
    public FishingTable Table { get; } = table;

    public int Number { get; } = number;

    public Role Role { get; } = role;

    public Angler Angler { get; } = role.Of<Angler>();

    public int Bet { get; set; } = table.Bets[0];

    /// <summary>Shots cost and pay twice.</summary>
    public bool IsDouble { get; set; }

    /// <summary>What a shot costs.</summary>
    public int Stake => IsDouble ? 2 * Bet : Bet;

    public Magazine Magazine { get; } = new();

    /// <summary>The guids of the charms that work, by the id of their buff.</summary>
    internal Dictionary<int, long> Charms { get; } = [];

    /// <summary>When each charm can be used again, by its skill.</summary>
    internal Dictionary<int, DateTimeOffset> ReadyAt { get; } = [];
}

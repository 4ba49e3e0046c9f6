using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>One contest, from the call to its players to its end.</summary>
public sealed class Match(long guid, List<Role> called)
{
    /// <summary>The owner of its room.</summary>
    public long Guid { get; } = guid;

    /// <summary>Those who may still come in.</summary>
    public List<Role> Called { get; } = called;

    public ZqChaosArenaState State { get; set; }

    /// <summary>When the present state is over.</summary>
    public DateTimeOffset Until { get; set; }

    /// <summary>None until the first is on his way.</summary>
    public Battle? Battle { get; set; }

    /// <summary>Those who have no rank yet.</summary>
    public List<ICombatant> Standing { get; } = [];
}

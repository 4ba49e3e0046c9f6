using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>What the guilds know of a role.</summary>
sealed class Membership
{
    public Guild? Guild { get; set; }

    /// <summary>The worth of what he has given, less that of what he has taken.</summary>
    public long Contribution { get; set; }

    /// <summary>What he and another member have written; both hold the same list.</summary>
    public Dictionary<Role, List<PbGuildChatMsg>> Chats { get; } = [];

    /// <summary>How many lines each member has written to him while he was away.</summary>
    public Dictionary<Role, int> Missed { get; } = [];
}

using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>A guild with its members, its bag and its news.</summary>
public sealed class Guild(int id, string name, Role president)
{
    public const int MostMembers = 50;

    const int MostNews = 200;

    readonly List<Role> _members = [];
    long _lastNews;

    public int Id { get; } = id;

    public string Name { get; } = name;

    public Role President { get; internal set; } = president;

    /// <summary>For the members.</summary>
    public string Notice { get; internal set; } = "";

    /// <summary>For those who look for a guild.</summary>
    public string Declaration { get; internal set; } = "";

    public int VipLimit { get; internal set; }

    public IReadOnlyList<Role> Members => _members;

    /// <summary>One stack for each kind of item.</summary>
    internal List<GuildItemInfo> Bag { get; } = [];

    /// <summary>Oldest first.</summary>
    internal List<PbGuildDynamicMsg> News { get; } = [];

    /// <summary>Those that wait for an answer, by the id of their news.</summary>
    internal Dictionary<long, Role> Applications { get; } = [];

    public static Guild? Of(Role role) => role.Find<Membership>()?.Guild;

    internal void Add(Role role)
    {
        _members.Add(role);
        (role.Of<Membership>().Guild, role.Of<Membership>().Contribution) = (this, 0);
    }

    internal void Remove(Role role)
    {
        _members.Remove(role);
        (role.Of<Membership>().Guild, role.Of<Membership>().Contribution) = (null, 0);
    }

    /// <summary>Nothing else tells a client in a room that it has joined, or who leads now.</summary>
    internal void Introduce(Role member) =>
        member.Tell(MsgId.CbGuildApplyAnswerPush, new CB_GuildApplyAnswerPush { GuildId = Id, PresidentGuid = President.Guid });

    /// <summary>Adds an entry to the news, and sends it to all members but the one who did it.</summary>
    internal PbGuildDynamicMsg Report(GuildDynamicMsgType type, Role who, string deed, long time, Goods goods = default, Role? by = null)
    {
        // An application that waits must stay where it can be answered.
        if (News.Count >= MostNews && News.Find(old => !Applications.ContainsKey(old.MsgId)) is { } oldest)
            News.Remove(oldest);
        News.Add(new PbGuildDynamicMsg
        {
            Type = (int)type,
            Timestamp = time,
            MsgId = ++_lastNews,
            Text = $"{who.Name} {deed}",
            UserId = who.Account.UserId,
            ItemId = goods.ItemId,
            ItemCount = (int)goods.Count,
        });
        foreach (var member in _members.Where(member => member != (by ?? who)))
            member.Tell(MsgId.CbGuildDynamicMsg, new CB_GuildDynamicMsgResp { Msgs = { News[^1] }, Push = true });
        return News[^1];
    }
}

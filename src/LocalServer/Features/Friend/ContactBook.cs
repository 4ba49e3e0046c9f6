using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>The talks of a role.</summary>
sealed class ContactBook
{
    /// <summary>By the guid of the talk.</summary>
    public Dictionary<long, Contact> Talks { get; } = [];

    /// <summary>Those with one other role, by that role.</summary>
    public Dictionary<Role, Contact> With { get; } = [];

    public List<PbRecentTeamData> Teams { get; } = [];

    /// <summary>Counts what his client has been sent.</summary>
    public int Version { get; set; }

    public BC_GetFriendDataSync Describe()
    {
        var listed = Talks.Values.Where(contact => contact.IsListed).ToList();
        return new()
        {
            AllTalks = { listed.Where(contact => !contact.IsGroup).Select(contact => contact.AsTalk()) },
            AllGroupTalks = { listed.Where(contact => contact.IsGroup).Select(contact => contact.AsGroup()) },
            Friends = { Guids(contact => contact.IsFriend) },
            FriendApplys = { Guids(contact => contact.Applies) },
            GroupContacts = { Guids(contact => contact.IsGroup) },
            RecentContacts = { Guids(contact => contact.IsRecent) },
            Blacks = { Guids(contact => contact.IsBlack) },
            RecentTeams = { Teams },
            Version = ++Version,
        };

        IEnumerable<long> Guids(Func<Contact, bool> belongs) => listed.Where(belongs).Select(contact => contact.Talk.Guid);
    }
}

/*
 * Holds what one role sees of a talk: his own flags and reading mark, beside the Talk that its
 * members share. Contacts changes these and then calls Show, which sends his client the new state,
 * or a removal once no list holds the talk or he has left it. AsTalk and AsGroup build the fuller
 * form, with history, that ContactBook.Describe gathers. History and unread messages come from
 * splitting the latest page of heard messages at Read. What Show sends raises the version in his
 * ContactBook.
 */
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>One member's side of a talk: in which of his lists it stands, and how far he has read.</summary>
sealed class Contact(Role role, Talk talk)
{
    /// <summary>So many messages travel at a time.</summary>
    public const int Page = 20;

    public Role Role { get; } = role;

    public Talk Talk { get; } = talk;

    /// <summary>
    /// Kept alike on both sides of a talk: AddFriend sets it for both members, Part clears it for
    /// both.
    /// </summary>
    public bool IsFriend { get; set; }

    /// <summary>The other one wants to be his friend.</summary>
    public bool Applies { get; set; }

    public bool IsRecent { get; set; }

    public bool IsBlack { get; set; }

    public bool Reminds { get; set; } = true;

    /// <summary>
    /// The index of the last message he has read, 0 if none. It must not pass Talk.Total, or the
    /// Math.Clamp in Contacts.MarkRead would throw.
    /// </summary>
    public int Read { get; set; }

    public bool IsGroup => Talk.Captain != null;

    /// <summary>
    /// One reason is enough to keep the talk on the client, so clearing a flag removes it only when
    /// no other holds.
    /// </summary>
    public bool IsListed => IsGroup || IsFriend || Applies || IsRecent || IsBlack || WasTeamMate;

    /// <summary>The other side of a talk of two.</summary>
    public Contact Other => Talk.Members.First(member => member != this);

    /// <summary>The messages but those of whom he has on his black list.</summary>
    public IEnumerable<PbTalkChatMsgInfo> Heard
    {
        get
        {
            // Only a group needs the filter: in a talk of two, Contacts.Barrier refuses a new
            // message as soon as either side has the other on his black list.
            HashSet<long> shunned = IsGroup ? [.. Book.With.Where(pair => pair.Value.IsBlack).Select(pair => pair.Key.Guid)] : [];
            return Talk.Messages.Where(message => !shunned.Contains(message.Sender));
        }
    }

    ContactBook Book => Role.Of<ContactBook>();

    bool WasTeamMate => Book.Teams.Exists(team => team.RecentMembers.Contains(Talk.Guid));

    int Type => (int)(IsGroup ? ZqTalkType.GroupChat : IsBlack ? ZqTalkType.Black : IsFriend ? ZqTalkType.Friend : ZqTalkType.Stranger);

    double LastTime => Talk.Messages.Count > 0 ? Talk.Messages[^1].SendTime : 0;

    /// <summary>
    /// The page is cut before it is split, so this and Unread hold at most 20 messages together.
    /// With messages 1 to 30 and Read at 25, the page is 11 to 30: history gets 11 to 25, unread 26
    /// to 30.
    /// </summary>
    IEnumerable<PbTalkChatMsgInfo> History => Heard.TakeLast(Page).Where(message => message.MsgIndex <= Read);

    IEnumerable<PbTalkChatMsgInfo> Unread => Heard.TakeLast(Page).Where(message => message.MsgIndex > Read);

    IEnumerable<PbContactPerson> People => Talk.Members.Select(member => member.Role)
        .Select(who => new PbContactPerson { Guid = who.Guid, Nick = who.Name, HeroId = who.RoleType, Level = who.Level, IsOnline = who.IsOnline });

    /// <summary>Tells his client how the talk stands, or that it is gone.</summary>
    public void Show()
    {
        if (Role.Player == null)
            return;
        // A group counts as listed even for one who has left it, since its captain stays set;
        // hence the second test.
        if (!IsListed || !Talk.Members.Contains(this))
        {
            Role.Tell(MsgId.CbRemoveContactTalk, new BC_RemoveContactTalkSync { TalkGuids = { Talk.Guid }, Version = ++Book.Version });
            return;
        }
        var state = new PbContactTalkSync
        {
            TalkGuid = Talk.Guid,
            TalkType = Type,
            TotalMsgIndex = Talk.Total,
            ReadMsgIndex = Read,
            Members = { People },
            MsgUnread = { Unread },
            LastTalkTime = LastTime,
            TalkName = Talk.Name,
            CaptainGuid = Talk.Captain?.Guid ?? 0,
            AllowMemberInvite = Talk.AllowsInvites,
            ChatMsgRemind = Reminds,
            InFriends = IsFriend,
            InFriendApplys = Applies,
            InGroupContacts = IsGroup,
            InRecentContacts = IsRecent,
            InRecentTeams = WasTeamMate,
            InBlacks = IsBlack,
        };
        Role.Tell(MsgId.CbContactTalkSync, new BC_ContactTalkSync { Talks = { state }, Version = ++Book.Version });
    }

    public void Show(PbTalkChatMsgInfo message) =>
        Role.Tell(MsgId.CbContactChatSync,
            new BC_ContactChatSync { TalkGuid = Talk.Guid, TotalMsgIndex = Talk.Total, ChatMsg = message, Version = ++Book.Version });

    public PbContactTalk AsTalk() => new()
    {
        TalkGuid = Talk.Guid,
        TalkType = Type,
        TotalMsgIndex = Talk.Total,
        ReadMsgIndex = Read,
        Members = { People },
        MsgHistory = { History },
        MsgUnread = { Unread },
        LastTalkTime = LastTime,
    };

    /// <summary>
    /// For groups only: without a captain the Guid below would throw. Describe picks by IsGroup,
    /// which is the same test.
    /// </summary>
    public PbGroupContactTalk AsGroup() => new()
    {
        TalkGuid = Talk.Guid,
        TalkType = Type,
        TotalMsgIndex = Talk.Total,
        ReadMsgIndex = Read,
        Members = { People },
        MsgHistory = { History },
        MsgUnread = { Unread },
        LastTalkTime = LastTime,
        TalkName = Talk.Name,
        CaptainGuid = Talk.Captain!.Guid,
        AllowMemberInvite = Talk.AllowsInvites,
        ChatMsgRemind = Reminds,
    };
}

/*
 * Sends the player's social requests and applies the server's answers and pushes to FriendMgr. The
 * request methods each wrap one message in BaseCall and keep nothing of it here. RegisterFriendMsg
 * creates the data of the player's own avatar and ties message ids to handlers. Handlers that
 * touch contacts go through OnContacts, which needs a FriendMgr and raises FriendManager.Changed
 * afterwards. Talks come from ContactTalkPool and are shared between sets by a reference count, so
 * the order in which a handler adds, removes and resets matters.
 */
using Google.Protobuf;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Friends, contacts and talks. No request changes the contacts: the server's pushes do.</summary>
public partial class Avatar
{
    FriendManager? m_FriendMgr;
    ChatInfo? m_ChatData;

    /// <summary>Only the player's own avatar has one.</summary>
    public FriendManager? FriendMgr { get => m_FriendMgr; set => m_FriendMgr = value; }

    /// <summary>Only the player's own avatar has one.</summary>
    public ChatInfo? ChatData { get => m_ChatData; set => m_ChatData = value; }

    /// <summary>
    /// Sends the version that is held, which is 0 before the first push or without a FriendMgr.
    /// </summary>
    public void GetFriendData() => BaseCall<CB_GetFriendDataReq>(MsgId.CbGetFriendData, m => m.ClientVersion = FriendMgr?.Version ?? 0);

    /// <summary>Asks for the messages before those that are here.</summary>
    public void GetTalkMoreMsgHistory(long talkGuid)
    {
        // An unknown talk sends nothing. If the oldest history message has index 21, 21 is sent;
        // without history the first unread message counts, and with neither, 0.
        if (FriendMgr?.GetContactTalk(talkGuid) is { } talk)
            BaseCall<CB_GetTalkMsgHistoryReq>(MsgId.CbGetTalkMsgHistory, m => (m.TalkGuid, m.ClientHistoryIndex) = (talkGuid, talk.GetMinMsgIndex()));
    }

    /// <summary>
    /// The talk's own ReadMsgIndex stays as it is until a push brings a new value.
    /// </summary>
    public void ReadContactTalkMsg(long talkGuid, int index) =>
        BaseCall<CB_ContactTalkReadMsgReq>(MsgId.CbContactTalkReadMsg, m => (m.TalkGuid, m.ReadMsgIndex) = (talkGuid, index));

    /// <summary>
    /// The text is not added to the talk here; messages enter it through the handlers below.
    /// </summary>
    public void ContactChat(long talkGuid, string text, List<BaseChatLinkInfo?>? links) =>
        BaseCall<CB_ContactChatReq>(MsgId.CbContactChatReq, m => (m.TalkGuid, m.Content) = (talkGuid, ChatLinkManager.BuildContent(text, links)));

    /// <param name="key">A name or a guid.</param>
    public void QueryRoleInfo(string? key, ZqQueryPlayerSource src)
    {
        if (!string.IsNullOrEmpty(key))
            BaseCall<CB_QueryRoleShowInfoReq>(MsgId.CbQueryRoleShowInfo, m => (m.Key, m.QuerySrc) = (key, src));
    }

    public void AddFriend(long guid) => BaseCall<CB_AddFriendReq>(MsgId.CbAddFriend, m => m.Guid = guid);

    public void RemoveFriend(long guid) => BaseCall<CB_RemoveFriendReq>(MsgId.CbRemoveFriend, m => m.Guid = guid);

    public void RemoveFromRecentContacts(long guid) => BaseCall<CB_RemoveFromRecent>(MsgId.CbRemoveRecent, m => m.Guid = guid);

    public void RemoveBlack(long guid) => BaseCall<CB_RemoveBlack>(MsgId.CbRemoveBlack, m => m.Guid = guid);

    public void AddBlack(long guid) => BaseCall<CB_AddBlackReq>(MsgId.CbAddBlack, m => m.Guid = guid);

    public void BuildGroupContactTalk(string name) => BaseCall<CB_BuildGroupTalkReq>(MsgId.CbBuildGroupTalk, m => m.TalkName = name);

    public void GroupContactTalkInvite(long talkGuid, long recvGuid) =>
        BaseCall<CB_GroupTalkInviteReq>(MsgId.CbGroupTalkInvite, m => (m.TalkGuid, m.RecvGuid) = (talkGuid, recvGuid));

    public void GroupAcceptContactTalkInvite(long inviterGuid, long talkGuid) =>
        BaseCall<CB_AcceptGroupTalkReq>(MsgId.CbAcceptGroupTalkInvite, m => (m.InviterGuid, m.TalkGuid) = (inviterGuid, talkGuid));

    public void DestoryGroupContactTalk(long talkGuid) => BaseCall<CB_DestoryGroupTalkReq>(MsgId.CbDestoryGroupTalk, m => m.TalkGuid = talkGuid);

    public void ExitGroupContactTalk(long talkGuid) => BaseCall<CB_ExitGroupTalkReq>(MsgId.CbExitGroupTalk, m => m.TalkGuid = talkGuid);

    public void GroupTalkChatMsgRemindSet(long talkGuid, bool remind) =>
        BaseCall<CB_GroupTalkChatMsgRemindSetReq>(MsgId.CbGroupTalkChatMsgRemindSet, m => (m.TalkGuid, m.Remind) = (talkGuid, remind));

    public void GroupTalkAllowMemberInviteSet(long talkGuid, bool allow) =>
        BaseCall<CB_GroupAllowMemberInviteSetReq>(MsgId.CbGroupTalkAllowMemberInviteSet, m => (m.TalkGuid, m.Allow) = (talkGuid, allow));

    public void ChatWithStanger(long tgGuid) => BaseCall<CB_ChatWithStangerReq>(MsgId.CbChatWithStanger, m => m.TargetGuid = tgGuid);

    public void ClearFriendApply() => BaseCall(MsgId.CbClearFriendApply, Gate.BuildMsg<NoneReq>());

    /// <summary>
    /// Returns the new team so that HandleGetFriendData can trim its members.
    /// </summary>
    static RecentTeamData AddRecentTeam(FriendManager contacts, PbRecentTeamData record)
    {
        var team = new RecentTeamData();
        team.ConvertFromPb(record);
        contacts.RecentTeams.RecentTeams.Add(team);
        return team;
    }

    /// <summary>
    /// Replaces the contacts whole. The talks are first built into tables by guid and the sets then
    /// draw on those, so a talk listed in both Friends and RecentContacts is one object with a
    /// RefCount of 2.
    /// </summary>
    static void HandleGetFriendData(FriendManager contacts, BC_GetFriendDataSync push)
    {
        Dictionary<long, ContactTalk> talks = [], groups = [];
        foreach (var record in push.AllTalks)
            (talks[record.TalkGuid] = ContactTalkPool.Instance.NewData(record.TalkType)).ConvertFromPb(record);
        foreach (var record in push.AllGroupTalks)
        {
            // The cast holds because ContactTalkPool registers GroupContactTalk for GroupChat, and
            // ReleaseIfUnheld returns talks by their class.
            var group = (GroupContactTalk)ContactTalkPool.Instance.NewData((int)ZqTalkType.GroupChat);
            group.ConvertFromPb(record);
            groups[record.TalkGuid] = group;
        }
        // Must precede the fills, since it empties the sets, and the new Version, since it zeroes
        // that. The old talks return to the pool only now, after the new ones were drawn, so none
        // of them is reused in this load.
        contacts.Reset();
        Fill(contacts.Friends, push.Friends, talks);
        Fill(contacts.FriendApplys, push.FriendApplys, talks);
        Fill(contacts.GroupContacts, push.GroupContacts, groups);
        // A recent contact may be a player or a group. A guid in neither table gives null, which
        // AddTalk ignores.
        foreach (long guid in push.RecentContacts)
            contacts.RecentContacts.AddTalk(talks.GetValueOrDefault(guid) ?? groups.GetValueOrDefault(guid));
        Fill(contacts.Blacks, push.Blacks, talks);
        foreach (var record in push.RecentTeams)
        {
            // The team keeps only members whose talk came along: of 7, 8 and 9, with talks for 7
            // and 9, it keeps 7 and 9.
            AddRecentTeam(contacts, record).RecentMembers.RemoveAll(guid => !talks.ContainsKey(guid));
            Fill(contacts.RecentTeams, record.RecentMembers, talks);
        }
        contacts.Version = push.Version;

        static void Fill(BaseContactTalkData set, IEnumerable<long> guids, Dictionary<long, ContactTalk> from)
        {
            foreach (long guid in guids)
                set.AddTalk(from.GetValueOrDefault(guid));
        }
    }

    static void HandleRemoveContactTalk(FriendManager contacts, BC_RemoveContactTalkSync push)
    {
        foreach (long guid in push.TalkGuids)
        {
            // Each set that holds the talk gives up one count, and the last one sends it back to
            // the pool.
            foreach (var set in contacts.Sets)
                set.RemoveTalk(guid);
        }
        contacts.Version = push.Version;
    }

    /// <summary>
    /// Replaces only the list of teams; the talks in the RecentTeams set stay, with their counts.
    /// </summary>
    static void HandleRecentTeamSync(FriendManager contacts, BC_RecentTeamSync push)
    {
        contacts.RecentTeams.RecentTeams.Clear();
        foreach (var record in push.RecentTeams)
            AddRecentTeam(contacts, record);
        contacts.Version = push.Version;
    }

    static void HandleChatWithStangerResp(BC_ChatWithStangerResp reply) => Dbg.Succeeded(reply.Ret);

    void RegisterFriendMsg()
    {
        // Other avatars keep null here, and OnContacts tells them apart by that.
        if (AvatarType == ZqAvatarType.Self)
            (ChatData, FriendMgr) = (new ChatInfo(), new FriendManager());
        Resetting += () =>
        {
            ChatData?.Reset();
            FriendMgr?.Reset();
        };
        OnContacts<BC_GetFriendDataSync>(MsgId.CbFriendDataSync, HandleGetFriendData);
        OnContacts<BC_GetTalkMsgHistoryResp>(MsgId.CbGetTalkMsgHistory, HandleGetTalkMsgHistory);
        OnContacts<BC_ContactTalkSync>(MsgId.CbContactTalkSync, HandleContactTalkSync);
        OnContacts<BC_RecentTeamSync>(MsgId.CbRecentTeamSync, HandleRecentTeamSync);
        OnContacts<BC_RemoveContactTalkSync>(MsgId.CbRemoveContactTalk, HandleRemoveContactTalk);
        OnContacts<BC_ContactChatSync>(MsgId.CbContactChatSync, HandleContactChatSync);
        On<BC_QueryRoleShowInfoResp>(MsgId.CbQueryRoleShowInfo, HandleQueryRoleShowInfo);
        On<BC_ChatWithStangerResp>(MsgId.CbChatWithStanger, HandleChatWithStangerResp);
    }

    /// <summary>Another player's avatar has no contacts, and ignores news of them.</summary>
    void OnContacts<T>(MsgId id, Action<FriendManager, T> handler) where T : class, IMessage<T>, new() => On<T>(id, message =>
    {
        if (FriendMgr == null)
            return;
        handler(FriendMgr, message);
        // Raised even when the handler returned early, as on a failed reply or an unknown talk.
        FriendManager.Changed.Raise();
    });

    void HandleGetTalkMsgHistory(FriendManager contacts, BC_GetTalkMsgHistoryResp reply)
    {
        if (!Dbg.Succeeded(reply.Ret) || contacts.GetContactTalk(reply.TalkGuid) is not { } talk)
            return;
        // Newest first. Who asks twice before the first answer is sent the same messages twice.
        var added = talk.NewOf(reply.MsgHistory);
        // The history is kept oldest first, so 20, 19, 18 goes in front of 21 as 18, 19, 20, and
        // the next request starts from 18. The event still gets them newest first.
        talk.MsgHistory.InsertRange(0, Enumerable.Reverse(added));
        Raise(EntityEventType.ContactHistoryMsg, reply.TalkGuid, added);
    }

    void HandleContactTalkSync(FriendManager contacts, BC_ContactTalkSync push)
    {
        foreach (var record in push.Talks)
        {
            // A known talk is updated in place, so the sets that share it see the change without
            // being touched.
            if (contacts.GetContactTalk(record.TalkGuid) is { } talk)
                talk.Update(record);
            else
                (talk = ContactTalkPool.Instance.NewData(record.TalkType)).ConvertFromContactTalkSync(record);
            ReadOnlySpan<(BaseContactTalkData Set, bool Holds)> wanted =
            [
                (contacts.Friends, record.InFriends), (contacts.FriendApplys, record.InFriendApplys), (contacts.GroupContacts, record.InGroupContacts),
                (contacts.RecentContacts, record.InRecentContacts), (contacts.RecentTeams, record.InRecentTeams), (contacts.Blacks, record.InBlacks),
            ];
            // Additions first, so that a talk survives its move from one set to another.
            foreach (var (set, holds) in wanted)
            {
                if (holds)
                    set.AddTalk(talk);
            }
            // A talk that moves from FriendApplys to Friends counts 1, 2, 1. Removed first, it
            // would fall to 0 and be reset and pooled before Friends took it.
            foreach (var (set, holds) in wanted)
            {
                if (!holds)
                    set.RemoveTalk(record.TalkGuid);
            }
        }
        contacts.Version = push.Version;
        Raise(EntityEventType.ContactTalkMsg);
    }

    void HandleContactChatSync(FriendManager contacts, BC_ContactChatSync push)
    {
        // A message for a talk that no set holds is dropped, and Version keeps its value.
        if (contacts.GetContactTalk(push.TalkGuid) is not { } talk)
            return;
        talk.TotalMsgIndex = push.TotalMsgIndex;
        talk.UnreadMsg.Add(TalkChatMsgInfo.From(push.ChatMsg));
        contacts.Version = push.Version;
        Raise(EntityEventType.ContactChatMsg, push.TalkGuid);
    }

    /// <summary>
    /// Registered with On rather than OnContacts, so it needs no FriendMgr and does not raise
    /// Changed.
    /// </summary>
    void HandleQueryRoleShowInfo(BC_QueryRoleShowInfoResp reply)
    {
        if (Dbg.Succeeded(reply.Ret))
            Raise(EntityEventType.QueryRoleShowInfo, reply.QuerySrc, reply.RoleShowInfo);
    }
}

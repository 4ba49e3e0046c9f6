/*
 * Feeds server messages straight into an avatar, with no network or client, and checks the contact
 * sets, talks and chat links that result. A talk is one pooled object shared by the sets that name
 * it, and RefCount says how many do. When the last set lets go, the object is reset and returned,
 * so tests keep references to see that happen. Push delivers a message, Sync wraps a single talk
 * in one, and Sets prints the state of the sets for comparison.
 */
using Google.Protobuf;
using Q7GameMessage;
using Xunit;
using ZqNetWork;

namespace Oxnyl.Tests.Social;

/// <summary>What the server's pushes do to the contacts.</summary>
public sealed class ContactModelTests
{
    readonly Avatar _self = new(ZqAvatarType.Self);

    public ContactModelTests() => DataPoolSystem.InitDataPoolSysTem();

    FriendManager Contacts => _self.FriendMgr!;

    [Fact]
    public void The_whole_data_replaces_what_was_there_and_names_only_talks_that_came_with_it()
    {
        // Talk 99 is there only to be gone after the full data arrives.
        Sync(new PbContactTalkSync { TalkGuid = 99, InFriends = true });
        Push(MsgId.CbFriendDataSync, new BC_GetFriendDataSync
        {
            AllTalks =
            {
                new PbContactTalk { TalkGuid = 1, Favr = 4, Members = { new PbContactPerson { Guid = 7, Nick = "Finn" } }, MsgHistory = { Line(3) } },
                new PbContactTalk { TalkGuid = 2, TalkType = 3, MsgUnread = { Line(5) } },
            },
            // A group is one whatever its record calls it.
            AllGroupTalks = { new PbGroupContactTalk { TalkGuid = 3, TalkName = "Crew", CaptainGuid = 7 } },
            Friends = { 1, 3, 8 },
            GroupContacts = { 3 },
            RecentContacts = { 1, 3 },
            Blacks = { 2 },
            RecentTeams = { new PbRecentTeamData { TargetId = 6, RecentMembers = { 8, 1 } } },
            Version = 12,
        });
        // Number 8 came without a talk and is dropped. Talk 3 is named among the friends as well,
        // but as a group it stays out of them.
        Assert.Equal("1 |  | 3 | 1 3 | 1 | 2", Sets());
        var friend = Contacts.GetContactTalk(1)!;
        // Three references: friends, recent contacts and recent teams. The lowest message index,
        // 3, comes from the history here, and for talk 2, which has none, from the unread
        // messages.
        Assert.Equal((3, 4, "Finn", 3), (friend.RefCount, friend.Favr, friend.Members[7].NickName, friend.GetMinMsgIndex()));
        Assert.Equal(5, Contacts.GetContactTalk(2)!.GetMinMsgIndex());
        Assert.Equal("Crew", Assert.IsType<GroupContactTalk>(Contacts.GetContactTalk(3)).m_TalkName);
        Assert.Equal([1], Assert.Single(Contacts.RecentTeams.RecentTeams).RecentMembers);
        Assert.Equal(12, Contacts.Version);

        Push(MsgId.CbRecentTeamSync, new BC_RecentTeamSync { RecentTeams = { new PbRecentTeamData { RecentMembers = { 8 } } }, Version = 13 });
        // Unlike the full data, this push keeps member 8 although no talk has that number.
        Assert.Equal([8], Assert.Single(Contacts.RecentTeams.RecentTeams).RecentMembers);
        Push(MsgId.CbRemoveContactTalk, new BC_RemoveContactTalkSync { TalkGuids = { 1 }, Version = 14 });
        // One removal takes talk 1 out of all its sets. The reference held here then reads 0, as
        // the object has been reset.
        Assert.Equal((" |  | 3 | 3 |  | 2", 14, 0), (Sets(), Contacts.Version, friend.TalkGuid));
        _self.Reset();
        Assert.Equal((" |  |  |  |  | ", 0, 0), (Sets(), Contacts.Version, Contacts.RecentTeams.RecentTeams.Count));
    }

    [Fact]
    public void A_talk_survives_its_moves_between_sets_and_ends_with_the_last()
    {
        Sync(new PbContactTalkSync { TalkGuid = 1, InFriends = true, MsgUnread = { Line(1) }, Members = { new PbContactPerson { Guid = 7 } } });
        var talk = Contacts.GetContactTalk(1)!;
        // A sync states the whole membership: InFriends is left unset, so the talk leaves the
        // friends as it joins the blacks. Unread messages are merged by index, so 1 is not
        // doubled, while the members are replaced.
        Sync(new PbContactTalkSync { TalkGuid = 1, InBlacks = true, MsgUnread = { Line(1), Line(2) }, Members = { new PbContactPerson { Guid = 8 } } });
        Assert.Same(talk, Contacts.GetContactTalk(1));
        Assert.Equal((" |  |  |  |  | 1", 1), (Sets(), talk.RefCount));
        Assert.Equal([1, 2], talk.UnreadMsg.Select(message => message.MsgIndex));
        Assert.Equal([8], talk.Members.Keys);
        // No set is named any more, so the count falls to zero and the talk is cleared.
        Sync(new PbContactTalkSync { TalkGuid = 1 });
        Assert.Null(Contacts.GetContactTalk(1));
        Assert.Equal((0, ZqTalkType.Stranger, 0, 0), (talk.TalkGuid, talk.TalkType, talk.Members.Count, talk.UnreadMsg.Count));
    }

    [Fact]
    public void A_plain_talk_that_was_called_a_group_does_not_come_back_as_one()
    {
        Sync(new PbContactTalkSync { TalkGuid = 1, InFriends = true });
        // The talk was made as a plain one, and this sync both relabels it and ends it. Were it
        // returned by its label, it would lie among the groups.
        Sync(new PbContactTalkSync { TalkGuid = 1, TalkType = (int)ZqTalkType.GroupChat });
        // Draws 101 talks, so that a stray one deeper in the pool would come up too.
        for (int i = 0; i <= 100; i++)
            Assert.IsType<GroupContactTalk>(ContactTalkPool.Instance.NewData((int)ZqTalkType.GroupChat));
    }

    [Fact]
    public void Older_messages_come_before_the_others_and_only_once()
    {
        using var heard = new HeardEvents(EntityEventType.ContactHistoryMsg, EntityEventType.ContactChatMsg);
        Sync(new PbContactTalkSync { TalkGuid = 1, InFriends = true, MsgUnread = { Line(10) } });
        var older = new BC_GetTalkMsgHistoryResp { TalkGuid = 1, MsgHistory = { Line(9), Line(8), Line(7) } };
        Push(MsgId.CbGetTalkMsgHistory, older);
        // The event passes the messages on as they were sent, newest first, while the talk keeps
        // them in ascending order.
        Assert.Equal([9, 8, 7], ((List<TalkChatMsgInfo>)heard.Last[1]).Select(message => message.MsgIndex));
        Push(MsgId.CbGetTalkMsgHistory, older);
        // Neither the repeated answer nor the refused one, with Ret 5, may add a line.
        Push(MsgId.CbGetTalkMsgHistory, new BC_GetTalkMsgHistoryResp { Ret = 5, TalkGuid = 1, MsgHistory = { Line(6) } });
        Assert.Equal([7, 8, 9], Contacts.GetContactTalk(1)!.MsgHistory.Select(message => message.MsgIndex));

        heard.Events.Clear();
        Push(MsgId.CbContactChatSync, new BC_ContactChatSync { TalkGuid = 1, TotalMsgIndex = 11, ChatMsg = Line(11), Version = 3 });
        // Talk 2 is unknown, so this raises no event and the version stays at 3.
        Push(MsgId.CbContactChatSync, new BC_ContactChatSync { TalkGuid = 2, ChatMsg = Line(1), Version = 4 });
        Assert.Equal(["ContactChatMsg 1"], heard.Events);
        Assert.Equal((3, 11), (Contacts.Version, Contacts.GetContactTalk(1)!.TotalMsgIndex));
    }

    [Fact]
    public void Links_cross_the_wire_whole_and_return_to_the_pool_of_their_kind()
    {
        // The order matters: a link's place here is the kind number that the loop below passes to
        // the pool.
        BaseChatLinkInfo[] sent =
        [
            new ItemChatLinkInfo { OwnerGuid = 1, ItemGuid = long.MaxValue, ItemId = 3, Name = "a", Index = 1 },
            new TeamInviteChatLinkInfo { TeamGuid = 4, Name = "b", Index = 2 },
            new BaseChatLinkInfo { ChatLinkType = ZqChatLinkType.Tips },
            new GroupChatInviteChatLinkInfo { TalkGuid = 5, InviterGuid = 6, Name = "c", Index = 3 },
            new VoiceChatLinkInfo { VoiceData = [7, 8], VoiceSec = 9, Name = "d", Index = 4 },
        ];
        var content = new ChatContent();
        content.ConvertFromPb(new PbChatContentInfo { Links = { sent.Select(link => ChatLinkManager.ConvertChatLinkInfoToPb(link)) } });
        // Copied before the reset, so that the link objects can still be examined after the
        // content has let go of them.
        var received = content.Links.ToArray();
        Assert.Equal(sent.Select(Fields), received.Select(Fields));

        content.Reset();
        Assert.All(received, link => Assert.Equal((ZqChatLinkType.Tips, ""), (link!.ChatLinkType, link.Name)));
        // Finding the same object among the next 100 of its kind shows that it went back to the
        // right pool.
        for (int kind = 0; kind < sent.Length; kind++)
            Assert.Contains(received[kind], Enumerable.Range(0, 100).Select(_ => ChatLinkInfoPool.Instance.NewData(kind)));

        // Compares links by their public fields. Byte arrays are written as hex, since their plain
        // text would be only the type name: [7, 8] becomes "0708".
        static string Fields(BaseChatLinkInfo? link) =>
            string.Join(' ', link!.GetType().GetFields().Select(field => field.GetValue(link)).Select(v => v is byte[] bytes ? Convert.ToHexString(bytes) : v));
    }

    [Fact]
    public void A_link_that_cannot_be_read_costs_neither_its_line_nor_the_other_contacts()
    {
        var line = Line(1);
        // Bytes that do not parse as a message; the line's text has to survive them.
        line.Content.Links.Add(new PbChatLinkInfo { LinkData = ByteString.CopyFrom(0xff, 0xff) });
        Push(MsgId.CbFriendDataSync, new BC_GetFriendDataSync { AllTalks = { new PbContactTalk { TalkGuid = 1, MsgUnread = { line } } }, Friends = { 1 } });
        Assert.Equal("line 1", Assert.Single(Contacts.GetContactTalk(1)!.UnreadMsg).Content.Text);
    }

    [Fact]
    public void Another_players_avatar_ignores_contacts()
    {
        using var heard = new HeardEvents(EntityEventType.ContactTalkMsg);
        var other = new Avatar(ZqAvatarType.Player);
        other.Receive(MsgId.CbContactTalkSync, new BC_ContactTalkSync());
        // Only the player's own avatar has a friend manager here, so the message must pass without
        // an exception or an event.
        Assert.Null(other.FriendMgr);
        Assert.Empty(heard.Events);
    }

    static PbTalkChatMsgInfo Line(int index) => new() { MsgIndex = index, Content = new() { Text = $"line {index}" } };

    /// <summary>
    /// The talk numbers of each set, in the order of the array. An empty set leaves a gap between
    /// its bars, and sorting makes the text independent of dictionary order.
    /// </summary>
    string Sets() => string.Join(" | ", ((BaseContactTalkData[])
        [Contacts.Friends, Contacts.FriendApplys, Contacts.GroupContacts, Contacts.RecentContacts, Contacts.RecentTeams, Contacts.Blacks])
        .Select(set => string.Join(' ', set.Talks.Keys.Order())));

    void Sync(PbContactTalkSync talk) => Push(MsgId.CbContactTalkSync, new BC_ContactTalkSync { Talks = { talk } });

    void Push(MsgId id, IMessage message) => _self.Receive(id, message);
}

/*
 * Holds the server to its rules on chat, friends, groups, teams and guilds by letting three
 * players speak to it in plain messages. Do sends a request and returns what that client heard in
 * answer; Settle gathers what the others were sent meanwhile. Both use up what they return, so
 * Forget clears the messages left over before hearers are counted. Where a test needs goods or a
 * team without asking for them by message, it changes the world directly under its lock. The small
 * helpers at the end wrap one request each or a fixed sequence of them.
 */
using Google.Protobuf;
using Oxnyl.Server;
using Oxnyl.Tests.Server;
using Q7GameMessage;
using Xunit;

namespace Oxnyl.Tests.Social;

/// <summary>Who may hear, read and do what, among three players.</summary>
public sealed class SocialServerTests : ServerFixture
{
    const int Coral = 301001;
    const SocialError Done = 0;

    readonly RawClient _ann, _eve;
    /// <summary>
    /// Not readonly like the other two, because some tests let Bob leave and enter again as a new
    /// client.
    /// </summary>
    RawClient _bob;

    public SocialServerTests()
        : base(new() { StoppedAt = DateTimeOffset.UnixEpoch.AddYears(56) })
    {
        (_ann, _bob, _eve) = (Keep(RawClient.Enter(Server, "ann")), Keep(RawClient.Enter(Server, "bob")), Keep(RawClient.Enter(Server, "eve")));
        // Those who entered earlier may have been told of those who came later; the tests begin
        // without such messages.
        Forget();
    }

    [Theory]
    [InlineData("  a\tb\r\n\nc ", 20, "a b c")]
    [InlineData("a\u001fitem:1:2\0\u202eb", 20, "aitem:1:2b")]
    [InlineData("<b>{0}</b> 你好", 20, "<b>{0}</b> 你好")]
    [InlineData("🐟🐟🐟", 2, "🐟🐟")]
    [InlineData("F\ufe0fi\u034fn\u3164n\u200b\ufffc", 4, "Finn")]
    public void A_players_text_is_one_short_line(string written, int most, string kept) => Assert.Equal(kept, PlayerText.Clean(written, most));

    [Fact]
    public void A_channel_is_heard_by_its_circle_but_for_those_who_shun_the_speaker()
    {
        _ann.Do(MsgId.CbGuildCreate, new CB_GuildCreateReq { Name = "Alone" });
        // Bob is in another place now, so he drops out of the current channel but still hears the
        // world. Ann is alone in her guild, and nobody has a team.
        _bob.Travel(2001);
        (ZqChatChannelType Channel, RawClient Speaker, string Hearers)[] cases =
        [
            (ZqChatChannelType.World, _ann, "ann bob eve"),
            (ZqChatChannelType.Current, _ann, "ann eve"),
            (ZqChatChannelType.Family, _ann, "ann"),
            (ZqChatChannelType.Family, _eve, ""),
            (ZqChatChannelType.Team, _ann, ""),
            (ZqChatChannelType.System, _ann, ""),
        ];
        // The channel is part of both tuples only so that a failure names its case.
        foreach (var (channel, speaker, hearers) in cases)
            Assert.Equal((channel, hearers), (channel, Hearers(speaker, channel)));
        _eve.Do(MsgId.CbAddBlack, new CB_AddBlackReq { Guid = _ann.RoleGuid });
        Assert.Equal("ann bob", Hearers(_ann, ZqChatChannelType.World));
        // The black list also stops a friend request, and the one who asks is told so.
        Assert.Equal([(int)SocialError.NotHeard], _ann.Do(MsgId.CbAddFriend, new CB_AddFriendReq { Guid = _eve.RoleGuid }).Errors);
        _eve.Do(MsgId.CbRemoveBlack, new CB_RemoveBlack { Guid = _ann.RoleGuid });
        Assert.Equal("ann bob eve", Hearers(_ann, ZqChatChannelType.World));
    }

    [Fact]
    public void Who_talks_without_end_has_to_pause()
    {
        // The world's clock stands still, so ten lines fall into one moment. The eleventh reaches
        // nobody, not even Ann herself.
        for (int line = 0; line < 10; line++)
            Assert.Equal("ann bob eve", Hearers(_ann, ZqChatChannelType.World));
        Assert.Equal("", Hearers(_ann, ZqChatChannelType.World));
        // The limit is each speaker's own: Bob is heard while Ann has to pause.
        Assert.Equal("ann bob eve", Hearers(_bob, ZqChatChannelType.World));
        // Ten seconds of the world's time are enough to be heard again.
        World.Hurry(TimeSpan.FromSeconds(10));
        Assert.Equal("ann bob eve", Hearers(_ann, ZqChatChannelType.World));
    }

    [Fact]
    public void Who_is_on_the_black_list_neither_invites_nor_applies_nor_gives()
    {
        var create = new CB_CreateTeamReq { TargetId = 5001028, LvMin = 1, LvMax = 9 };
        _eve.Do(MsgId.CbAddBlack, new CB_AddBlackReq { Guid = _ann.RoleGuid });
        _ann.Do(MsgId.CbCreateTeam, create);
        Assert.Equal([(int)SocialError.NotHeard], _ann.Do(MsgId.CbTeamInviteReq, new CB_TeamInviteReq { TargetGuid = _eve.RoleGuid }).Errors);
        // Ann gives up her own team first, so that having one is no ground for the refusal checked
        // next.
        _ann.Do(MsgId.CbLeaveTeam, new CB_LeaveTeamReq());
        long team = _eve.Do(MsgId.CbCreateTeam, create).One<BC_CreateTeamResp>(MsgId.CbCreateTeam).Team.TeamGuid;
        Assert.Equal(SocialError.NotHeard, Ret(_ann, MsgId.CbTeamApply, new CB_ApplyTeamReq { TeamGuid = team }));
        // Ann really holds the item and the count is right, so the refusal does not come from the
        // goods.
        var present = new CC_PresentItemReq { RoleGuid = _eve.RoleGuid, ItemGuid = GiveCoral(_ann, 1), ItemCount = 1 };
        Assert.Equal(SocialError.NotHeard, Ret(_ann, MsgId.CcPresentItem, present));
    }

    [Fact]
    public void Only_ones_own_things_are_linked_and_only_what_was_linked_is_shown()
    {
        long own = GiveCoral(_ann, 3), others = GiveCoral(_bob, 1);
        var query = new CB_ChatSystemQueryItemLinkReq { Owner = _ann.RoleGuid, ItemGuid = own };
        // Eve knows the right owner and item, but the item has not been linked yet, so she is
        // shown nothing.
        Assert.Equal((int)SocialError.ItemNotShown, _eve.Do(MsgId.CbChatQueryItem, query).One<BC_ChatSystemQueryItemLinkResp>(MsgId.CbChatQueryItem).Ret);
        // Ann claims a false name, writes a separator into her text and adds three links: one to a
        // thing of Bob's, one that cannot be parsed, and one to her own thing under a wrong item
        // id.
        _ann.Do(MsgId.CbChat, new ChatSync
        {
            Channel = (int)ZqChatChannelType.World,
            SendNick = "Game master",
            Content = new()
            {
                Text = "look\u001fteam:5",
                Links =
                {
                    ChatLinks.Link(ZqChatLinkType.Item, new PbItemChatLinkInfo { OwnerGuid = _bob.RoleGuid, ItemGuid = others }),
                    new PbChatLinkInfo { LinkData = ByteString.CopyFrom(0xff) },
                    ChatLinks.Link(ZqChatLinkType.Item, new PbItemChatLinkInfo { ItemGuid = own, ItemId = 104001 }),
                },
            },
        });
        var line = _eve.Settle().One<ChatSync>(MsgId.CbChat);
        // The server puts in the speaker's real name, takes the separator out of the text and
        // keeps only the third link. That link carries the id of the item as the server knows it,
        // not the 104001 Ann sent.
        Assert.Equal(($"Visitor {_ann.UserId}", $"lookteam:5\u001fitem:{own}:{Coral}"), (line.SendNick, line.Content.Text));
        Assert.Equal(Coral, _eve.Do(MsgId.CbChatQueryItem, query).One<BC_ChatSystemQueryItemLinkResp>(MsgId.CbChatQueryItem).Item.Itemid);
    }

    [Fact]
    public void Friendship_takes_both_and_lines_wait_for_who_is_away()
    {
        _ann.Do(MsgId.CbAddFriend, new CB_AddFriendReq { Guid = _bob.RoleGuid });
        // Asking twice must leave a single application with Bob and make no one-sided friend of
        // him.
        _ann.Do(MsgId.CbAddFriend, new CB_AddFriendReq { Guid = _bob.RoleGuid });
        Assert.Empty(Contacts(_ann).Friends);
        long talk = Assert.Single(Contacts(_bob).FriendApplys);
        // Bob's own request in return is the consent. The application and the friendship are one
        // talk, so its id stays the same.
        _bob.Do(MsgId.CbAddFriend, new CB_AddFriendReq { Guid = _ann.RoleGuid });
        Assert.Equal([talk], Contacts(_ann).Friends);

        _bob.Dispose();
        // Reading this sync waits until the server has noticed that Bob is gone; only then do the
        // lines count as written to someone away.
        Assert.Contains(_ann.ReadCall<BC_ContactTalkSync>(MsgId.CbContactTalkSync).Talks[0].Members, member => !member.IsOnline);
        for (int i = 1; i <= 25; i++)
            Write(_ann, talk, $"line {i}");
        _bob = Keep(RawClient.Enter(Server, "bob"));
        var waiting = Assert.Single(Contacts(_bob).AllTalks);
        // Of the 25 lines the newest twenty come with the contact data, 6 to 25. The five before
        // them have to be asked for and come newest first.
        Assert.Equal((25, 0, "line 6"), (waiting.TotalMsgIndex, waiting.ReadMsgIndex, waiting.MsgUnread[0].Content.Text));
        Assert.Equal([5, 4, 3, 2, 1], History(_bob, talk, 6).MsgHistory.Select(message => message.MsgIndex));
        // A reader cannot claim more than was written: 999 is cut down to 25.
        _bob.Do(MsgId.CbContactTalkReadMsg, new CB_ContactTalkReadMsgReq { TalkGuid = talk, ReadMsgIndex = 999 });
        Assert.Equal(25, Contacts(_bob).AllTalks[0].ReadMsgIndex);

        // The whole reply is compared, so it may hold nothing but the error and the id Eve sent
        // herself.
        Assert.Equal(new BC_GetTalkMsgHistoryResp { Ret = (int)SocialError.NoSuchTalk, TalkGuid = talk }, History(_eve, talk, 0));
        Assert.Equal([(int)SocialError.NoSuchTalk], Write(_eve, talk, "psst").Errors);
        _bob.Do(MsgId.CbAddBlack, new CB_AddBlackReq { Guid = _ann.RoleGuid });
        // One side's black list ends the friendship for both.
        Assert.Empty(Contacts(_ann).Friends);
        Assert.Equal([(int)SocialError.NotHeard], Write(_ann, talk, "hello?").Errors);
    }

    [Fact]
    public void A_group_is_entered_by_invitation_and_led_by_its_captain()
    {
        _ann.Do(MsgId.CbBuildGroupTalk, new CB_BuildGroupTalkReq { TalkName = "Crew" });
        long group = Assert.Single(Contacts(_ann).GroupContacts);
        _ann.Do(MsgId.CbGroupTalkInvite, new CB_GroupTalkInviteReq { TalkGuid = group, RecvGuid = _bob.RoleGuid });
        var accept = new CB_AcceptGroupTalkReq { InviterGuid = _ann.RoleGuid, TalkGuid = group };
        // Eve names a real group and its real captain, but an invitation is bound to the one it
        // was sent to.
        Assert.Equal([(int)SocialError.NotInvited], _eve.Do(MsgId.CbAcceptGroupTalkInvite, accept).Errors);
        Assert.Empty(_bob.Do(MsgId.CbAcceptGroupTalkInvite, accept).Errors);

        var inviteEve = new CB_GroupTalkInviteReq { TalkGuid = group, RecvGuid = _eve.RoleGuid };
        var allow = new CB_GroupAllowMemberInviteSetReq { TalkGuid = group, Allow = true };
        var dissolve = new CB_DestoryGroupTalkReq { TalkGuid = group };
        (MsgId, IMessage)[] orders =
            [(MsgId.CbGroupTalkInvite, inviteEve), (MsgId.CbGroupTalkAllowMemberInviteSet, allow), (MsgId.CbDestoryGroupTalk, dissolve)];
        // Bob is a member but not the captain. The same three requests serve later, when they are
        // allowed.
        foreach (var (id, request) in orders)
            Assert.Equal([(int)SocialError.OnlyCaptain], _bob.Do(id, request).Errors);
        _ann.Do(MsgId.CbGroupTalkAllowMemberInviteSet, allow);
        // Once the captain allows it a plain member may invite, and Eve has to name Bob as her
        // inviter, not Ann.
        _bob.Do(MsgId.CbGroupTalkInvite, inviteEve);
        _eve.Do(MsgId.CbAcceptGroupTalkInvite, new CB_AcceptGroupTalkReq { InviterGuid = _bob.RoleGuid, TalkGuid = group });

        _eve.Do(MsgId.CbAddBlack, new CB_AddBlackReq { Guid = _ann.RoleGuid });
        Write(_ann, group, "all aboard");
        // Eve shuns Ann, so the line is missing from her history alone; the group goes on for the
        // others.
        Assert.Equal((1, 0), (History(_bob, group, 0).MsgHistory.Count, History(_eve, group, 0).MsgHistory.Count));
        // When the captain leaves, the group stays and Bob leads it: the order to dissolve it,
        // refused to him before, is now carried out.
        _ann.Do(MsgId.CbExitGroupTalk, new CB_ExitGroupTalkReq { TalkGuid = group });
        Assert.Equal((int)SocialError.NoSuchTalk, History(_ann, group, 0).Ret);
        Assert.Empty(_bob.Do(MsgId.CbDestoryGroupTalk, dissolve).Errors);
        Assert.Equal([group], _eve.Settle().One<BC_RemoveContactTalkSync>(MsgId.CbRemoveContactTalk).TalkGuids);
    }

    [Fact]
    public void A_team_has_a_channel_calls_for_members_and_is_remembered()
    {
        Oxnyl.Server.Team team;
        // The team is made on the server directly, under the lock that guards the world. It takes
        // the first row the team feature accepts as a target.
        lock (World.Sync)
        {
            var (world, teams) = (World, World.Feature<Oxnyl.Server.Teams>());
            team = teams.Found(world.Roles.Find(_ann.RoleGuid)!, world.Tables.Rows<Client.Config_CopyType>().First(row => teams.Target(row.UID) != null));
            teams.Join(team, world.Roles.Find(_bob.RoleGuid)!);
        }
        Assert.Equal("ann bob", Hearers(_bob, ZqChatChannelType.Team));
        _ann.Do(MsgId.CbTeamFastInvite, new CB_TeamChatChannelFastInviteReq());
        // Eve is outside the team and still gets the call. Its line ends with the separator and
        // the team's id, which makes it a link.
        Assert.EndsWith($"\u001fteam:{team.Guid}", _eve.Settle().One<ChatSync>(MsgId.CbChat).Content.Text);
        var card = _eve.Do(MsgId.CbQueryRoleShowInfo, new CB_QueryRoleShowInfoReq { Key = $"{_bob.UserId}" });
        Assert.Equal(2, card.One<BC_QueryRoleShowInfoResp>(MsgId.CbQueryRoleShowInfo).RoleShowInfo.TeamMemberCount);

        _bob.Do(MsgId.CbLeaveTeam, new CB_LeaveTeamReq());
        // After the team has parted each keeps the other as a recent member. The list names
        // members by the id of the talk with them, not by their role.
        foreach (var contacts in (BC_GetFriendDataSync[])[Contacts(_ann), Contacts(_bob)])
            Assert.Equal([Assert.Single(contacts.AllTalks).TalkGuid], Assert.Single(contacts.RecentTeams).RecentMembers);
    }

    [Fact]
    public void Only_the_president_answers_edits_and_kicks_and_a_member_follows_him()
    {
        long guild = Found(_ann);
        // Names are compared without regard to case and extra spaces, so this one equals Reef
        // Rangers, which exists from the start.
        Assert.Equal(SocialError.NameTaken, Ret(_bob, MsgId.CbGuildCreate, new CB_GuildCreateReq { Name = " reef  rangers" }));
        Join(_bob, guild);
        Ret(_eve, MsgId.CbGuildApply, new CB_GuildApplyReq { GuildId = guild });
        // Members hear of applications too, so Bob can name the right number; what he lacks is the
        // right to answer.
        var answer = new CB_GuildApplyAnswerReq { MsgId = LastNews(_bob).MsgId, Agree = true };
        (MsgId, IMessage)[] orders =
        [
            (MsgId.CbGuildApplyAnswer, answer),
            (MsgId.CbGuildEditNotice, new CB_GuildEditNoticeReq { Content = "mine" }),
            (MsgId.CbGuildEditDeclaration, new CB_GuildEditDeclarationReq { Content = "mine" }),
            (MsgId.CbGuildSetVipLimit, new CB_GuildSetVipLimitReq { VipLevel = 1 }),
            (MsgId.CbGuildKickOut, new CB_GuildKickOutReq { TargetGuid = _ann.RoleGuid }),
        ];
        // The same orders fail for two reasons: Bob is in the guild but not its president, Eve is
        // in no guild.
        foreach (var (id, order) in orders)
            Assert.Equal((SocialError.OnlyPresident, SocialError.NoGuild), (Ret(_bob, id, order), Ret(_eve, id, order)));
        Assert.Equal(SocialError.NoMember, Ret(_ann, MsgId.CbGuildChat, new CB_GuildChatReq { TargetGuid = _eve.RoleGuid, Content = "hi" }));

        // The president's leaving makes Bob president, and he is told so by a push that names him.
        Ret(_ann, MsgId.CbGuildLeave, new CB_GuildLeaveReq());
        Assert.Equal(_bob.RoleGuid, _bob.Settle().One<CB_GuildApplyAnswerPush>(MsgId.CbGuildApplyAnswerPush).PresidentGuid);
        // Tuple parts are evaluated from left to right, so the first answer counts and the same
        // answer again is refused.
        Assert.Equal((Done, SocialError.AlreadyAnswered), (Ret(_bob, MsgId.CbGuildApplyAnswer, answer), Ret(_bob, MsgId.CbGuildApplyAnswer, answer)));
        Ret(_bob, MsgId.CbGuildKickOut, new CB_GuildKickOutReq { TargetGuid = _eve.RoleGuid });
        Assert.Equal(_eve.RoleGuid, _eve.Settle().One<CB_GuildKickOutPush>(MsgId.CbGuildKickOutPush).TargetGuid);
        Ret(_bob, MsgId.CbGuildSetVipLimit, new CB_GuildSetVipLimitReq { VipLevel = 1 });
        Assert.Equal(SocialError.VipTooLow, Ret(_eve, MsgId.CbGuildApply, new CB_GuildApplyReq { GuildId = guild }));
    }

    [Fact]
    public void A_member_is_brought_once_what_was_written_to_him_while_he_was_away()
    {
        Join(_bob, Found(_ann));
        long bob = _bob.RoleGuid;
        // Bob is online for this line, so it must not be brought to him again on his return.
        Write("heard");
        Assert.Equal(["one", "two"], Return(() => Array.ForEach(["one", "two"], Write)));
        // Nothing was written this time; the lines brought before must not come a second time.
        Assert.Empty(Return(() => { }));

        void Write(string text) => Assert.Equal(Done, Ret(_ann, MsgId.CbGuildChat, new CB_GuildChatReq { TargetGuid = bob, Content = text }));

        IEnumerable<string> Return(Action meanwhile)
        {
            _bob.Dispose();
            // The server notices the closed connection only later. A line written before that
            // would be sent to the old connection.
            Wait.Until(() => !World.Roles.Find(bob)!.IsOnline);
            meanwhile();
            List<string> brought = [];
            // The lines come while Bob is entering, so the listener has to be handed over with the
            // call and not added afterwards.
            _bob = Keep(RawClient.Enter(Server, "bob", call =>
            {
                if (call.RpcId == (int)MsgId.CbGuildChatPush)
                    brought.AddRange(CB_GuildChatPush.Parser.ParseFrom(call.RpcBody).Msgs.Select(line => line.Content));
            }));
            return brought;
        }
    }

    [Fact]
    public void The_guilds_bag_makes_nothing_and_loses_nothing()
    {
        Join(_bob, Found(_ann));
        // The corals held before are counted first, as the declarations run from left to right;
        // the twelve given here are not among them.
        long before = Corals(_ann) + Corals(_bob), anns = GiveCoral(_ann, 10), bobs = GiveCoral(_bob, 2);
        // Refused are a negative count, more than Ann has, and a thing of Ann's offered by Bob.
        Assert.NotEqual(Done, Present(_ann, anns, true, -1));
        Assert.NotEqual(Done, Present(_ann, anns, true, 999));
        Assert.NotEqual(Done, Present(_bob, anns, true, 1));
        Assert.Equal((Done, Done), (Present(_ann, anns, true, 10), Present(_bob, bobs, true, 2)));
        // The gifts of 10 and 2 lie in the guild's bag as a single stack.
        var stack = Assert.Single(_bob.Do(MsgId.CbGuildBag, new CB_GuildBagReq()).One<CB_GuildBagResp>(MsgId.CbGuildBag).Info);
        // Bob gave 2, so he may take back 2 but not 3, although twelve lie there.
        Assert.Equal((SocialError.TooLittleGiven, Done), (Present(_bob, stack.Itemguid, false, 3), Present(_bob, stack.Itemguid, false, 2)));
        Ret(_bob, MsgId.CbGuildLeave, new CB_GuildLeaveReq());
        Ret(_ann, MsgId.CbGuildLeave, new CB_GuildLeaveReq());
        // Ten corals were still in the guild's bag when the last member left. The sum holds only
        // if they come back to a player, in the bag or by mail.
        Assert.Equal(before + 12, Corals(_ann) + Corals(_bob));
    }

    /// <summary>These replies all begin with their result.</summary>
    static SocialError Ret(RawClient client, MsgId id, IMessage request) => (SocialError)client.Do(id, request).One<NoneResp>(id).Ret;

    /// <summary>
    /// With isGiven true the goods go into the guild's bag, with false they come out of it.
    /// </summary>
    static SocialError Present(RawClient client, long item, bool isGiven, int count) =>
        Ret(client, MsgId.CbGuildPresent, new CB_GuildPresentReq { ItemGuid = item, InOrOut = isGiven, ItemCount = count });

    static BC_GetFriendDataSync Contacts(RawClient client) =>
        client.Do(MsgId.CbGetFriendData, new CB_GetFriendDataReq()).One<BC_GetFriendDataSync>(MsgId.CbFriendDataSync);

    static Heard Write(RawClient client, long talk, string text) =>
        client.Do(MsgId.CbContactChatReq, new CB_ContactChatReq { TalkGuid = talk, Content = new() { Text = text } });

    /// <summary>
    /// Asks for the lines before the given index, not including it: 6 brings 5 to 1. With 0 it
    /// starts from the newest.
    /// </summary>
    static BC_GetTalkMsgHistoryResp History(RawClient client, long talk, int below) =>
        client.Do(MsgId.CbGetTalkMsgHistory, new CB_GetTalkMsgHistoryReq { TalkGuid = talk, ClientHistoryIndex = below })
            .One<BC_GetTalkMsgHistoryResp>(MsgId.CbGetTalkMsgHistory);

    /// <summary>
    /// Uses up the member's waiting messages and throws if no news is among them.
    /// </summary>
    static PbGuildDynamicMsg LastNews(RawClient member) => member.Settle().All<CB_GuildDynamicMsgResp>(MsgId.CbGuildDynamicMsg)[^1].Msgs[0];

    /// <summary>
    /// The name is fixed, so a test can found only one such guild. The id is read from the server's
    /// own record.
    /// </summary>
    long Found(RawClient president)
    {
        Assert.Equal(Done, Ret(president, MsgId.CbGuildCreate, new CB_GuildCreateReq { Name = "Corals" }));
        return Guild.Of(World.Roles.Find(president.RoleGuid)!)!.Id;
    }

    void Join(RawClient applicant, long guild)
    {
        Ret(applicant, MsgId.CbGuildApply, new CB_GuildApplyReq { GuildId = guild });
        // Ann must be the president, and the application has to be her latest piece of news, since
        // its number is taken from there.
        Ret(_ann, MsgId.CbGuildApplyAnswer, new CB_GuildApplyAnswerReq { MsgId = LastNews(_ann).MsgId, Agree = true });
    }

    string Hearers(RawClient speaker, ZqChatChannelType channel)
    {
        // Messages left from earlier steps would otherwise be taken for this line.
        Forget();
        var own = speaker.Do(MsgId.CbChat, new ChatSync { Channel = (int)channel, Content = new() { Text = "ahoy" } });
        // The speaker's own messages were already handed back by Do, so for him that result is
        // searched and for the others whatever Settle finds. The names keep a fixed order, so "ann
        // eve" means that only Bob heard nothing.
        return string.Join(' ', new[] { (_ann, "ann"), (_bob, "bob"), (_eve, "eve") }
            .Where(who => (who.Item1 == speaker ? own : who.Item1.Settle()).Exists(message => message.Id is MsgId.CbChat or MsgId.CcChatSync))
            .Select(who => who.Item2));
    }

    long GiveCoral(RawClient client, int count)
    {
        // The server works on the same world from its side, so the role and its bag are touched
        // only under the lock.
        lock (World.Sync)
        {
            var role = World.Roles.Find(client.RoleGuid)!;
            World.Belongings.Give(role, new Goods(Coral, count));
            // Returns the first stack of coral in the bag, which need not be a new one.
            return World.Feature<BagFeature>().Of(role).All.First(item => item.Id == Coral).Guid;
        }
    }

    /// <summary>In the bag and in the mail.</summary>
    long Corals(RawClient client)
    {
        lock (World.Sync)
        {
            var role = World.Roles.Find(client.RoleGuid)!;
            return World.Feature<BagFeature>().CountOf(role, Coral)
                + World.Feature<MailFeature>().Waiting(role).Where(goods => goods.ItemId == Coral).Sum(goods => goods.Count);
        }
    }

    void Forget()
    {
        foreach (var client in (RawClient[])[_ann, _bob, _eve])
            client.Settle();
    }
}

/*
 * Plays the server's team rules with clients that send bare messages: Ann leads a team from the
 * start, Bob and Cat join as a test needs them. Step sends one request and then has InStep let the
 * connected players read their messages and compare what they hold with the server. The clock has
 * a fixed start and is moved on by Pass, so time limits can be met to the second. _mates holds the
 * players to compare, so whoever disconnects must leave it before the next comparison.
 */
using Oxnyl.Server;
using Q7GameMessage;
using Xunit;
using static Q7GameMessage.MsgId;

namespace Oxnyl.Tests.Teams;

/// <summary>Three players and the server's rules. After each step all that they hold must be what the server holds.</summary>
public sealed class TeamServerTests : ServerFixture
{
    const int Reef = 5001028, ReefScene = 2001, Canyon = 5002028, Boss = 8027, Shell = 202001;

    readonly List<Mate> _mates = [];
    readonly Mate _ann, _bob, _cat;

    /// <summary>Ann has a team, and is alone in it.</summary>
    public TeamServerTests()
        : base(new() { Seed = 1, StoppedAt = DateTimeOffset.UnixEpoch.AddYears(50) })
    {
        (_ann, _bob, _cat) = (Enter("ann"), Enter("bob"), Enter("cat"));
        _ann.Do(CbCreateTeam, new CB_CreateTeamReq { TargetId = Reef, LvMin = 1, LvMax = 50, Desc = "Ahoy" });
        Crew = Team.Of(_ann.Role)!;
        InStep();
    }

    Team Crew { get; }

    Lot Lot => Crew.Group!.Desk.Lots[0];

    [Fact]
    public void Three_form_a_team_enter_a_room_bid_and_lose_their_captain()
    {
        Step(_bob, CbTeamApply, new CB_ApplyTeamReq { TeamGuid = Crew.Guid });
        Step(_ann, CbTeamApplyAnalysis, new CB_TeamApplyAnalysisReq { TargetGuid = _bob.Guid, Accept = true });
        Invite(_cat);
        Step(_ann, CbTeamMemberChangeSite, new CB_TeamMemberChangeSiteReq { SrcSite = 1, DestSite = 3 });
        Step(_bob, CbTeamSetSoulPartner, new CB_TeamSetSoulPartnerReq { Guid = _ann.Guid });
        Step(_ann, CbTeamDescEdit, new CB_TeamEditDescReq { Desc = "All\nhands" });
        Step(_ann, CbTeamChangeNormalToGroup);
        // Members keep the order in which they joined, while the sites change places: Ann goes
        // from 1 to 3 and Cat from 3 to 1.
        Assert.Equal([3, 2, 1], Crew.Members.Select(member => member.Site));
        Assert.Equal("All hands", Crew.Description);

        // Bob's readiness counts as his yes, and Ann gives hers by calling, so Cat's is the only
        // one the room waits for.
        Step(_bob, CbTeamMemberPrepare);
        Step(_ann, CbTeamEnterRoomConfirm, new CB_TeamEnterRoomConfirmReq { BEnter = true });
        Assert.NotEqual(ReefScene, _ann.Role.Room!.SceneId);
        Step(_cat, CbTeamEnterRoomConfirm, new CB_TeamEnterRoomConfirmReq { BEnter = true });
        Assert.Equal((ReefScene, 3), (_ann.Role.Room!.SceneId, _ann.Role.Room.Players.Count));

        // In the order of _mates, so 0 is Ann, 1 Bob and 2 Cat; the list is a copy and keeps these
        // places after Ann is removed.
        var gold = _mates.ConvertAll(mate => mate.Role.Gold);
        CatchBoss();
        Step(_bob, CbBidItemGivePrice, DeskBid(1));
        Assert.Equal(gold[1] - 2000, _bob.Role.Gold);
        // The first bid cost 2000; three more steps of 200 make 2600. Being outbid gives Bob his
        // 2000 back at once.
        Step(_ann, CbGroupBidItemReq, new CB_GroupItemBidReq { ItemGuid = Lot.Guid, AddPriceCount = 3 });
        Assert.Equal((gold[0] - 2600, gold[1]), (_ann.Role.Gold, _bob.Role.Gold));

        long shells = Shells(_ann);
        Disconnect(_ann);
        Assert.Equal((_bob.Role, false), (Crew.Captain.Role, _cat.Avatar.SelfTeamInfo!.GetMember(_ann.Guid)!.IsOnline));
        Pass(31);
        // Ann wins though she is offline. Her 2600 are shared by three: 866 + 867 + 867 = 2600,
        // with no coin lost to rounding, and she gets the smaller part.
        Assert.Equal([-2600 + 866, 867, 867], new[] { _ann, _bob, _cat }.Select((mate, i) => mate.Role.Gold - gold[i]));
        Assert.Equal(shells + 1, Shells(_ann));
        Pass(300);
        Assert.Equal([_bob.Role, _cat.Role], Crew.Roles);
        Assert.Empty(_bob.Avatar.SelfTeamInfo!.SoulPartners);
    }

    [Fact]
    public void Only_the_captain_does_what_is_the_captains()
    {
        Invite(_bob);
        Step(_ann, CbTeamChangeNormalToGroup);
        // The requests are sent empty: rank is looked at before contents, so a member hears
        // NotCaptain and one without a team NoTeam.
        foreach (var id in (MsgId[])[CbTeamApplyAnalysis, CbTeamKickmember, CbTeamTransforCaptain, CbTeamDescEdit, CbTeamChangeSettings, CbTeamInviteReq,
            CbTeamFastInvite, CbTeamJoinMatch, CbTeamCancelMatch, CbTeamEnterRoomConfirmEnd, CbTeamCaptainSummon, CbTeamChangeNormalToGroup,
            CbGroupCaptainSet, CbGroupSetIncomeRatio])
        {
            _bob.IsRefused(TeamError.NotCaptain, id);
            _cat.IsRefused(TeamError.NoTeam, id);
        }
        _bob.IsRefused(TeamError.NotCaptain, CbTeamMemberChangeSite, new CB_TeamMemberChangeSiteReq { SrcSite = 2, DestSite = 1 });
        // From Ann this message would start a call; from Bob it can only answer one, and none is
        // open.
        _bob.IsRefused(TeamError.NoCall, CbTeamEnterRoomConfirm, new CB_TeamEnterRoomConfirmReq { BEnter = true });

        Step(_ann, CbTeamTransforCaptain, new CB_TeamTransforCaptainReq { TargetGuid = _bob.Guid });
        Step(_bob, CbTeamKickmember, new CB_TeamKickMemberReq { Guid = _ann.Guid });
        Assert.Null(_ann.Avatar.SelfTeamInfo);
        Step(_bob, CbLeaveTeam);
        _cat.IsRefused(TeamError.TeamGone, CbTeamApply, new CB_ApplyTeamReq { TeamGuid = Crew.Guid });
    }

    [Fact]
    public void Nobody_gets_in_unasked_too_late_or_against_the_settings()
    {
        var yes = new CB_TeamInviteAnswerReq { TeamGuid = Crew.Guid, InviterGuid = _ann.Guid, Accept = true };
        var apply = new CB_ApplyTeamReq { TeamGuid = Crew.Guid };
        _bob.IsRefused(TeamError.NoInvitation, CbTeamInviteAnswer, yes);
        _ann.IsRefused(TeamError.NoApplication, CbTeamApplyAnalysis, new CB_TeamApplyAnalysisReq { TargetGuid = _bob.Guid, Accept = true });
        Step(_ann, CbTeamInviteReq, new CB_TeamInviteReq { TargetGuid = _bob.Guid });
        // After 61 seconds the invitation has lapsed, and an answer to it gets the same refusal as
        // one from a player who was not invited.
        Pass(61);
        _bob.IsRefused(TeamError.NoInvitation, CbTeamInviteAnswer, yes);

        Step(_cat, CbTeamApply, apply);
        _cat.IsRefused(TeamError.Applied, CbTeamApply, apply);
        Step(_cat, CbCreateTeam, new CB_CreateTeamReq { TargetId = Reef, LvMin = 1, LvMax = 1 });
        Assert.Empty(Crew.Applications);

        _ann.IsRefused(TeamError.WrongSettings, CbTeamChangeSettings, new CB_TeamChangeSettingsReq { TargetId = 7, MinLevel = 1, MaxLevel = 9 });
        Step(_ann, CbTeamChangeSettings, new CB_TeamChangeSettingsReq { TargetId = Reef, MinLevel = 2, MaxLevel = 99 });
        _bob.IsRefused(TeamError.WrongLevel, CbTeamApply, apply);
        Step(_ann, CbTeamJoinMatch);
        // Within ten seconds the search fills the team and ends itself. Bob's level is still too
        // low, yet he now hears TeamFull, so that is checked first.
        Pass(10);
        Assert.False(Crew.IsInMatch);
        _bob.IsRefused(TeamError.TeamFull, CbTeamApply, apply);
    }

    [Fact]
    public void Two_who_look_for_the_same_become_a_team()
    {
        Step(_bob, CbTeamRoleJoinMatch, new BC_TeamRoleJoinMatchReq { TargetId = Canyon });
        Assert.Equal(Canyon, _bob.Avatar.TeamMatchTargetId);
        Step(_cat, CbTeamRoleJoinMatch, new BC_TeamRoleJoinMatchReq { TargetId = Canyon });
        Pass(0.2);
        Assert.Equal([_bob.Role, _cat.Role], Team.Of(_cat.Role)!.Roles);
    }

    [Fact]
    public void When_not_all_come_the_captain_decides_and_the_others_can_come_later()
    {
        var yes = new CB_TeamEnterRoomConfirmReq { BEnter = true };
        Invite(_bob);
        Step(_ann, CbTeamEnterRoomConfirm, yes);
        Invite(_cat);
        Assert.Equal(TeamError.TeamChanged.Ret(), _bob.Last<BC_TeamEnterRoomConfirmCancelSync>(CbTeamEnterRoomConfirmCancel).Reason);

        Step(_ann, CbTeamEnterRoomConfirm, yes);
        // The request's default is a No. Cat says nothing, so the call runs until its time is up,
        // and then the captain alone is asked what to do.
        Step(_bob, CbTeamEnterRoomConfirm, new CB_TeamEnterRoomConfirmReq());
        Pass(21);
        Assert.Equal((1, 0), (_ann.Count(CbTeamEnterRoomConfirmEnd), _bob.Count(CbTeamEnterRoomConfirmEnd)));
        Step(_ann, CbTeamEnterRoomConfirmEnd, new CB_TeamEnterRoomConfirmEndReq { BEnter = true });
        Assert.Equal((ReefScene, 1), (_ann.Role.Room!.SceneId, _ann.Role.Room.Players.Count));

        Step(_ann, CbTeamCaptainSummon);
        Assert.Equal((0, 1), (_ann.Count(BcTeamCaptainSummonShow), _bob.Count(BcTeamCaptainSummonShow)));
        Step(_bob, CbTeamMemberFollowCaption, new BC_TeamMemberFollowCaptainReq { IsSetPosition = true });
        Assert.Same(_ann.Role.Room, _bob.Role.Room);
    }

    [Fact]
    public void A_follower_goes_with_his_captain_and_another_member_is_asked()
    {
        Invite(_bob);
        Invite(_cat);
        Step(_bob, CbTeamMemberFollowCaption);
        Step(_ann, CbChangeScene, new CB_ClientChangeSceneReq { SceneId = ReefScene, CopyId = Reef });
        Assert.Equal([_ann.Role, _bob.Role], _ann.Role.Room!.Players.Select(player => player.Role));
        _cat.IsRefused(TeamError.CaptainAway, CbTeamAnswerCaptainEnterScene, new CB_AnswerCaptainEnterScene { RoomId = 999 });
        Step(_cat, CbTeamAnswerCaptainEnterScene, new CB_AnswerCaptainEnterScene { RoomId = _cat.Last<BC_CaptainEnterSceneNotice>(BcTeamCaptainEnterSceneNotice).RoomId });
        Assert.Same(_ann.Role.Room, _cat.Role.Room);

        Step(_bob, CbTeamMemberFollowCancel);
        Step(_ann, CbChangeScene, new CB_ClientChangeSceneReq { SceneId = World.Options.LobbyScene });
        Assert.Equal(ReefScene, _bob.Role.Room!.SceneId);
    }

    [Fact]
    public void Lords_bid_first_bids_are_covered_and_no_gold_is_made_or_lost()
    {
        Invite(_bob);
        Step(_ann, CbTeamChangeNormalToGroup);
        Step(_ann, CbGroupCaptainSet, new CB_TeamGroupCaptainSetReq { LordCount = 1 });
        Step(_ann, CbGroupSetIncomeRatio, new CB_GroupIncomeRatioSetReq { MemberGuid = _ann.Guid, Percent = 50 });
        _ann.IsRefused(TeamError.TooManyShares, CbGroupSetIncomeRatio, new CB_GroupIncomeRatioSetReq { MemberGuid = _bob.Guid, Percent = 51 });
        var (annsGold, bobsGold) = (_ann.Role.Gold, _bob.Role.Gold);
        var deposit = new CB_GroupBossSelectDepositeReq { DepositeItems = { Shell } };
        Step(_ann, CbGroupBossSelectDeposite, deposit);
        Assert.Equal(annsGold - 1000, _ann.Role.Gold);
        _bob.IsRefused(TeamError.NoPlaceForLord, CbGroupBossSelectDeposite, deposit);

        CatchBoss();
        // Cat joins after the loot was won, so she may not bid for it and gets no share of it.
        Invite(_cat);
        _bob.IsRefused(TeamError.OnlyLords, CbBidItemGivePrice, DeskBid(1));
        Step(_ann, CbGroupSetIncomeRatio, new CB_GroupIncomeRatioSetReq { MemberGuid = _ann.Guid, Percent = 100 });
        Step(_ann, CbBidItemGiveUp, new CB_BidItemGiveUpReq { BidDeskId = Crew.Group!.Desk.Id, ItemGuid = Lot.Guid });
        _ann.IsRefused(TeamError.Passed, CbBidItemGivePrice, DeskBid(1));
        _cat.IsRefused(TeamError.CameLate, CbBidItemGivePrice, DeskBid(1));
        _bob.IsRefused(GameError.NotEnoughGold, CbBidItemGivePrice, DeskBid(100));
        // Zero, negative and overflowing counts are refused as wrong, not as too dear, which was
        // the answer to the 100 steps above.
        foreach (int steps in (int[])[0, -5, int.MaxValue])
            _bob.IsRefused(GameError.WrongAmount, CbBidItemGivePrice, DeskBid(steps));
        // Of Bob's 2000 Ann gets her half, 1000, and the other 1000 is split evenly, 500 each. So
        // she has 1500 more, her deposit of 1000 being back as well, and he has 1500 less.
        Step(_bob, CbBidItemGivePrice, DeskBid(1));
        // Nobody is left to outbid him, and the shares are those of when the loot was won.
        Assert.Equal((annsGold + 1500, bobsGold - 2000 + 500), (_ann.Role.Gold, _bob.Role.Gold));
        _bob.IsRefused(TeamError.NotOnDesk, CbBidItemGivePrice, DeskBid(1));

        Pass(120);
        CatchBoss();
        Step(_ann, CbGroupBossSelectDeposite, deposit);
        Step(_ann, CbLeaveTeam);
        Assert.Equal(annsGold + 1500, _ann.Role.Gold);
    }

    [Fact]
    public void A_late_bid_leaves_time_to_answer_and_the_end_of_the_group_settles_it()
    {
        Invite(_bob);
        Step(_ann, CbTeamChangeNormalToGroup);
        long gold = _ann.Role.Gold + _bob.Role.Gold, shells = Shells(_bob);
        CatchBoss();
        // With early bids, 31 seconds are enough to close a lot. This bid comes at 29, and at 38
        // the lot is still open, so a late bid moves the end.
        Pass(29);
        Step(_bob, CbBidItemGivePrice, DeskBid(1));
        Pass(9);
        Assert.False(Lot.IsOver);
        // The bidder leaves, then the last member, and with that the group ends. Bob's 2000 goes
        // back to these two in shares, so their sum is unchanged, and he gets the shell.
        Step(_bob, CbLeaveTeam);
        Step(_ann, CbLeaveTeam);
        Assert.Equal((gold, shells + 1), (_ann.Role.Gold + _bob.Role.Gold, Shells(_bob)));
    }

    [Fact]
    public void Who_comes_back_in_time_finds_his_team()
    {
        Invite(_bob);
        Disconnect(_ann);
        Pass(200);
        var again = Enter("ann");
        // That makes 400 seconds in all, more than the 331 after which Ann was gone in the first
        // test, so coming back must have stopped that count. No comparison yet: she asks for her
        // team on the next line.
        Pass(200, inStep: false);
        again.Do(CbGetSelfTeamInfo);
        Assert.Equal((Crew.Guid, _bob.Guid), (again.Avatar.SelfTeamInfo!.m_Guid, again.Avatar.SelfTeamInfo.m_CaptainGuid));
    }

    /// <summary>
    /// Gate.Instance is static and would carry this test's state into the next.
    /// </summary>
    protected override void OnEnded() => ZqNetWork.Gate.Instance.Reset();

    /// <summary>
    /// The device name stands for the account: entering again with the same one leads to the same
    /// player.
    /// </summary>
    Mate Enter(string device)
    {
        _mates.Add(Keep(new Mate(Server, device)));
        return _mates[^1];
    }

    void Disconnect(Mate mate)
    {
        _mates.Remove(mate);
        mate.Dispose();
        // The server notices the closed connection in its own time, so comparing sooner could find
        // the player still online.
        Wait.Until(() => mate.Role.Player == null);
        InStep();
    }

    /// <summary>
    /// Works only while Ann is captain and has room. The guest answers with the ids from the
    /// message he received, so he has to listen first.
    /// </summary>
    void Invite(Mate guest)
    {
        _ann.Do(CbTeamInviteReq, new CB_TeamInviteReq { TargetGuid = guest.Guid });
        guest.Listen();
        var invitation = guest.Last<BC_TeamInviteSync>(CbTeamInviteSync);
        Step(guest, CbTeamInviteAnswer, new CB_TeamInviteAnswerReq { TeamGuid = invitation.TeamGuid, InviterGuid = invitation.InviterGuid, Accept = true });
    }

    void CatchBoss()
    {
        // The report is made under the world's lock, because the server works on the same state
        // meanwhile.
        lock (World.Sync)
            World.Report(_ann.Role, new Deed(DeedKind.Catch, 1, Boss));
        InStep();
    }

    CB_BidItemReq DeskBid(int steps) => new() { BidDeskId = Crew.Group!.Desk.Id, ItemGuid = Lot.Guid, HandCount = steps };

    /// <summary>In his bag and in his mail.</summary>
    long Shells(Mate mate)
    {
        // Tries each count from 1 to 99 and adds up those he could pay: with 3 shells, 1, 2 and 3
        // succeed, which gives 3. More than 99 in the bag would not be seen.
        lock (World.Sync)
        {
            var world = World;
            return Enumerable.Range(1, 99).Count(count => world.Belongings.Check(mate.Role, [new Goods(Shell, count)], []) == null)
                + world.Feature<MailFeature>().Waiting(mate.Role).Where(goods => goods.ItemId == Shell).Sum(goods => goods.Count);
        }
    }

    void Step(Mate mate, MsgId id, Google.Protobuf.IMessage? request = null)
    {
        mate.Do(id, request);
        InStep();
    }

    void Pass(double seconds, bool inStep = true)
    {
        World.Hurry(TimeSpan.FromSeconds(seconds), TimeSpan.FromSeconds(1));
        if (inStep)
            InStep();
    }

    /// <summary>Twice round: one's arrival in a room is news to those before him.</summary>
    void InStep()
    {
        foreach (var mate in _mates.Concat(_mates))
            mate.Listen();
        _mates.ForEach(mate => mate.AssertInStep());
    }
}

/*
 * Hands replies and pushes straight to an Avatar, without a server, and checks its team model and
 * the events raised for scripts. The constructor gives the player team 5 with himself, following,
 * and the captain, then clears the events heard so far. Each test starts from that state, sends
 * one or more messages through Receive, and reads the model or takes the events as one text.
 * HeardEvents hooks into shared event sources, so Dispose must unhook it before the next test.
 */
using Google.Protobuf;
using Q7GameMessage;
using Xunit;
using ZqNetWork;
using static Q7GameMessage.MsgId;

namespace Oxnyl.Tests.Teams;

/// <summary>What replies and pushes do to the player's team, and what scripts hear of it.</summary>
public sealed class TeamHandlerTests : IDisposable
{
    /// <summary>
    /// Two guids that differ, so the player is a plain member and not the captain.
    /// </summary>
    const long Self = 11, Captain = 12;

    readonly HeardEvents _events = new();
    readonly Avatar _avatar = new(ZqAvatarType.Self) { Guid = Self };

    /// <summary>The player follows his captain.</summary>
    public TeamHandlerTests()
    {
        // Going from no team to following raises OnFollowingChange. Take both checks this and
        // empties the list, so the tests do not hear it again.
        Receive(CbGetSelfTeamInfo, new BC_SelfTeamInfoSync { Team = Record(Member(Self, follows: true), Member(Captain)) });
        Assert.Equal("OnFollowingChange True, QueryGroupInfo", _events.Take());
    }

    /// <summary>
    /// Each row gives the id, the message, the events in order, and whether a team is left.
    /// OnFollowingChange comes only when the state turns: a new record in which he still follows
    /// raises just QueryGroupInfo, while one that no longer has him following raises it with False.
    /// Ret is not a refusal everywhere: BcTeamCaptainSummonShow with 3 and
    /// CbGroupBossSelectDeposite with -1 still raise their own events. A reason, such as Showreason
    /// 7, is reported as an error before the event.
    /// </summary>
    public static TheoryData<MsgId, IMessage, string, bool> Messages => new()
    {
        { CbCreateTeam, new BC_CreateTeamResp { Team = Record() }, "CreateGroupTeam PbTeamInfo", true },
        { CbCreateTeam, new BC_CreateTeamResp { Team = new() { TeamGuid = -5 } }, "CreateGroupTeam PbTeamInfo", false },
        { CbGetSelfTeamInfo, new BC_SelfTeamInfoSync { NewAdd = true }, "OnFollowingChange False, QueryGroupInfo, MyHaveTeam*", false },
        { CbGetSelfTeamInfo, new BC_SelfTeamInfoSync { Team = Record(Member(Self, follows: true)) }, "QueryGroupInfo", true },
        { CbTeamApply, new BC_ApplyTeamResp { TeamGuid = 4 }, "GoldGroupApplyResult 4", true },
        { CbTeamApplySync, new BC_TeamApplySync { Analysis = 1 }, "GoldGroupJoinApply BC_TeamApplySync, TeamMemberChange", true },
        { CbTeamApplyAnalysis, new BC_TeamApplyAnalysisResp(), "GoldGroupApplyAccepResult BC_TeamApplyAnalysisResp", true },
        { CbTeamApplyAnalysisSync, new BC_TeamApplyAnalysisSync { Accpet = true }, "MyJoinGroupResult True", true },
        { CbTeamMemberSync, new BC_TeamMemberSync { MemberInfo = { Member(13) } }, "TeamMemberChange", true },
        { CbTeamMemberSync, new BC_TeamMemberSync { MemberInfo = { Member(Self) } }, "OnFollowingChange False, TeamMemberChange", true },
        { CbTeamMemberSync, new BC_TeamMemberSync { Analysis = 2, MemberInfo = { Member(Self) } }, "OnFollowingChange False", true },
        { CbTeamMemberChangeSite, new BC_SelfTeamInfoSync { Team = new() }, "ChangeSlot", true },
        { CbGetTeamList, new BC_GetTeamListResp { Teams = { new PbSimpleTeamInfo() } }, "FetchGoldGroupList [1]", true },
        { CbLeaveTeam, new BC_LeaveTeamResp(), "OnFollowingChange False, LeaveGoldGroup, TeamMemberChange", false },
        { CbTeamMemberKickoutSync, new BC_TeamMemberKickoutSync(), "OnFollowingChange False, TeamMemberChange", false },
        { CbTeamBaseInfoSync, new BC_TeamBaseInfoSync(), "TeamMatchChange, TeamAimChange", true },
        { CbTeamSoulInfoSync, new BC_TeamSoulInfoSync(), "TeamSoulmateChange", true },
        { CbTeamInviteSync, new BC_TeamInviteSync { TeamGuid = 1, InviterGuid = 2, InviterName = "Finn" }, "TeamInvitation 1 2 Finn", true },
        { CbTeamInviteAnswerSync, new BC_TeamInviteAnswerSync { Nickname = "Finn" }, "MyTeamInvitationResult Finn False", true },
        { CbTeamRoleCancelMatch, new BC_TeamRoleCancelMatchResp { Showreason = 7 }, "error 7, MyMatchChange", true },
        { CbTeamEnterRoomConfirm, new BC_TeamEnterRoomConfirmSync(), "TeamEnterBegin*", true },
        { CbTeamEnterRoomConfirmEnd, new BC_TeamEnterRoomConfirmEndSync(), "TeamStillEnter*", true },
        { CbTeamEnterRoomConfirmResult, new BC_TeamEnterRoomConfirmResultSync(), "TeamEnterChange [0]", true },
        { CbTeamEnterRoomConfirmCancel, new BC_TeamEnterRoomConfirmCancelSync { Reason = 12 }, "error 12, TeamEnterEnd*", true },
        { CbTeamMemberFollowCaption, new NoneResp(), "TeamMemberFollowCaption True", true },
        { CbTeamMemberFollowCancel, new NoneResp(), "TeamMemberFollowCaption False", true },
        { BcTeamCaptainSummonShow, new NoneResp { Ret = 3 }, "TeamCaptainSummonShow", true },
        { CbTeamSpecialDataChange, new BC_TeamSpecialDataChangeSync(), "", true },
        { CbTeamSpecialDataChange, new BC_TeamSpecialDataChangeSync { Type = ZqTeamSpecialDataType.IsGroup }, "SwitchGroupResult", true },
        { CbGroupBossSelectDeposite, new NoneResp { Ret = -1 }, "MyDepositPayResult", true },
        { CbGroupDeppositeSync, new BC_GroupDepositeInfoSync(), "TeamDepositChange", true },
        { CbGroupCaptainSetSync, new CB_GroupCaptainSetSync(), "TeamMemberChange", true },
        { CbGroupBidItemSync, new BC_TeamBidItemsSync(), "TeamBidChange", true },
    };

    /// <summary>
    /// Read anew from the Avatar each time, since a message may replace the team. It must not be
    /// used once the team is gone.
    /// </summary>
    TeamInfo Team => _avatar.SelfTeamInfo!;

    public void Dispose() => _events.Dispose();

    [Theory]
    [MemberData(nameof(Messages), DisableDiscoveryEnumeration = true)]
    public void A_message_raises_its_events_in_order(MsgId id, IMessage message, string events, bool hasTeam)
    {
        Receive(id, message);
        // Compared as one tuple, so a failure shows both the events and whether the team was left.
        Assert.Equal((events, hasTeam), (_events.Take(), _avatar.SelfTeamInfo != null));
    }

    [Fact]
    public void A_refusal_is_reported_and_changes_nothing()
    {
        // Kept from before the loop, to show that no refusal puts another team in its place.
        var team = Team;
        foreach (var id in (MsgId[])[CbCreateTeam, CbGetSelfTeamInfo, CbTeamApply, CbTeamApplySync, CbTeamApplyAnalysis, CbTeamApplyAnalysisSync,
            CbTeamMemberSync, CbTeamMemberChangeSite, CbGetTeamList, CbTeamChangeNormalToGroup, CbLeaveTeam, CbTeamTransforCaptain, CbTeamDescEdit,
            CbTeamKickmember, CbTeamSetSoulPartner, CbTeamMemberPrepare, CbGroupBossSelectDeposite, CbGroupCaptainSet, CbGroupSetIncomeRatio, CbGroupEnter,
            CbGroupBidItemReq, CbTeamJoinMatch, CbTeamCancelMatch, CbTeamRoleJoinMatch, CbTeamRoleCancelMatch, CbTeamChangeSettings,
            CbTeamMemberFollowCaption, CbTeamMemberFollowCancel])
        {
            // One NoneResp with Ret 3 serves for all these ids, since a refused reply is judged by
            // its Ret before the rest matters. The error must be the only event.
            Receive(id, new NoneResp { Ret = 3 });
            Assert.Equal((id, "error 3", team), (id, _events.Take(), Team));
        }
    }

    [Fact]
    public void Without_a_team_changes_of_one_are_dropped()
    {
        // Reset drops the team, and with it the following. That explains the single event expected
        // below; the seven pushes after it must add none and must not throw.
        _avatar.Reset();
        foreach (var id in (MsgId[])[CbTeamApplySync, CbTeamBaseInfoSync, CbTeamSoulInfoSync, CbGroupDeppositeSync, CbGroupCaptainSetSync,
            CbGroupBidItemSync, CbTeamMemberSync])
            Receive(id, new NoneResp());
        Assert.Equal("OnFollowingChange False", _events.Take());
    }

    [Fact]
    public void A_whole_record_leaves_nothing_of_the_one_before()
    {
        // The guid has to be given, because base info without one is ignored.
        Receive(CbTeamBaseInfoSync, new BC_TeamBaseInfoSync { TeamBaseInfo = new() { TeamGuid = 5, IsInmatch = true } });
        Assert.True(Team.m_IsInMatch);
        Receive(CbGetSelfTeamInfo, new BC_SelfTeamInfoSync { Team = Record() });
        // Record says nothing of a match, so the flag can be false only if the old team's state
        // was not carried over.
        Assert.False(Team.m_IsInMatch);
    }

    [Fact]
    public void Records_without_a_guid_add_nobody_and_erase_nothing()
    {
        // In these records each guid is 0, which counts as no record. Taken at face value they
        // would add an applicant and a third member, and overwrite guid 5 and captain 12 with
        // zeros.
        Receive(CbTeamApplySync, new BC_TeamApplySync { ApplyInfo = new() });
        Receive(CbTeamMemberSync, new BC_TeamMemberSync { MemberInfo = { new PbTeamMemberInfo() } });
        Receive(CbTeamBaseInfoSync, new BC_TeamBaseInfoSync { TeamBaseInfo = new() });
        Assert.Equal((0, 2, 5, Captain), (Team.m_Applys.Count, Team.m_Members.Count, Team.m_Guid, Team.m_CaptainGuid));
    }

    [Fact]
    public void A_member_is_changed_in_place_and_holds_only_what_came_last()
    {
        // Held across both updates, because others may keep a reference to a member: the same
        // object must show the new values.
        var member = Team.GetMember(Captain)!;
        foreach (int number in (int[])[1, 2])
        {
            var record = Member(Captain);
            // The two rounds differ in their numbers, so a list that was added to instead of
            // replaced would show 1 and 2 rather than 2 alone.
            record.GroupMemberData = new() { IncomeRatio = number, BossProcess = { number }, HistoryBossProcess = { 9 } };
            record.DressOnroleData.Add(new PbFashionDressOnRoleInfo { PartType = number, DressId = 7 });
            Receive(CbTeamMemberSync, new BC_TeamMemberSync { MemberInfo = { record } });
        }
        Assert.Same(member, Team.GetMember(Captain));
        Assert.Equal([2], member.m_GroupMemberData.BossProcess);
        Assert.Equal([2], member.OnDressFashion.Keys);
    }

    [Fact]
    public void Only_members_who_are_online_there_share_the_room()
    {
        // Each of the two fails one condition: 13 is online but in room 8, while 14 is in the
        // common room 0 but offline. That leaves the captain, as the player himself is not listed.
        PbTeamMemberInfo away = Member(13), offline = Member(14);
        (away.CurRoomId, offline.IsOnline) = (8, false);
        Receive(CbTeamMemberSync, new BC_TeamMemberSync { MemberInfo = { away, offline } });
        Assert.Equal([Captain], Team.GetSameRoomMemberGuids(Self));
        // For a guid that is not in the team there is no room to compare, so the result is empty.
        Assert.Empty(Team.GetSameRoomMemberGuids(99));
    }

    [Fact]
    public void Bids_add_up_once_for_each_index_and_each_bidder_has_his_highest()
    {
        // Makes an item whose bids all come from the player, so that they compete for the one
        // entry in PersonalTopPrice.
        static PbGroupBidItemInfo Item(long guid, params (int Index, int Price)[] bids) =>
            new() { ItemGuid = guid, LastBidTime = 60_000, BidRecords = { bids.Select(b => new PbGroupBidRecord { Index = b.Index, Price = b.Price, RoleGuid = Self }) } };

        // Item 2 has no bids. It is missing from the second push and must still be there
        // afterwards, as a push adds to the list and does not replace it.
        Receive(CbGroupBidItemSync, new BC_TeamBidItemsSync { BidItems = { Item(1, (0, 500), (1, 400)), Item(2) } });
        // Fetched before the second push, so the checks below also show that the item is updated
        // in place.
        var item = Team.BidItems[0];
        Assert.Equal(500, item.PersonalTopPrice[Self].Price);
        // Index 1 is already known, so its 900 is dropped and 400 stays. Indexes 2 and 3 are new,
        // and both raise his highest from 500 to 600. On equal prices the earlier bid holds, hence
        // index 2.
        Receive(CbGroupBidItemSync, new BC_TeamBidItemsSync { BidItems = { Item(1, (1, 900), (2, 600), (3, 600)) } });
        Assert.Equal([1, 2], Team.BidItems.Select(i => i.ItemGuid));
        Assert.Equal([500, 400, 600, 600], item.BidRecords.Select(r => r.Price));
        Assert.Equal(2, item.PersonalTopPrice[Self].Index);
        // A range and not one number, because the time left depends on a running clock.
        Assert.InRange(item.SecondsLeft, 30, 60);
    }

    [Fact]
    public void Who_comes_without_a_record_has_no_team()
    {
        Receive(CcTeamDataSync, new CC_TeamDataSync { TeamData = new() { Guid = 5, TeamMates = { 1 } } });
        // A message without TeamData empties the summary but keeps the object: guid 0 and no
        // mates, not null.
        Receive(CcTeamDataSync, new CC_TeamDataSync());
        Assert.Equal((0, 0), (_avatar.SimpleTeamData!.m_TeamGuid, _avatar.SimpleTeamData.TeamMates.Count));
    }

    [Fact]
    public void The_later_of_two_entries_holds()
    {
        // Both lists use the same key twice. A plain Add to a dictionary would throw here; the
        // handlers must let the second entry replace the first.
        PbTeamSoulUnitInfo[] pairs = [new() { Sponsor = Self, Reciver = 1 }, new() { Sponsor = Self, Reciver = 2 }];
        PbGroupDepositeUnit[] deposits = [new() { ItemId = 3, GuidList = { 1 } }, new() { ItemId = 3, GuidList = { 2 } }];
        Receive(CbTeamSoulInfoSync, new BC_TeamSoulInfoSync { SoulInfos = { pairs } });
        Receive(CcTeamDataSync, new CC_TeamDataSync { TeamData = new() { Guid = 5, SoulMates = { pairs } } });
        Receive(CbGroupDeppositeSync, new BC_GroupDepositeInfoSync { DepositeList = { deposits } });
        Assert.Equal((2, 2), (Team.SoulPartners[Self], _avatar.SimpleTeamData!.SoulMates[Self]));
        // The second list of guids replaces the first and is not joined to it: [2], not [1, 2].
        Assert.Equal([2], Team.m_DepostitItems[3]);
    }

    /// <summary>
    /// Online unless a test changes it, and with no room set, so members made here share room 0.
    /// </summary>
    static PbTeamMemberInfo Member(long guid, bool follows = false) => new() { MemberGuid = guid, IsFollowing = follows, IsOnline = true };

    /// <summary>
    /// Called without members it gives a team with a guid and a captain but an empty list, which is
    /// enough to count as a team.
    /// </summary>
    static PbTeamInfo Record(params PbTeamMemberInfo[] members) => new() { TeamGuid = 5, CaptainGuid = Captain, Members = { members } };

    void Receive(MsgId id, IMessage message) => _avatar.Receive(id, message);
}

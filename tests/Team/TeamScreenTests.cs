/*
 * Plays the team window, its dialogs, the bid desk and the call to a room by clicks and typed text
 * on a client joined to a test server. Each test gets its own fixture, enters the lobby and opens
 * the window, then follows its clicks with waits, because answers come over the connection and not
 * from the click itself. Other players are either the server's own or RawClient connections that
 * send messages without screens. Pass moves the server's clock on, while RunUntil only waits for
 * the client to reach a state.
 */
using System.Runtime.CompilerServices;
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Server;
using Oxnyl.Tests.Server;
using Q7GameMessage;
using Xunit;
using ZqNetWork;
using static Oxnyl.Tests.ClientFixture;

namespace Oxnyl.Tests.Teams;

/// <summary>The team's screens, pressed as a player does.</summary>
public sealed class TeamScreenTests : IDisposable
{
    const int Window = 320031, Setup = 321031, Invite = 322031, Call = 323031, Desk = 324031, AtTable = 326031;
    const int Reef = 5001028, ReefScene = 2001;
    const string Places = "Panel/Myteam/Places/", Buttons = "Panel/Myteam/Buttons/", Group = "Panel/Goldgroup/Group/";

    readonly ClientFixture _game = new(server: new() { Seed = 1, StoppedAt = DateTimeOffset.UtcNow });

    public TeamScreenTests()
    {
        _game.EnterLobby();
        _game.Open("Bottom/Team", Window);
    }

    /// <summary>
    /// Read anew at each use, and null while he is in no team, whatever the mark says; conditions
    /// that run before he has joined must test for null first.
    /// </summary>
    static TeamInfo Own => Self.SelfTeamInfo!;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_captain_alone_fills_his_team_with_the_servers_players_and_wins_a_bid()
    {
        // The same button starts and stops the search: the target becomes Reef, then 0. The first
        // state is awaited, or the second click would prove nothing.
        _game.Click(Window, "Panel/Findateam/Buttons/Match");
        _game.RunUntil(() => Self.TeamMatchTargetId == Reef);
        _game.Click(Window, "Panel/Findateam/Buttons/Match");
        _game.RunUntil(() => Self.TeamMatchTargetId == 0);
        _game.Click(Window, "Panel/Findateam/Buttons/Create");
        _game.Type(Setup, "Panel/Description", "Ahoy <b>");
        _game.Click(Setup, "Panel/Confirm");
        _game.RunUntil(() => _game.TextOf(Window, "Panel/Myteam/About") == "All levels · Ahoy <b>");

        _game.Click(Window, Buttons + "Advertise");
        Pass(2, () => Own.m_Applys.Count == 1);
        _game.Click(Window, "Panel/Tabs/Applications");
        _game.Click(Window, "ACCEPT");
        _game.Click(Window, "Panel/Tabs/Myteam");
        _game.RunUntil(() => Own.m_Members.Count == 2);
        _game.Click(Window, Places + "Place3/Lower/Invite");
        _game.Click(Invite, "Panel/Search");
        _game.Answer("Marlin");
        // The first wait is for the search, whose answer sends the invitation.
        Pass(0, () => true);
        // Only now do the two seconds go by in which the invited player can answer; the call
        // before lets none pass.
        Pass(2, () => Own.m_Members.Count == 3);
        using (var neighbour = RawClient.Enter(_game.Server, "neighbour"))
        {
            _game.RunUntil(() => Gate.Instance.FindEntity(neighbour.RoleGuid) != null);
            _game.Click(Invite, "Panel/Close");
            _game.Click(Window, Places + "Place4/Lower/Invite");
            _game.Click(Invite, "INVITE");
            _game.RunUntil(() => neighbour.Settle().Exists(message => message.Id == MsgId.CbTeamInviteSync));
            _game.Click(Invite, "Panel/Close");
        }
        _game.Click(Window, "Panel/Myteam/Settings");
        _game.Type(Setup, "Panel/Description", "All aboard");
        _game.Type(Setup, "Panel/Highest/Field", "40");
        _game.Click(Setup, "Panel/Confirm");
        _game.RunUntil(() => Own is { m_Desc: "All aboard", m_LvMin: 1, m_LvMax: 40 });
        _game.Click(Window, Buttons + "Match");
        Pass(7, () => Own.m_Members.Count == 4);
        _game.Click(Window, Places + "Place4/Lower/Kick");
        _game.Click(Prompt, "Panel/Buttons/Confirm");
        _game.RunUntil(() => Own.m_Members.Count == 3);
        _game.Click(Window, Places + "Place2/Upper/Partner");
        _game.Click(Prompt, "Panel/Buttons/Confirm");
        // Moving to place 3 swaps him with the one who is there, so from here on place 1 holds
        // another player.
        _game.Click(Window, Places + "Place3/Upper/Move");
        _game.RunUntil(() => Own.SoulPartners.Count == 1 && _game.TextOf(Window, Places + "Place3/Member/Name") == Self.Nickname);

        _game.Click(Window, "Panel/Tabs/Goldgroup");
        _game.Click(Window, "Panel/Goldgroup/Offer/Form");
        _game.Click(Prompt, "Panel/Buttons/Confirm");
        _game.Click(Window, Group + "Rules/Even");
        _game.Click(Window, "CHANGE");
        _game.Answer("25");
        _game.RunUntil(() => Own.m_Members.Sum(member => member.Value.m_GroupMemberData.IncomeRatio) == 25);
        long gold = Self.GambleGold;
        _game.Click(Window, "DEPOSIT");
        _game.Click(Prompt, "Panel/Buttons/Confirm");
        _game.RunUntil(() => Self.GambleGold == gold - 1000 && Own.m_DepostitItems.Count == 1);

        // Puts two lots on the desk directly at the server, so no boss has to be caught: one of
        // item 202001 and two of 201001.
        _game.OnServer((_, role) => Team.Of(role)!.Group!.Desk.Offer(0, [new(202001, 1), new(201001, 2)]));
        _game.RunUntil(() => Own.BidItems.Count > 1);
        _game.Click(Window, "BID 2,000");
        _game.RunUntil(() => Own.BidItems[0].IsSold);
        _game.Await(Tip, "for 2,000 gold. All who won it share that.");
        _game.Click(Rewards, "Panel/Confirm");
        _game.Click(Notice, "Panel/Yes");
        Pass(4, () => Own.BidItems[1].FinalOwner != 0);
        _game.Type(Desk, "Panel/Stage/Lot/Steps/Field", "5");
        _game.Click(Desk, "Panel/Stage/Lot/Bid");
        Pass(4, () => Own.BidItems[1].IsSold);
        // Five steps, each a tenth of the floor price, come on top of it: a floor of 2000 would
        // give 2000 * 15 / 10 = 3000. The product comes first, as 15 / 10 alone is 1 in whole
        // numbers.
        Assert.Equal((Self.Guid, Own.BidItems[1].FloorPrice * 15 / 10), (Own.BidItems[1].FinalOwner, Own.BidItems[1].FinalPrice));
        _game.Click(Rewards, "Panel/Confirm");
        _game.Click(Desk, "Panel/Close");

        _game.Click(Window, "Panel/Tabs/Myteam");
        _game.Click(Window, Buttons + "Go");
        _game.Await(Call);
        Pass(2, () => Own.GetMember(Self.Guid)!.CurSceneId == ReefScene);
        _game.Await(NylFishingScene.TableView);
        _game.RunUntil(() => Own.GetSameRoomMemberGuids(Self.Guid).Count == 2);
        Assert.False(Views.GetViewActive(Call));
        _game.RunUntil(() => NylGameCore.Instance!.SceneMgr.IsLoadOver);
        _game.RunFrames(60);
        _game.Click(AtTable, "Button");
        // Place 1 is no longer his after the move, so this shows where a companion is.
        _game.RunUntil(() => _game.TextOf(Window, Places + "Place1/Member/State") == "Sunlit Reef");
        Assert.Empty(_game.Errors);
    }

    [Fact]
    public void A_member_applies_is_invited_stays_behind_is_summoned_and_leaves_nothing_to_the_next_account()
    {
        // Set on the client alone, without asking the server, so that the wait below can show that
        // joining a team puts it back to 0.
        Self.TeamMatchTargetId = Reef;
        _game.Click(Window, "APPLY");
        Pass(2, () => Own != null && Self.TeamMatchTargetId == 0);
        _game.Click(Window, "Panel/Myteam/Leave");
        _game.Click(Prompt, "Panel/Buttons/Confirm");
        _game.RunUntil(() => Own == null);

        using var captain = RawClient.Enter(_game.Server, "captain");
        captain.Call(MsgId.CbCreateTeam, new CB_CreateTeamReq { TargetId = Reef, LvMin = 1, LvMax = 9 });
        captain.Call(MsgId.CbTeamInviteReq, new CB_TeamInviteReq { TargetGuid = Self.Guid });
        _game.Click(Notice, "Panel/Yes");
        _game.Click(Window, Buttons + "Go");
        _game.RunUntil(() => Own.GetMember(Self.Guid)!.IsPrepared);
        _game.Click(Window, Buttons + "Go");
        _game.RunUntil(() => !Own.GetMember(Self.Guid)!.IsPrepared);
        captain.Call(MsgId.CbTeamEnterRoomConfirm, new CB_TeamEnterRoomConfirmReq { BEnter = true });
        _game.Await(Call);
        // His No does not end the matter: the captain is told the outcome, enters all the same and
        // then summons him from the room.
        _game.Click(Call, "Panel/Buttons/No");
        _game.RunUntil(() => captain.Settle().Exists(message => message.Id == MsgId.CbTeamEnterRoomConfirmEnd));
        captain.Call(MsgId.CbTeamEnterRoomConfirmEnd, new CB_TeamEnterRoomConfirmEndReq { BEnter = true });
        captain.Arrive();
        captain.Call(MsgId.CbTeamCaptainSummon, new NoneReq());
        _game.Click(Notice, "Panel/Yes");
        _game.RunUntil(() => Own.GetSameRoomMemberGuids(Self.Guid).Count == 1 && Views.GetViewActive(NylFishingScene.TableView));

        captain.Call(MsgId.CbTeamChangeNormalToGroup, new NoneReq());
        captain.Settle();
        // The loot raises a notice that nobody answers, so going back to the login has to clear
        // it, along with the team and the desk.
        _game.OnServer((world, role) => world.Feature<GoldGroups>().DropLoot(Team.Of(role), 0));
        _game.Await(Notice);
        NylGameCore.Instance!.SceneMgr.BackToChose();
        _game.Await(LoginView);
        // Without a token, and on what seems another device, he is a new visitor.
        NylCoreSetting.SetPlayerString("LoginToken", "");
        NylSingle.GetSingle<NetMobileHandler>()!.GetAndroidOAID("next");
        _game.EnterLobby();
        _game.Open("Bottom/Team", Window);
        _game.RunUntil(() => Find(Window, "Panel/Findateam") != null);
        // Three places could still hold the last account's team: the full data, the short data and
        // the bid desk. The notice and the lobby's news are looked at next.
        Assert.Equal((null, 0, 0), (Own, Self.SimpleTeamData!.m_TeamGuid, Gate.Instance.CurBidDesk.BidItems.Count));
        Assert.False(Views.GetViewActive(Notice) || Part(Lobby, "Bottom/Team/News").Object.IsActive);
        Assert.Empty(_game.Errors);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_captain_can_stop_the_search_for_members_though_the_servers_have_told_of_it_only_once(bool isInSettings)
    {
        Create();
        var team = Team.Of(_game.Server.World.Roles.Find(Self.Guid)!)!;
        if (isInSettings)
        {
            _game.Click(Window, "SETTINGS");
            _game.Click(Setup, "Panel/Match/Switch");
            _game.Click(Setup, "SAVE");
        }
        else
            _game.Click(Window, "FIND MEMBERS");
        _game.RunUntil(() => Own.m_IsInMatch);
        _game.AwaitAnswers();
        // Gives the client a full description of the team after the news of the search.
        // Outstanding answers are awaited first, so that none of them can arrive after it.
        Self.Receive(MsgId.CbGetSelfTeamInfo, new BC_SelfTeamInfoSync { Team = team.Describe() });
        _game.Click(Window, "STOP LOOKING");
        _game.Await(Window, "FIND MEMBERS");
        Assert.False(team.IsInMatch);
    }

    [Fact]
    public void Who_follows_a_captain_beside_him_does_not_wait_for_another_scene()
    {
        Views.Hide(Window);
        using var captain = RawClient.Enter(_game.Server, "captain");
        captain.Do(MsgId.CbCreateTeam, new CB_CreateTeamReq { TargetId = Reef, LvMin = 1, LvMax = 9 });
        _game.OnServer((world, role) => world.Feature<Oxnyl.Server.Teams>().Join(Team.Of(world.Roles.Find(captain.RoleGuid)!)!, role));
        captain.Do(MsgId.CbTeamCaptainSummon, new NoneReq());
        _game.Click(Notice, "Panel/Yes");
        _game.RunUntil(() => Own.GetMember(Self.Guid)!.IsFollowing);
        _game.AwaitAnswers();
        // Both are still in the lobby, so no scene change is due; two frames let the screens catch
        // up before the check.
        _game.RunFrames(2);
        Assert.False(Views.GetViewActive(Waiting));
    }

    [Fact]
    public void A_bid_of_the_last_moment_does_not_buy_the_next_item()
    {
        Create();
        Self.TeamChangeToGroup();
        _game.RunUntil(() => Own.m_IsGroup);
        _game.OnServer((_, role) => Team.Of(role)!.Group!.Desk.Offer(0, [new(202001, 1), new(201001, 2)]));
        _game.Click(Notice, "BID");
        _game.RunUntil(() => Find(Desk, "Panel/Stage/Lot/Bid")?.GetComponent<Button>() is { Interactable: true });
        // After 30 seconds the second lot has taken the place of the first, under the same button.
        Pass(30, () => Own.BidItems[1].IsBiding);
        // Without a pause the click falls in the moment of the change, when he still means the
        // first lot; it must not count for the second.
        _game.Click(Find(Desk, "Panel/Stage/Lot/Bid")!, pause: 0);
        _game.AwaitAnswers();
        Assert.Equal(0, Own.BidItems[1].FinalOwner);

        _game.Click(Desk, "Panel/Stage/Lot/Bid");
        _game.RunUntil(() => Own.BidItems[1].FinalOwner == Self.Guid);
    }

    [Fact]
    public void A_refused_invitation_can_be_sent_again()
    {
        using var neighbour = RawClient.Enter(_game.Server, "neighbour");
        neighbour.Do(MsgId.CbAddBlack, new CB_AddBlackReq { Guid = Self.Guid });
        _game.RunUntil(() => Gate.Instance.FindEntity(neighbour.RoleGuid) != null);
        Create();
        _game.Click(Window, Places + "Place2/Lower/Invite");

        _game.Click(Invite, "INVITE");
        _game.AwaitAnswers();
        neighbour.Do(MsgId.CbRemoveBlack, new CB_RemoveBlack { Guid = Self.Guid });
        // The button is found by its text, so this also checks that the refusal has not left it at
        // ASKED.
        _game.Click(Invite, "INVITE");
        _game.RunUntil(() => neighbour.Settle().Exists(message => message.Id == MsgId.CbTeamInviteSync));
        Assert.NotNull(Find(Invite, "ASKED"));
    }

    [Fact]
    public void Who_was_refused_does_not_ask_again_with_another_team()
    {
        Views.Hide(Window);
        using var pest = RawClient.Enter(_game.Server, "pest");
        // Every round founds a new team, so the three invitations come from one player but name
        // three teams.
        for (int i = 0; i < 3; i++)
        {
            pest.Do(MsgId.CbCreateTeam, new CB_CreateTeamReq { TargetId = Reef, LvMin = 1, LvMax = 9 });
            pest.Do(MsgId.CbTeamInviteReq, new CB_TeamInviteReq { TargetGuid = Self.Guid });
            pest.Do(MsgId.CbLeaveTeam, new CB_LeaveTeamReq());
        }
        _game.AwaitAnswers();
        // One refusal has to answer all three; another notice would still be open a moment later.
        _game.Click(Notice, "REFUSE");
        _game.Run(1);
        Assert.False(Views.GetViewActive(Notice));
    }

    /// <summary>
    /// Founds a team with the settings as the dialog offers them. Works only from the open window
    /// of a player without a team.
    /// </summary>
    void Create()
    {
        _game.Click(Window, "Panel/Findateam/Buttons/Create");
        _game.Click(Setup, "Panel/Confirm");
        _game.RunUntil(() => Own != null);
    }

    /// <summary>Lets time pass on the server, once it has dealt with all that was asked.</summary>
    void Pass(int seconds, Func<bool> until, [CallerArgumentExpression(nameof(until))] string what = "")
    {
        // Listens before asking, or the answer could be missed.
        using var events = new HeardEvents();
        // The list is asked for only as a marker: once its answer is heard, the server has dealt
        // with what was sent before. Hurrying earlier could let the time run out before the server
        // had the request that should use it.
        Self.GetTeamList(-1, false, false);
        _game.RunUntil(() => events.Take().Contains("FetchGoldGroupList [0]"));
        _game.Server.World.Hurry(TimeSpan.FromSeconds(seconds));
        // Passes on the text of the caller's condition; otherwise the wait would be named after
        // the parameter until.
        _game.RunUntil(until, what: what);
    }
}

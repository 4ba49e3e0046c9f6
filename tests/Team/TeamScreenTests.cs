using System.Runtime.CompilerServices;
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Server;
using Oxnyl.Tests.Server;
using Q7GameMessage;
using Xunit;
using ZqNetWork;

namespace Oxnyl.Tests.Teams;

/// <summary>The team's screens, pressed as a player does.</summary>
public sealed class TeamScreenTests : IDisposable
{
    const int Window = 320031, Setup = 321031, Invite = 322031, Call = 323031, Desk = 324031, Notice = 325031, AtTable = 326031;
    const int Lobby = 1031, Prompt = 10031, Rewards = 205031, AskText = 206031, Reef = 5001028, ReefScene = 2001;
    const string Places = "Panel/Myteam/Places/", Buttons = "Panel/Myteam/Buttons/", Group = "Panel/Goldgroup/Group/";

    readonly ClientFixture _game = new(server: new() { Seed = 1, StoppedAt = DateTimeOffset.UtcNow });

    public TeamScreenTests()
    {
        _game.EnterLobby();
        _game.Open("Bottom/Team", Window);
    }

    static Avatar Self => Gate.Instance.PlayerAvatar!;

    static TeamInfo Own => Self.SelfTeamInfo!;

    static NylUiMgr Views => NylUiMgr.Instance;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_captain_alone_fills_his_team_with_the_servers_players_and_wins_a_bid()
    {
        Press(Window, "Panel/Findateam/Buttons/Match");
        _game.RunUntil(() => Self.TeamMatchTargetId == Reef);
        Press(Window, "Panel/Findateam/Buttons/Match");
        _game.RunUntil(() => Self.TeamMatchTargetId == 0);
        Press(Window, "Panel/Findateam/Buttons/Create");
        Type(Setup, "Panel/Description", "Ahoy <b>");
        Press(Setup, "Panel/Confirm");
        _game.RunUntil(() => _game.TextOf(Window, "Panel/Myteam/About") == "All levels · Ahoy <b>");

        Press(Window, Buttons + "Advertise");
        Pass(2, () => Own.m_Applys.Count == 1);
        Press(Window, "Panel/Tabs/Applications");
        PressInList(Window, "Panel/Applications/List", "Accept");
        Press(Window, "Panel/Tabs/Myteam");
        _game.RunUntil(() => Own.m_Members.Count == 2);
        Press(Window, Places + "Place3/Lower/Invite");
        Press(Invite, "Panel/Search");
        Type(AskText, "Panel/Field", "Marlin");
        Press(AskText, "Panel/Confirm");
        // The first wait is for the search, whose answer sends the invitation.
        Pass(0, () => true);
        Pass(2, () => Own.m_Members.Count == 3);
        using (var neighbour = RawClient.Enter(_game.Server, "neighbour"))
        {
            _game.RunUntil(() => Gate.Instance.FindEntity(neighbour.RoleGuid) != null);
            Press(Invite, "Panel/Close");
            Press(Window, Places + "Place4/Lower/Invite");
            PressInList(Invite, "Panel/List", "Invite");
            _game.RunUntil(() => neighbour.Settle().Exists(message => message.Id == MsgId.CbTeamInviteSync));
            Press(Invite, "Panel/Close");
        }
        Press(Window, "Panel/Myteam/Settings");
        Type(Setup, "Panel/Description", "All aboard");
        Type(Setup, "Panel/Highest/Field", "40");
        Press(Setup, "Panel/Confirm");
        _game.RunUntil(() => Own is { m_Desc: "All aboard", m_LvMin: 1, m_LvMax: 40 });
        Press(Window, Buttons + "Match");
        Pass(7, () => Own.m_Members.Count == 4);
        Press(Window, Places + "Place4/Lower/Kick");
        Press(Prompt, "Panel/Buttons/Confirm");
        _game.RunUntil(() => Own.m_Members.Count == 3);
        Press(Window, Places + "Place2/Upper/Partner");
        Press(Window, Places + "Place3/Upper/Move");
        _game.RunUntil(() => Own.SoulPartners.Count == 1 && _game.TextOf(Window, Places + "Place3/Member/Name") == Self.Nickname);

        Press(Window, "Panel/Tabs/Goldgroup");
        Press(Window, "Panel/Goldgroup/Offer/Form");
        Press(Prompt, "Panel/Buttons/Confirm");
        Press(Window, Group + "Rules/Even");
        PressInList(Window, Group + "Shares", "Change");
        Type(AskText, "Panel/Field", "25");
        Press(AskText, "Panel/Confirm");
        _game.RunUntil(() => Own.m_Members.Sum(member => member.Value.m_GroupMemberData.IncomeRatio) == 25);
        long gold = Self.GambleGold;
        PressInList(Window, Group + "Loot", "Pay");
        Press(Prompt, "Panel/Buttons/Confirm");
        _game.RunUntil(() => Self.GambleGold == gold - 1000 && Own.m_DepostitItems.Count == 1);

        _game.OnServer((_, role) => Team.Of(role)!.Group!.Desk.Offer(0, [new(202001, 1), new(201001, 2)]));
        _game.RunUntil(() => Own.BidItems.Count > 1);
        PressInList(Window, Group + "Loot", "Pay");
        _game.RunUntil(() => Own.BidItems[0].IsSold);
        Press(Rewards, "Panel/Confirm");
        Press(Notice, "Panel/Yes");
        Pass(4, () => Own.BidItems[1].FinalOwner != 0);
        Type(Desk, "Panel/Stage/Lot/Steps/Field", "5");
        Press(Desk, "Panel/Stage/Lot/Bid");
        Pass(4, () => Own.BidItems[1].IsSold);
        Assert.Equal((Self.Guid, Own.BidItems[1].FloorPrice * 15 / 10), (Own.BidItems[1].FinalOwner, Own.BidItems[1].FinalPrice));
        Press(Rewards, "Panel/Confirm");
        Press(Desk, "Panel/Close");

        Press(Window, "Panel/Tabs/Myteam");
        Press(Window, Buttons + "Go");
        _game.RunUntil(() => Views.GetViewActive(Call));
        Pass(2, () => Own.GetMember(Self.Guid)!.CurSceneId == ReefScene);
        _game.RunUntil(() => Views.GetViewActive(40031));
        _game.RunUntil(() => Own.GetSameRoomMemberGuids(Self.Guid).Count == 2);
        Assert.False(Views.GetViewActive(Call));
        _game.RunUntil(() => NylGameCore.Instance!.SceneMgr.IsLoadOver);
        _game.RunFrames(60);
        Press(AtTable, "Button");
        _game.RunUntil(() => _game.TextOf(Window, Places + "Place1/Member/State") == "Sunlit Reef");
        Assert.Empty(_game.Errors);
    }

    [Fact]
    public void A_member_applies_is_invited_stays_behind_is_summoned_and_leaves_nothing_to_the_next_account()
    {
        Self.TeamMatchTargetId = Reef;
        PressInList(Window, "Panel/Findateam/Teams", "Apply");
        Pass(2, () => Own != null && Self.TeamMatchTargetId == 0);
        Press(Window, "Panel/Myteam/Leave");
        Press(Prompt, "Panel/Buttons/Confirm");
        _game.RunUntil(() => Own == null);

        using var captain = RawClient.Enter(_game.Server, "captain");
        captain.Call(MsgId.CbCreateTeam, new CB_CreateTeamReq { TargetId = Reef, LvMin = 1, LvMax = 9 });
        captain.Call(MsgId.CbTeamInviteReq, new CB_TeamInviteReq { TargetGuid = Self.Guid });
        Press(Notice, "Panel/Yes");
        Press(Window, Buttons + "Go");
        _game.RunUntil(() => Own.GetMember(Self.Guid)!.IsPrepared);
        Press(Window, Buttons + "Go");
        _game.RunUntil(() => !Own.GetMember(Self.Guid)!.IsPrepared);
        captain.Call(MsgId.CbTeamEnterRoomConfirm, new CB_TeamEnterRoomConfirmReq { BEnter = true });
        _game.RunUntil(() => Views.GetViewActive(Call));
        Press(Call, "Panel/Buttons/No");
        _game.RunUntil(() => captain.Settle().Exists(message => message.Id == MsgId.CbTeamEnterRoomConfirmEnd));
        captain.Call(MsgId.CbTeamEnterRoomConfirmEnd, new CB_TeamEnterRoomConfirmEndReq { BEnter = true });
        captain.Arrive();
        captain.Call(MsgId.CbTeamCaptainSummon, new NoneReq());
        Press(Notice, "Panel/Yes");
        _game.RunUntil(() => Own.GetSameRoomMemberGuids(Self.Guid).Count == 1 && Views.GetViewActive(40031));

        captain.Call(MsgId.CbTeamChangeNormalToGroup, new NoneReq());
        captain.Settle();
        _game.OnServer((world, role) => world.Feature<GoldGroups>().DropLoot(Team.Of(role), 0));
        _game.RunUntil(() => Views.GetViewActive(Notice));
        NylGameCore.Instance!.SceneMgr.BackToChose();
        _game.RunUntil(() => Views.GetViewActive(64031));
        // Without a token, and on what seems another device, he is a new visitor.
        NylCoreSetting.SetPlayerString("LoginToken", "");
        NylSingle.GetSingle<NetMobileHandler>()!.GetAndroidOAID("next");
        _game.EnterLobby();
        _game.Open("Bottom/Team", Window);
        Await(Window, root => root.Find("Panel/Findateam"));
        Assert.Equal((null, 0, 0), (Own, Self.SimpleTeamData!.m_TeamGuid, Gate.Instance.CurBidDesk.BidItems.Count));
        Assert.False(Views.GetViewActive(Notice) || Views.GetViewTransform(Lobby)!.Find("Bottom/Team/News")!.Object.IsActive);
        Assert.Empty(_game.Errors);
    }

    static bool IsShown(SceneObject? target) => target.Exists() && target.IsActiveInHierarchy;

    SceneObject Await(int view, Func<Transform, Transform?> find)
    {
        SceneObject? found = null;
        _game.RunUntil(() => Views.GetViewActive(view) && IsShown(found = find(Views.GetViewTransform(view)!)?.Object));
        return found!;
    }

    void Press(int view, string path) => _game.Click(Await(view, root => root.Find(path)));

    /// <summary>In the topmost row.</summary>
    void PressInList(int view, string list, string button) => _game.Click(Await(view, root =>
    {
        var grid = root.Find(list + "/Grid")!;
        return Enumerable.Range(0, grid.Children.Count).Select(grid.GetChild).Where(cell => cell.Object.IsActive).MaxBy(cell => cell.LocalPosition.Y)?.Find(button);
    }));

    void Type(int view, string path, string text) => Await(view, root => root.Find(path)).GetComponent<InputField>()!.Content = text;

    /// <summary>Lets time pass on the server, once it has dealt with all that was asked.</summary>
    void Pass(int seconds, Func<bool> until, [CallerArgumentExpression(nameof(until))] string what = "")
    {
        using var events = new HeardEvents();
        Self.GetTeamList(-1, false, false);
        _game.RunUntil(() => events.Take().Contains("FetchGoldGroupList [0]"));
        _game.Server.World.Hurry(TimeSpan.FromSeconds(seconds));
        _game.RunUntil(until, what: what);
    }
}

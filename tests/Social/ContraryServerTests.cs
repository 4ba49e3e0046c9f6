/*
 * Plays whole social and reward flows through the real screens while the server refuses every
 * second request of a kind and answers late. The constructor lays the slow line and enters the
 * lobby; each test then clicks through views with Press, which repeats a click at once, and uses
 * Settle where late answers must be in. A second player is a RawClient that sends bare messages.
 * Most flows end by checking that the client logged no errors.
 */
using Oxnyl.Server;
using Oxnyl.Tests.Net;
using Oxnyl.Tests.Server;
using Q7GameMessage;
using Xunit;
using static Oxnyl.Tests.ClientFixture;

namespace Oxnyl.Tests.Social;

/// <summary>A server that refuses each second request of a kind and keeps no order, behind a slow line, and a hand that clicks twice.</summary>
public sealed class ContraryServerTests : IDisposable
{
    const int Welfare = 52031, Tasks = 300031, Events = 301031, Table = 40031;
    const int TeamView = 320031, Setup = 321031, Call = 323031, Friends = 342031, Group = 343031, GuildView = 346031;

    readonly ClientFixture _game = new(server: new() { IsContrary = true, Seed = 1 });

    public ContraryServerTests()
    {
        // The line must be laid before login, since the way to the gate is decided there. The
        // delay comes after it, so entering the lobby is not slowed; from then on an answer takes
        // at least 0.2 seconds, there and back.
        var line = _game.LayLine();
        _game.EnterLobby();
        line.Delay = TimeSpan.FromSeconds(0.1);
    }

    static ZqNetWork.Avatar Self => ZqNetWork.Gate.Instance.PlayerAvatar!;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_president_sees_his_guild_as_it_is()
    {
        using var other = RawClient.Enter(_game.Server, "other");
        _game.Open("Bottom/Guild", GuildView);
        Press(GuildView, "FOUND A GUILD");
        _game.Answer("Corals");
        // The second edit is the one refused, so the screen has to go on showing "At noon" until
        // the third succeeds.
        foreach (var (notice, held) in new[] { ("At noon", "At noon"), ("At one", "At noon"), ("At two", "At two") })
        {
            Press(GuildView, "Panel/Hall/Notice/Edit");
            _game.Answer(notice);
            Settle();
            Assert.Equal(held, _game.TextOf(GuildView, "Panel/Hall/Notice/Words"));
        }
        other.Call(MsgId.CbGuildApply, new CB_GuildApplyReq { GuildId = Self.Guild });
        // The application has to reach the president before the tab can offer it.
        _game.RunUntil(() => _game.TextOf(GuildView, "Panel/Tabs/News/Mark/Count") == "1");
        Press(GuildView, "Panel/Tabs/News");
        Press(GuildView, "ACCEPT");
        _game.RunUntil(() => Find(GuildView, "ACCEPT") == null);
        Press(GuildView, "Panel/Tabs/Members");
        // Two rows are the president and the newcomer; the second is the one to remove.
        _game.RunUntil(() => Rows(GuildView, "Panel/Members/List/Grid").Count == 2);
        _game.Click(Rows(GuildView, "Panel/Members/List/Grid")[1].Object);
        Press(GuildView, "REMOVE");
        Press(Prompt, "REMOVE");
        _game.RunUntil(() => Rows(GuildView, "Panel/Members/List/Grid").Count == 1);
        Assert.Empty(_game.Errors);
    }

    [Fact]
    public void Rewards_tasks_and_events_go_on_as_they_are_claimed()
    {
        _game.Open("Right/Rewards", Welfare);
        Press(Welfare, "SIGN IN");
        _game.TakeRewards();
        _game.Await(Welfare, "SIGNED IN");
        Press(Welfare, "Panel/Tabs/Gifts");
        Press(Welfare, "CLAIM", "Welcome gift");
        _game.TakeRewards(() => !Says(Welfare, "Welcome gift"));
        Press(Welfare, "Panel/Tabs/Luckydip");
        Press(Welfare, "DRAW");
        _game.TakeRewards();
        _game.Await(Welfare, "TOMORROW");
        Views.Hide(Welfare);

        // Done on the server, to spare the test the play: 100 shots are more than the 50 asked
        // for, and 5 catches are just enough.
        _game.OnServer((world, role) =>
        {
            for (int i = 0; i < 100; i++)
                world.Report(role, new Deed(DeedKind.Shot, 10));
            for (int i = 0; i < 5; i++)
                world.Report(role, new Deed(DeedKind.Catch));
        });
        _game.Open("Bottom/Tasks", Tasks);
        Press(Tasks, "CLAIM", "Fire 50 shots");
        _game.TakeRewards();
        // This one is refused at first.
        Press(Tasks, "CLAIM", "Catch 5 fish");
        // The refusal must be in before the next try, which is the third claim and goes through.
        Settle();
        Press(Tasks, "CLAIM", "Catch 5 fish");
        _game.TakeRewards();
        Press(Tasks, "ACCEPT", "Catch 30 fish");
        _game.RunUntil(() => Find(Tasks, "Give up", "Catch 30 fish") != null);
        Views.Hide(Tasks);

        _game.Open("Right/Events", Events);
        _game.Click(Events, "Panel/Today/Chests/Way/Chest1");
        _game.TakeRewards();
        _game.RunUntil(() => _game.NewsOf("Right/Events") == "");
        Assert.Empty(_game.Errors);
    }

    [Fact]
    public void Friends_and_team_mates_stay_together()
    {
        using var other = RawClient.Enter(_game.Server, "other");
        // The request comes from the other player, so the badge on the friends button is the sign
        // that it has arrived.
        other.Call(MsgId.CbAddFriend, new CB_AddFriendReq { Guid = Self.Guid });
        _game.RunUntil(() => _game.NewsOf("Bottom/Friends") == "1");
        _game.Open("Bottom/Friends", Friends);
        Press(Friends, "ACCEPT");
        _game.RunUntil(() => _game.NewsOf("Bottom/Friends") == "");
        Press(Friends, "Panel/Tabs/Groups");
        Press(Friends, "NEW GROUP");
        _game.Answer("Crew");
        Press(Friends, "MEMBERS");
        _game.Await(Group, "Crew");
        Views.Hide(Group);
        Views.Hide(Friends);

        _game.Open("Bottom/Team", TeamView);
        Press(TeamView, "CREATE TEAM");
        Press(Setup, "CREATE");
        _game.Await(TeamView, "SET OFF");
        // The team exists by now, as the wait for "SET OFF" has ended.
        other.Call(MsgId.CbTeamApply, new CB_ApplyTeamReq { TeamGuid = Self.SelfTeamInfo!.m_Guid });
        Press(TeamView, "Panel/Tabs/Applications");
        Press(TeamView, "ACCEPT");
        Press(TeamView, "Panel/Tabs/Myteam");
        Press(TeamView, "SET OFF");
        _game.Await(Call);
        // The other player has no screen, so the consent is sent as a bare message.
        other.Call(MsgId.CbTeamEnterRoomConfirm, new CB_TeamEnterRoomConfirmReq { BEnter = true });
        _game.Await(Table);
        Settle();
        // Checked after settling, so that a late answer which brought the call back would be
        // caught.
        Assert.False(Views.GetViewActive(Call));
        Assert.Empty(_game.Errors);
    }

    [Fact]
    public void One_press_of_an_impatient_member_makes_him_ready()
    {
        using var captain = RawClient.Enter(_game.Server, "captain");
        captain.Call(MsgId.CbCreateTeam, new CB_CreateTeamReq { TargetId = 5001028, LvMin = 1, LvMax = 9 });
        // The server must have made the team before the next line looks it up by its captain.
        captain.Settle();
        // Joins on the server directly, so the test needs no application or consent.
        _game.OnServer((world, role) => world.Feature<Oxnyl.Server.Teams>().Join(Team.Of(world.Roles.Find(captain.RoleGuid)!)!, role));
        _game.Open("Bottom/Team", TeamView);
        Press(TeamView, "READY");
        Settle();
        // Press clicked twice if the button was still there, and the member must still end up
        // prepared once the answers are in.
        Assert.True(Self.SelfTeamInfo!.GetMember(Self.Guid)!.IsPrepared);
    }

    void Press(int view, string part, string? beside = null)
    {
        _game.Click(view, part, beside);
        // With no pause, the second click lands before the delayed answer can. If the first click
        // has already removed or changed the part, nothing is found and there is no second.
        if (Find(view, part, beside) is { } again)
            _game.Click(again, pause: 0);
    }

    /// <summary>The second answer comes after what the first has had the screens ask for.</summary>
    void Settle()
    {
        _game.AwaitAnswers();
        _game.AwaitAnswers();
        // A few frames more, so that the views can show what the answers changed.
        _game.RunFrames(5);
    }
}

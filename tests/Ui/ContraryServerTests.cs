/*
 * Plays through the lobby's screens while the server's refusals are in force, and compares what is
 * shown and paid with what was granted. Contrariness begins before the login, while the line's
 * delay is set after the lobby is reached. Press clicks a button twice in a row and Settle waits
 * out the answers, so a request that was sent or counted twice would show in a text, a row count
 * or the gold spent. Where a second player is needed, a RawClient sends his messages directly,
 * without screens.
 */
using Oxnyl.Client;
using Oxnyl.Server;
using Oxnyl.Tests.Server;
using Q7GameMessage;
using Xunit;
using static Oxnyl.Tests.ClientFixture;

namespace Oxnyl.Tests.Ui;

/// <summary>
/// By an impatient hand, over a slow line, at a server that refuses each kind of request once and keeps no order: the screens show what he has, and he has
/// paid once for each thing.
/// </summary>
public sealed class ContraryServerTests : IDisposable
{
    const int Welfare = 52031, Tasks = 300031, Events = 301031, TeamView = 320031, Setup = 321031, Call = 323031, Friends = 342031, Group = 343031;
    const int GuildView = 346031, Market = 240031, Gear = 221031, Home = 360031, FirstGold = 100_000;

    /// <summary>
    /// The server hands out the same FirstGold that Spent subtracts from; if the two differed, the
    /// sums checked below would be wrong.
    /// </summary>
    readonly ClientFixture _game = new(server: new() { Seed = 3, FirstGold = FirstGold });

    public ContraryServerTests()
    {
        Contrariness.Begin(_game.Server.World);
        var line = _game.LayLine();
        _game.EnterLobby();
        line.Delay = TimeSpan.FromSeconds(0.1);
    }

    /// <summary>
    /// What has gone from the first gold up to now. Gold that is won would lower it, so it suits
    /// tests that do nothing but buy: 2,800 spent leaves 97,200 of 100,000.
    /// </summary>
    static long Spent => FirstGold - Self.GambleGold;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_president_sees_his_guild_as_it_is()
    {
        using var other = RawClient.Enter(_game.Server, "other");
        _game.Open("Bottom/Guild", GuildView);
        Press(GuildView, "FOUND A GUILD");
        _game.Answer("Corals");
        // Each pair holds what is typed and what must stand there afterwards. The second notice is
        // refused, so "At noon" stays, and the third is taken again.
        foreach (var (notice, held) in new[] { ("At noon", "At noon"), ("At one", "At noon"), ("At two", "At two") })
        {
            Press(GuildView, "Panel/Hall/Notice/Edit");
            _game.Answer(notice);
            Settle();
            Assert.Equal(held, _game.TextOf(GuildView, "Panel/Hall/Notice/Words"));
        }
        other.Call(MsgId.CbGuildApply, new CB_GuildApplyReq { GuildId = Self.Guild });
        // The application reaches the president without a press of his; the count on the tab is
        // the sign that it can be accepted.
        _game.RunUntil(() => _game.TextOf(GuildView, "Panel/Tabs/News/Mark/Count") == "1");
        Press(GuildView, "Panel/Tabs/News");
        Press(GuildView, "ACCEPT");
        _game.RunUntil(() => Find(GuildView, "ACCEPT") == null);
        Press(GuildView, "Panel/Tabs/Members");
        _game.RunUntil(() => Rows(GuildView, "Panel/Members/List/Grid").Count == 2);
        // The second row is the newcomer. The first "REMOVE" below opens a prompt and the second
        // one, in the prompt, confirms it; the list going from two rows to one shows that it was
        // done once.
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
        // The gift counts as taken when its row has gone, not merely when a reward has been shown.
        _game.TakeRewards(() => !Says(Welfare, "Welcome gift"));
        Press(Welfare, "Panel/Tabs/Luckydip");
        Press(Welfare, "DRAW");
        _game.TakeRewards();
        _game.Await(Welfare, "TOMORROW");
        Views.Hide(Welfare);

        // The deeds are reported on the server instead of being played. A hundred shots and five
        // catches complete "Fire 50 shots" and "Catch 5 fish", but leave "Catch 30 fish" open to
        // be accepted.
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
        // The refusal must have come in before the next press, or that press would fall into the
        // request still under way.
        Settle();
        Press(Tasks, "CLAIM", "Catch 5 fish");
        _game.TakeRewards();
        Press(Tasks, "ACCEPT", "Catch 30 fish");
        // The button changing to "Give up" in the same row shows that the task was accepted.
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
        other.Call(MsgId.CbAddFriend, new CB_AddFriendReq { Guid = Self.Guid });
        // The request comes from the other player, so the count on the lobby's button is awaited
        // before the view is opened. It must be empty again once he is accepted.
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
        // "SET OFF" shows that the team exists; its Guid, which the other player needs to apply,
        // is read after that.
        _game.Await(TeamView, "SET OFF");
        other.Call(MsgId.CbTeamApply, new CB_ApplyTeamReq { TeamGuid = Self.SelfTeamInfo!.m_Guid });
        Press(TeamView, "Panel/Tabs/Applications");
        Press(TeamView, "ACCEPT");
        Press(TeamView, "Panel/Tabs/Myteam");
        Press(TeamView, "SET OFF");
        _game.Await(Call);
        // The second player has no screen on which to confirm, so his consent is sent as a
        // message. Both then belong at the table.
        other.Call(MsgId.CbTeamEnterRoomConfirm, new CB_TeamEnterRoomConfirmReq { BEnter = true });
        _game.Await(NylFishingScene.TableView);
        // A late answer could open the call again over the table, so the answers are waited out
        // before it is checked.
        Settle();
        Assert.False(Views.GetViewActive(Call));
        Assert.Empty(_game.Errors);
    }

    [Fact]
    public void One_press_of_an_impatient_member_makes_him_ready()
    {
        using var captain = RawClient.Enter(_game.Server, "captain");
        // Here the raw client leads the team and the game's player is the member, the other way
        // round from the test above.
        captain.Call(MsgId.CbCreateTeam, new CB_CreateTeamReq { TargetId = 5001028, LvMin = 1, LvMax = 9 });
        captain.Settle();
        // He is put into the team on the server, without an application, so that the first thing
        // he presses is "READY".
        _game.OnServer((world, role) => world.Feature<Oxnyl.Server.Teams>().Join(Team.Of(world.Roles.Find(captain.RoleGuid)!)!, role));
        _game.Open("Bottom/Team", TeamView);
        Press(TeamView, "READY");
        Settle();
        // If the second click were taken as a new request, it could undo the first and leave him
        // unprepared.
        Assert.True(Self.SelfTeamInfo!.GetMember(Self.Guid)!.IsPrepared);
    }

    [Fact]
    public void A_stall_shows_what_is_offered_and_taken_back()
    {
        _game.Open("Bottom/Market", Market);
        _game.Click(Market, "Sell");
        // The second round shows that what was taken back is in his hands again and can be offered
        // once more.
        for (int i = 0; i < 2; i++)
        {
            _game.Click(Market, "PUT ON SALE");
            Press(Prompt, "OFFER");
            _game.Await(Market, "TAKE BACK");
            Press(Market, "TAKE BACK");
            // The old offer must be gone from the screen, or the next round would take its "TAKE
            // BACK" for that of the new offer.
            _game.RunUntil(() => !Says(Market, "TAKE BACK"));
        }
        Assert.Empty(_game.Errors);
    }

    [Fact]
    public void A_list_that_was_refused_comes_without_another_press()
    {
        _game.Open("Bottom/Market", Market);
        _game.Click(Market, "Jobs");
        // Each list gets one plain click here, not a Press. If its request is refused, the screen
        // itself has to ask again for the list to appear.
        _game.Await(Market, "8 × Greenling");
        _game.Click(Market, "Clownfish");
        // The old list must go before the new one is awaited, so the player does not see
        // greenlings under the choice of clownfish.
        _game.RunUntil(() => !Says(Market, "8 × Greenling"));
        _game.Await(Market, "10 × Clownfish");
        Assert.Empty(_game.Errors);
    }

    [Fact]
    public void Gear_shows_the_levels_that_were_granted()
    {
        _game.Open("Bottom/Gear", Gear);
        Press(Gear, "WEAR");
        Press(Gear, "RAISE TO +1");
        _game.Await(Gear, "Strengthened +1 of");
        // Read after the first raise has been shown, so the score belongs to +1 and serves as the
        // base for the next level.
        int score = Self.SelfbagInfo!.GetEquipList()[0].EquipScore;
        _game.Await(Gear, $"Score {score}");
        Press(Gear, "RAISE TO +2");
        // The second raise is refused: a tip says so and the gear still stands at +1. The same
        // press afterwards succeeds and adds 20 to the score.
        _game.Await(Tip, "possible");
        Assert.True(Says(Gear, "Strengthened +1 of"));
        Press(Gear, "RAISE TO +2");
        _game.Await(Gear, "Strengthened +2 of");
        _game.Await(Gear, $"Score {score + 20}");
        // The sum covers the two granted raises; the refused one and the doubled clicks must have
        // cost nothing.
        Assert.Equal(800, Spent);
        Assert.Empty(_game.Errors);
    }

    [Fact]
    public void A_home_and_its_furniture_are_paid_once_and_shown()
    {
        _game.Open("Bottom/Home", Home);
        _game.Click(Home, "BUY HOME");
        Press(Prompt, "BUY");
        _game.Await(Home, "GO HOME");
        _game.Click(Home, "Furniture");
        // The stock after each of three purchases. The second is refused, so ×3 stays, and the
        // third makes it ×4. Two pieces are therefore paid, which with the home gives 2000 + 2 *
        // 400 = 2800.
        foreach (string stock in (string[])["×3", "×3", "×4"])
        {
            Press(Home, "BUY");
            _game.AwaitAnswers();
            _game.Await(Home, stock);
        }
        Assert.Equal(2000 + 2 * 400, Spent);
        Assert.Empty(_game.Errors);
    }

    /// <summary>Clicks twice as fast as a hand can.</summary>
    void Press(int view, string part, string? beside = null)
    {
        _game.Click(view, part, beside);
        // The button is looked up anew because the first click may have removed or changed it;
        // then there is nothing left to click twice. The text beside it picks the row where
        // several buttons share a name.
        if (Find(view, part, beside) is { } again)
            _game.Click(again, pause: 0);
    }

    /// <summary>The second answer comes after what the first has had the screens ask for.</summary>
    void Settle()
    {
        _game.AwaitAnswers();
        _game.AwaitAnswers();
        // A few frames more let the screens draw what the last answers changed.
        _game.RunFrames(5);
    }
}

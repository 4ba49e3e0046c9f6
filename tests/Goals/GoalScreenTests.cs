using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Server;
using Oxnyl.Tests.Fishing;
using Q7GameMessage;
using Xunit;
using static Oxnyl.Tests.Fishing.TableFixture;

namespace Oxnyl.Tests.Goals;

/// <summary>Goals and rewards as a player meets them.</summary>
public sealed class GoalScreenTests
{
    const int Tasks = 300031, Events = 301031, Ranks = 302031, TaskButton = 303031, Form = 304031, Rewards = 52031, Tip = 21031, Gains = 205031;

    [Fact]
    public void Catching_fish_completes_a_task_that_pays_and_earns_a_title_and_a_rank()
    {
        using var table = new TableFixture();
        var game = table.Game;
        for (int caught = 1; caught <= 5; caught++)
        {
            var fish = table.AddFish(Clownfish, 0, 0, pays: 1);
            while (table.OnServer((_, seat) => Tally.Total(seat.Role, GoalKind.Catches)) < caught)
            {
                table.Tap(PixelOf(fish));
                table.Settle();
            }
            if (caught == 2)
                table.RunUntil(() => game.TextOf(TaskButton, "Button/Progress/Label") == "2/5");
        }
        table.RunUntil(() => game.TextOf(Tip, "Panel/Message").EndsWith("Catch 5 fish") && game.TextOf(TaskButton, "Button/Mark/Count") == "1");
        table.Leave();
        Assert.Equal("1", News(game, "Bottom/Tasks"));

        long gold = Me.GambleGold;
        game.Open("Bottom/Tasks", Tasks);
        Press(game, Tasks, "Catch 5 fish", "Claim");
        TakeGains(game);
        // The next task counts only once it is accepted, so it is marked too.
        Assert.Equal((gold + 500, "1"), (Me.GambleGold, News(game, "Bottom/Tasks")));
        Press(game, Tasks, "Catch 30 fish", "Do");
        game.RunUntil(() => Row(Tasks, "Catch 30 fish")!.Find("Other")!.Object.IsActive && News(game, "Bottom/Tasks") == "");
        game.Click(Tasks, "Panel/Tabs/Titles");
        Press(game, Tasks, "Deckhand", "Do");
        game.RunUntil(() => Me.TitleId == 1);
        Press(game, Tasks, "<color=#ffe27a>Deckhand</color>  ·  worn", "Do");
        game.RunUntil(() => Me.TitleId == 0);
        Views.Hide(Tasks);

        game.Open("Left/Ranks", Ranks);
        game.Click(Ranks, "Panel/Tabs/Prizepools");
        game.RunUntil(() => game.TextOf(Ranks, "Panel/Prizepools/Own/Place") == "1");
        game.Click(Ranks, "Panel/Prizepools/Turn");
        Assert.Equal("Not on this list", game.TextOf(Ranks, "Panel/Prizepools/Own/Note"));
        Views.Hide(Ranks);

        game.Open("Right/Events", Events);
        Press(game, Events, "Warm up", "Do");
        game.RunUntil(() => Views.GetViewActive(TaskButton), 30);
    }

    [Fact]
    public void However_many_tasks_come_at_once_all_are_counted_and_shown_once()
    {
        using var game = new ClientFixture();
        game.EnterLobby();
        game.Open("Bottom/Tasks", Tasks);
        game.AwaitAnswers();
        game.RunFrames(2);
        var scripts = NylLuaMgr.Instance.luaEnv;
        scripts.Run("""
            local Tasks, counts = require 'task/Tasks', 0
            local waiting = Tasks.Waiting
            Tasks.Waiting = function()
                counts = counts + 1
                return waiting()
            end
            function take() return counts end
            """, "test");
        Me.Receive(MsgId.CcTaskFetchReceivableList, new CC_TaskFetchReceivableListResp { ReceivableTasks = { Enumerable.Range(1, 1000) } });
        game.RunFrames(2);
        scripts.Run("counted = take()", "test");
        // For the lobby's mark, and for the open window.
        Assert.Equal(2, scripts.Get<int>("counted"));
    }

    [Fact]
    public void Rewards_are_marked_and_claimed_and_the_next_player_sees_none_of_it()
    {
        using var game = new ClientFixture(server: new() { StoppedAt = DateTimeOffset.UnixEpoch.AddYears(56) });
        game.EnterLobby();
        game.RunUntil(() => News(game, "Right/Rewards") == "4");
        game.Open("Right/Rewards", Rewards);
        game.Click(Rewards, "Panel/Signin/Sign");
        TakeGains(game);
        game.Click(Rewards, "Panel/Tabs/Gifts");
        Press(game, Rewards, "Welcome gift", "Claim");
        TakeGains(game);
        Assert.Equal(26_000, Me.GambleGold);

        game.Click(Rewards, "Panel/Tabs/Friends");
        Press(game, Rewards, "Gift code", "Do");
        Send("NOPE");
        game.RunUntil(() => game.TextOf(Form, "Panel/Problem") == "This gift code is not valid.");
        Send("ahoy");
        TakeGains(game);
        Assert.Equal((28_000, false), (Me.GambleGold, Views.GetViewActive(Form)));

        game.Click(Rewards, "Panel/Tabs/Account");
        Press(game, Rewards, "Another account", "Do");
        Send("a code");
        game.RunUntil(() => game.TextOf(Tip, "Panel/Message") == "The account is bound.");

        game.Click(Rewards, "Panel/Tabs/Luckydip");
        game.RunUntil(() => game.TextOf(Rewards, "Panel/Luckydip/Board/Draw/Label") == "DRAW");
        game.Click(Rewards, "Panel/Luckydip/Board/Draw");
        TakeGains(game);
        Me.OnDailyLuckyDip();
        game.RunUntil(() => game.TextOf(Tip, "Panel/Message").StartsWith("You have had today's lucky dip"));
        game.RunFrames(400);
        Assert.Equal((false, "1"), (Views.GetViewActive(Gains), News(game, "Right/Rewards")));
        Views.Hide(Rewards);

        game.OnServer((world, role) =>
        {
            for (int i = 0; i < 100; i++)
                world.Report(role, new Deed(DeedKind.Shot, 10));
        });
        game.Server.World.Hurry(TimeSpan.FromSeconds(1));
        game.Open("Right/Events", Events);
        game.RunUntil(() => (News(game, "Right/Events"), News(game, "Bottom/Tasks")) == ("1", "1"));
        game.Click(Events, "Panel/Today/Chests/Way/Chest1");
        TakeGains(game);
        game.RunUntil(() => News(game, "Right/Events") == "");
        Views.Hide(Events);

        // The same device comes back as another role.
        game.OnServer((_, role) => role.Account.LastRole = null);
        NylLuaUtils.OnLoginOut();
        game.EnterLobby();
        game.RunUntil(() => News(game, "Right/Rewards") == "4");
        Assert.Equal(("", ""), (News(game, "Right/Events"), News(game, "Bottom/Tasks")));
        Assert.Empty(game.Errors);

        void Send(string text)
        {
            game.RunUntil(() => Views.GetViewActive(Form));
            Views.GetViewTransform(Form)!.Find("Panel/Fields/Field1")!.Object.GetComponent<InputField>()!.Content = text;
            game.Click(Form, "Panel/Send");
        }
    }

    [Fact]
    public void Midnight_renews_the_marks_of_the_lobby()
    {
        using var game = new ClientFixture(server: new() { StoppedAt = DateTimeOffset.UnixEpoch.AddYears(56).AddHours(12) });
        game.EnterLobby();
        game.OnServer((world, role) =>
        {
            for (int i = 0; i < 100; i++)
                world.Report(role, new Deed(DeedKind.Shot, 10));
        });
        Me.WelfareSignIn();
        game.RunUntil(() => (News(game, "Right/Events"), News(game, "Right/Rewards")) == ("1", "3"));

        // The chest is gone; the sign-in and the second day's gift have come, though the client's clock has not got there yet.
        game.Server.World.Hurry(TimeSpan.FromHours(12), TimeSpan.FromHours(12));
        game.RunUntil(() => (News(game, "Right/Events"), News(game, "Right/Rewards")) == ("", "5"));
    }

    static string News(ClientFixture game, string place) =>
        Views.GetViewTransform(Lobby)!.Find(place + "/News")!.Object.IsActive ? game.TextOf(Lobby, place + "/News/Count") : "";

    static Transform? Row(int view, string title) => Views.GetViewTransform(view)!.Object.GetComponentsBelow<Text>(includeInactive: false)
        .Find(text => text.Content == title)?.Transform.Parent!.Parent;

    static void Press(ClientFixture game, int view, string title, string button)
    {
        game.RunUntil(() => Row(view, title) != null);
        game.Click(Row(view, title)!.Find(button)!.Object);
    }

    static void TakeGains(ClientFixture game)
    {
        game.RunUntil(() => Views.GetViewActive(Gains));
        game.Click(Gains, "Panel/Confirm");
        game.RunUntil(() => !Views.GetViewActive(Gains));
    }
}

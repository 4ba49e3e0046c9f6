/*
 * Plays the goal windows (tasks, events, ranks and rewards) through clicks on a client that is
 * joined to a server in the same process. A test usually changes something on the server or clicks
 * a button, runs frames until the answer shows on the screen, and then checks labels, marks and
 * gold. NewsOf reads the number on a lobby button's mark, and "" means that there is no mark.
 * Since answers need frames to arrive, a check straight after a click holds only for what the
 * client does by itself; the rest has to wait with RunUntil, Await or AwaitAnswers.
 */
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Server;
using Oxnyl.Tests.Fishing;
using Q7GameMessage;
using Xunit;
using static Oxnyl.Tests.ClientFixture;

namespace Oxnyl.Tests.Goals;

/// <summary>Goals and rewards as a player meets them.</summary>
public sealed class GoalScreenTests
{
    /// <summary>
    /// These are the ids of the windows, used to open them, to find their parts by path and to hide
    /// them.
    /// </summary>
    const int Tasks = 300031, Events = 301031, Ranks = 302031, TaskButton = 303031, Form = 304031, Welfare = 52031;
    /// <summary>
    /// A row of Config_GrowMission whose task is completed by opening the rank window.
    /// </summary>
    const int LookAtRanks = 22;

    [Fact]
    public void Catching_fish_completes_a_task_that_pays_and_earns_a_title_and_a_rank()
    {
        using var table = new TableFixture();
        var game = table.Game;
        for (int caught = 1; caught <= 5; caught++)
        {
            var fish = table.AddFish(TableFixture.Clownfish, 0, 0, pays: 1);
            // A tap need not end in a catch, so the loop goes on until the server's own tally has
            // risen. The client's labels cannot serve here, as they follow later.
            while (table.OnServer((_, seat) => Tally.Total(seat.Role, GoalKind.Catches)) < caught)
            {
                table.Tap(TableFixture.PixelOf(fish));
                table.Settle();
            }
            // Checked halfway, because after the fifth catch the button shows a finished task.
            if (caught == 2)
                table.RunUntil(() => game.TextOf(TaskButton, "Button/Progress/Label") == "2/5");
        }
        table.RunUntil(() => game.TextOf(Tip, "Panel/Message").EndsWith("Catch 5 fish") && game.TextOf(TaskButton, "Button/Mark/Count") == "1");
        table.Leave();
        Assert.Equal("1", game.NewsOf("Bottom/Tasks"));

        // Read before the claim, so the check below sees the 500 of the reward whatever the
        // catches and shots have done to the gold.
        long gold = Self.GambleGold;
        game.Open("Bottom/Tasks", Tasks);
        game.Click(Tasks, "CLAIM", "Catch 5 fish");
        game.TakeRewards();
        // The next task counts only once it is accepted, so it is marked too.
        Assert.Equal((gold + 500, "1"), (Self.GambleGold, game.NewsOf("Bottom/Tasks")));
        game.Click(Tasks, "ACCEPT", "Catch 30 fish");
        // The mark goes only when the accepted task is no longer among those waiting; until then
        // "Give up" may already be shown.
        game.RunUntil(() => Find(Tasks, "Give up", "Catch 30 fish") != null && game.NewsOf("Bottom/Tasks") == "");
        game.Click(Tasks, "Panel/Tabs/Titles");
        game.Click(Tasks, "WEAR", "Deckhand");
        // The worn title changes by a push from the server and not by the reply to the click, so
        // it has to be waited for.
        game.RunUntil(() => Self.TitleId == 1);
        game.Click(Tasks, "TAKE OFF", "Deckhand  ·  worn");
        game.RunUntil(() => Self.TitleId == 0);
        Views.Hide(Tasks);

        game.Open("Left/Ranks", Ranks);
        game.Click(Ranks, "Panel/Tabs/Prizepools");
        game.RunUntil(() => game.TextOf(Ranks, "Panel/Prizepools/Own/Place") == "1");
        game.Click(Ranks, "Panel/Prizepools/Turn");
        // Turn switches to another prize pool, on which the player has no place although he leads
        // the first.
        Assert.Equal("Not on this list", game.TextOf(Ranks, "Panel/Prizepools/Own/Note"));
        Views.Hide(Ranks);

        game.Open("Right/Events", Events);
        game.Click(Events, "GO", "Warm up");
        game.Await(TaskButton);
    }

    [Fact]
    public void What_waits_among_the_tasks_is_marked_though_nobody_looks_at_them()
    {
        using var game = new ClientFixture();
        game.EnterLobby();
        game.Open("Bottom/Tasks", Tasks);
        game.Click(Tasks, "Give up", "Fire 50 shots");
        game.Click(Prompt, "GIVE UP");
        Views.Hide(Tasks);
        // A task that was given up is offered again, and this offer is the one thing that waits.
        game.RunUntil(() => game.NewsOf("Bottom/Tasks") == "1");

        game.OnServer((world, role) => TaskFeature.Assign(role, world.Tables.Row<Config_GrowMission>(LookAtRanks)!));
        // The client must know the task before the rank window opens, since opening it is the deed
        // that completes the task.
        game.AwaitAnswers();
        game.Open("Left/Ranks", Ranks);
        // Two now wait: the task that may be accepted again and the finished one that may be
        // claimed.
        game.RunUntil(() => game.NewsOf("Bottom/Tasks") == "2");

        // What is named no more is gone, and what the tables do not know is nothing.
        Self.Receive(MsgId.CcTaskFetchReceivableList, new CC_TaskFetchReceivableListResp { ReceivableTasks = { 999 } });
        game.RunUntil(() => game.NewsOf("Bottom/Tasks") == "1");
        Self.Receive(MsgId.CcTaskSyncInfo, new CC_TaskSyncInfoResp());
        game.RunUntil(() => game.NewsOf("Bottom/Tasks") == "");
    }

    [Fact]
    public void The_trial_tells_how_many_fish_its_level_asks_for()
    {
        using var game = new ClientFixture();
        game.EnterLobby();
        game.Open("Right/Events", Events);
        game.Click(Events, "Infinite trial");
        game.Click(Events, "ENTER");
        game.Await(TaskButton, "Trial 1: 0 / 10 fish");
        game.AwaitAnswers();
        game.RunFrames(2);
        // The catch is reported to the server alone, without a shot on the client, so the test
        // raises the client's fishing event itself to make the label follow.
        game.OnServer((world, role) => world.Report(role, new Deed(DeedKind.Catch)));
        NylEventTrigger.Diepatch(EventTriggerType.FishingSuccessful);
        game.Await(TaskButton, "Trial 1: 1 / 10 fish");
    }

    [Fact]
    public void The_ranks_show_gold_in_the_players_unit()
    {
        using var game = new ClientFixture();
        game.EnterLobby();
        // With a unit of 0.01 the 20,000 gold of a new player is shown as 200.
        Config_Constant.GetData(236034)!.Value = 0.01f;
        try
        {
            game.Open("Left/Ranks", Ranks);
            game.Click(Ranks, "Gold");
            game.RunUntil(() => game.TextOf(Ranks, "Panel/Thebest/Own/Value") == "200");
        }
        finally
        {
            // The table of constants is static and outlives the test, so the changed value is
            // dropped even when a check fails.
            Config_Constant.CleanData();
        }
    }

    [Fact]
    public void However_many_tasks_come_at_once_all_are_counted_and_shown_once()
    {
        using var game = new ClientFixture();
        game.EnterLobby();
        game.Open("Bottom/Tasks", Tasks);
        // Earlier answers and the redraws they cause have to be over before the counter goes in,
        // or they would be counted too.
        game.AwaitAnswers();
        game.RunFrames(2);
        var scripts = NylLuaMgr.Instance.luaEnv;
        // Puts a counting wrapper around Tasks.Waiting. Lua's require returns the cached module,
        // so other scripts call the wrapper as well. The counter is local to this chunk, and the
        // global function take lets a later chunk read it.
        scripts.Run("""
            local Tasks, counts = require 'task/Tasks', 0
            local waiting = Tasks.Waiting
            Tasks.Waiting = function()
                counts = counts + 1
                return waiting()
            end
            function take() return counts end
            """, "test");
        // One message with 1000 ids raises 1000 script events, so a count made per event would
        // reach 1000. Two frames are enough for the combined refresh.
        Self.Receive(MsgId.CcTaskFetchReceivableList, new CC_TaskFetchReceivableListResp { ReceivableTasks = { Enumerable.Range(1, 1000) } });
        game.RunFrames(2);
        scripts.Run("counted = take()", "test");
        // For the lobby's mark, and for the open window.
        Assert.Equal(2, scripts.Get<int>("counted"));
    }

    [Fact]
    public void Rewards_are_marked_and_claimed_and_the_next_player_sees_none_of_it()
    {
        // The clock stands at the start of 2026 in UTC, so what is due does not depend on the day
        // the test runs.
        using var game = new ClientFixture(server: new() { StoppedAt = DateTimeOffset.UnixEpoch.AddYears(56) });
        game.EnterLobby();
        game.RunUntil(() => game.NewsOf("Right/Rewards") == "4");
        game.Open("Right/Rewards", Welfare);
        game.Click(Welfare, "Panel/Signin/Sign");
        game.TakeRewards();
        game.Click(Welfare, "Panel/Tabs/Gifts");
        game.Click(Welfare, "CLAIM", "Welcome gift");
        game.TakeRewards();
        // 20,000 at the start and 6,000 from the sign-in and the welcome gift together; the gift
        // code below adds 2,000.
        Assert.Equal(26_000, Self.GambleGold);

        game.Click(Welfare, "Panel/Tabs/Friends");
        game.Click(Welfare, "ENTER", "Gift code");
        Send("NOPE");
        game.RunUntil(() => game.TextOf(Form, "Panel/Problem") == "This gift code is not valid.");
        Send("ahoy");
        game.TakeRewards();
        // The form stays open with its problem after a wrong code and closes by itself after a
        // good one.
        Assert.Equal((28_000, false), (Self.GambleGold, Views.GetViewActive(Form)));

        game.Click(Welfare, "Panel/Tabs/Account");
        game.Click(Welfare, "BIND", "Another account");
        Send("a code");
        game.RunUntil(() => game.TextOf(Tip, "Panel/Message") == "The account is bound.");
        game.RunUntil(() => Find(Welfare, "BIND", "Another account") == null);

        game.Click(Welfare, "Panel/Tabs/Luckydip");
        game.RunUntil(() => game.TextOf(Welfare, "Panel/Luckydip/Board/Draw/Label") == "DRAW");
        game.Click(Welfare, "Panel/Luckydip/Board/Draw");
        // The server has already paid, but the lobby must not give the prize away before the light
        // stops, so it keeps showing the old amount until the reward is taken.
        game.AwaitAnswers();
        // The prize is there, but the light still runs.
        Assert.Equal("28,000", game.TextOf(ClientFixture.Lobby, "Gold/Amount"));
        game.TakeRewards();
        Assert.Equal(NylLuaUtils.GetIntToLevel(Self.GambleGold), game.TextOf(ClientFixture.Lobby, "Gold/Amount"));
        // Asks for a second dip without the button. The frames that follow give a reward window
        // time to appear, and none may.
        Self.OnDailyLuckyDip();
        game.RunUntil(() => game.TextOf(Tip, "Panel/Message").StartsWith("You have had today's lucky dip"));
        game.RunFrames(400);
        Assert.Equal((false, "1"), (Views.GetViewActive(Rewards), game.NewsOf("Right/Rewards")));
        Views.Hide(Welfare);

        // A hundred shots finish the task "Fire 50 shots" and bring enough activeness for the
        // first chest, so both lobby buttons are marked.
        game.OnServer((world, role) =>
        {
            for (int i = 0; i < 100; i++)
                world.Report(role, new Deed(DeedKind.Shot, 10));
        });
        game.Server.World.Hurry(TimeSpan.FromSeconds(1));
        game.Open("Right/Events", Events);
        game.RunUntil(() => (game.NewsOf("Right/Events"), game.NewsOf("Bottom/Tasks")) == ("1", "1"));
        game.Click(Events, "Panel/Today/Chests/Way/Chest1");
        game.TakeRewards();
        game.RunUntil(() => game.NewsOf("Right/Events") == "");
        Views.Hide(Events);

        // The same device comes back as another role.
        game.OnServer((_, role) => role.Account.LastRole = null);
        NylLuaUtils.OnLoginOut();
        game.EnterLobby();
        game.RunUntil(() => game.NewsOf("Right/Rewards") == "4");
        Assert.Equal(("", ""), (game.NewsOf("Right/Events"), game.NewsOf("Bottom/Tasks")));

        // He leaves while his light still runs, and comes back.
        game.Open("Right/Rewards", Welfare);
        game.Click(Welfare, "Panel/Tabs/Luckydip");
        game.Click(Welfare, "Panel/Luckydip/Board/Draw");
        game.AwaitAnswers();
        // The amount held back for the running light must not survive the logout, or the lobby
        // would show too little gold after the return.
        NylLuaUtils.OnLoginOut();
        game.EnterLobby();
        Assert.Equal(Money.Text(Self.GambleGold), game.TextOf(ClientFixture.Lobby, "Gold/Amount"));

        // Named by a script of its own, and not in the form.
        Self.OnBindIntroducer(game.Server.World.Roles.Inhabitants[0].Account.UserId);
        // The answers have to be in before the errors are looked at, as a failing script would
        // fail only then.
        game.AwaitAnswers();
        Assert.Empty(game.Errors);

        void Send(string text)
        {
            game.Type(Form, "Panel/Fields/Field1", text);
            game.Click(Form, "Panel/Send");
        }
    }

    [Fact]
    public void The_treasure_pot_calls_for_the_player_when_it_is_full()
    {
        using var game = new ClientFixture();
        game.EnterLobby();
        game.Open("Right/Rewards", Welfare);
        game.Click(Welfare, "Milestones");
        // One percent of the stake is saved: 50,100 gives 501. That can be claimed already, but
        // the tab is marked only when the pot is full.
        Stake(50_100, "501 / 5,000");
        Assert.False(Part(Welfare, "Panel/Tabs/Milestones/Mark").Object.IsActive);
        Assert.True(Find(Welfare, "CLAIM", "Treasure pot")!.GetComponent<Button>()!.Interactable);
        // 500,100 staked in all would give 5,001, so the pot stops at its limit of 5,000.
        Stake(450_000, "5,000 / 5,000");
        Assert.True(Part(Welfare, "Panel/Tabs/Milestones/Mark").Object.IsActive);

        void Stake(long gold, string saved)
        {
            game.OnServer((world, role) => world.Report(role, new Deed(DeedKind.Shot, gold)));
            // The deed was reported on the server, so the client asks for the welfare data again
            // to learn of it.
            Self.GetWelfareData();
            game.Await(Welfare, saved);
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
        Self.WelfareSignIn();
        // Signing in takes one of the four rewards that wait for a new player, which leaves 3.
        game.RunUntil(() => (game.NewsOf("Right/Events"), game.NewsOf("Right/Rewards")) == ("1", "3"));

        // The chest is gone; the sign-in and the second day's gift have come, though the client's clock has not got there yet.
        game.Server.World.Hurry(TimeSpan.FromHours(12), TimeSpan.FromHours(12));
        game.RunUntil(() => (game.NewsOf("Right/Events"), game.NewsOf("Right/Rewards")) == ("", "5"));
    }
}

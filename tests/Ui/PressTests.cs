/*
 * Tests what becomes of a press whose answer is late, refused or missing, with client and server
 * running together in a ClientFixture. Where timing matters, LayLine is called before EnterLobby
 * and gives a line whose Delay slows the answers and whose HoldsAnswers keeps them back until it
 * is cleared. Requests.Begin and Requests.End enclose what is asked in between, and the callback
 * given to End hears whether it was refused. AwaitAnswers lets the game run on before results are
 * compared.
 */
using Oxnyl.Client;
using Oxnyl.Server;
using Q7GameMessage;
using Xunit;
using ZqNetWork;
using static Oxnyl.Tests.Bags.Things;
using static Oxnyl.Tests.ClientFixture;

namespace Oxnyl.Tests.Ui;

/// <summary>What the player asks for by a press, before the servers have answered and after they have refused.</summary>
public sealed class PressTests
{
    const int Mail = 200031, Bag = 220031, Market = 240031, Gear = 221031, Table = NylFishingScene.TableView;
    /// <summary>
    /// The glass that one press of ALL ENTRIES takes. The server sets the real price, so this has
    /// to follow it.
    /// </summary>
    const int Price = 3;

    [Fact]
    public void A_button_asks_once_until_it_is_answered()
    {
        using var game = new ClientFixture();
        var line = game.LayLine();
        game.EnterLobby();
        game.Open("Bottom/Mail", Mail);
        game.Await(Mail, "Good to have you");

        // Held back, the answer to the first press cannot come before the three further ones,
        // which therefore meet a button that is still waiting.
        line.HoldsAnswers = true;
        game.Click(Mail, "TAKE");
        for (int i = 0; i < 3; i++)
            game.Click(Find(Mail, "TAKE")!);
        line.HoldsAnswers = false;

        game.TakeRewards();
        game.Await(Mail, "TAKEN");
        game.AwaitAnswers();
        // Had a later press gone out too, the server would have found the mail already taken, and
        // its refusal would show as a tip.
        Assert.False(Says(Tip, "already"));
        game.Click(Mail, "DELETE");
        game.Click(Prompt, "DELETE");
        game.Await(Mail, "How to catch a fish");
    }

    [Fact]
    public void What_comes_of_a_press_is_told_though_its_window_has_been_closed()
    {
        const int welfare = 52031, form = 304031;
        using var game = new ClientFixture();
        var line = game.LayLine();
        game.EnterLobby();
        // Long enough for the answer to be still under way when PressAndClose hides the window
        // that asked.
        line.Delay = TimeSpan.FromSeconds(0.1);
        game.Open("Bottom/Mail", Mail);
        game.Await(Mail, "Good to have you");
        PressAndClose(Mail, "TAKE");
        game.TakeRewards();

        game.Open("Right/Rewards", welfare);
        game.Click(welfare, "Friends");
        game.Click(welfare, "ENTER", "Gift code");
        game.Type(form, "Panel/Fields/Field1", "NOPE");
        PressAndClose(form, "REDEEM");
        // A refusal must be told as well as a gain, though the form that sent the code is hidden
        // by now.
        game.Await(Tip, "This gift code is not valid.");

        game.Click(welfare, "Lucky dip");
        PressAndClose(welfare, "DRAW");
        game.TakeRewards();

        void PressAndClose(int view, string button)
        {
            game.Click(view, button);
            Views.Hide(view);
        }
    }

    [Fact]
    public void A_screen_that_stays_refused_is_asked_for_ever_less_however_often_the_player_has_pressed()
    {
        using var game = new ClientFixture();
        game.EnterLobby();
        game.Open("Bottom/Mail", Mail);
        game.Await(Mail, "Good to have you");
        int asked = 0;
        // Takes every request for the mail list, counts it and refuses it, so the client never
        // gets the list it wants.
        game.OnServer((world, _) => world.Base.OnIn<CB_GetMailListReq>(_ => true, MsgId.CbGetMailListPaged, (call, _) =>
        {
            asked++;
            call.Player.ShowError(GameError.NotAllowed);
        }));
        for (int i = 0; i < 6; i++)
        {
            // The remainder switches between the first two rows, so each press chooses another
            // mail than the one before.
            game.Click(Rows(Mail, "Panel/List/Grid")[i % 2].Object);
            game.Run(1);
        }
        // Only what the client asks by itself in the next 30 seconds counts. Two requests or more
        // show that it has not given up, five or fewer that it waits longer and longer: asking
        // every second would make about 30.
        asked = 0;
        game.Run(30);
        Assert.InRange(asked, 2, 5);
    }

    [Fact]
    public void An_impatient_hand_pays_once_over_a_slow_line()
    {
        using var game = new ClientFixture();
        var line = game.LayLine();
        game.EnterLobby();
        int before = OpenRefinery(game);

        line.Delay = TimeSpan.FromSeconds(0.2);
        game.Click(Gear, "ALL ENTRIES");
        for (int i = 0; i < 3; i++)
            game.Click(Find(Gear, "ALL ENTRIES")!, pause: 2);
        // The second wait covers requests that are sent only when the first answers are in.
        game.AwaitAnswers();
        game.AwaitAnswers();
        Assert.Equal(before - Price, Count(Glass));
    }

    /// <param name="frame">The length of a frame in seconds.</param>
    /// <param name="between">And of those between the two clicks.</param>
    [Theory]
    [InlineData(0.25f)]
    [InlineData(0.02f, 0.25f, 0.02f)]
    [InlineData(0.02f, 0.05f, 0.05f, 0.25f, 0.02f)]
    public void A_double_click_pays_once_however_long_frames_take(float frame, params float[] between)
    {
        using var game = new ClientFixture();
        game.EnterLobby();
        int before = OpenRefinery(game);

        // The pixel is pressed by hand here, because the test has to choose the length of every
        // single frame.
        var button = PixelOf(Find(Gear, "ALL ENTRIES")!.Transform);
        Click();
        // The second case has a gap of 0.25 + 0.02 = 0.27 seconds, nearly all of it in one long
        // frame. The first has no gap at all, but each of its clicks takes two frames of 0.25
        // seconds.
        foreach (float pause in between)
            Run(pause, isDown: false);
        Click();
        game.AwaitAnswers();
        Assert.Equal(before - Price, Count(Glass));

        void Click()
        {
            Run(frame, isDown: true);
            Run(frame, isDown: false);
        }

        void Run(float seconds, bool isDown)
        {
            game.Input.Point(button, isDown);
            game.World.RunFrame(seconds);
            // The server answers meanwhile.
            Thread.Sleep(100);
        }
    }

    [Fact]
    public void A_thing_is_used_though_another_one_is_chosen_before_the_answer()
    {
        using var game = new ClientFixture();
        var line = game.LayLine();
        game.EnterLobby();
        game.OnServer((world, role) => world.Belongings.Give(role, new Goods(Pouch, 1)));
        game.Open("Bottom/Bag", Bag);
        game.Click(Bag, "Small Chest");
        int chests = Count(SmallChest);
        // The answer for the chest stays away until the pouch is chosen and its own USE pressed.
        // What is used must depend on the request, not on what is chosen when the answer arrives.
        line.HoldsAnswers = true;
        game.Click(Bag, "USE");
        game.Click(AskAmount, "USE");
        Views.Hide(Bag);
        game.Run(2.5);
        Views.Show(Bag);
        game.Click(Bag, "Gold Pouch");
        game.Click(Find(Bag, "USE")!);
        line.HoldsAnswers = false;
        game.RunUntil(() => Count(SmallChest) == chests - 1);
    }

    [Fact]
    public void Two_quick_clicks_turn_two_pages_over_a_slow_line()
    {
        using var game = new ClientFixture();
        var line = game.LayLine();
        game.EnterLobby();
        game.Open("Bottom/Market", Market);
        game.Await(Market, "1 / 3");
        game.AwaitAnswers();
        var next = PixelOf(Part(Market, "Panel/Buy/Pager/Next"));
        line.Delay = TimeSpan.FromSeconds(0.2);
        game.Click(next);
        game.RunFrames(10);
        game.Click(next);
        for (int i = 0; i < 3; i++)
            game.AwaitAnswers();
        // The second click must count from the page that was asked for, not from the one still
        // shown: 1, 2, 3. Counted from the shown page it would ask for page 2 twice.
        Assert.True(Says(Market, "3 / 3"));
    }

    [Fact]
    public void A_refusal_without_an_answer_counts_for_the_one_request_that_it_refuses()
    {
        using var game = new ClientFixture();
        game.EnterLobby();
        List<bool> refusals = [];
        var others = game.Server.World.Roles.Inhabitants;
        // Nobody has the id 1, so only the middle request is refused. All three are sent before
        // another frame runs, and a refusal put down to the wrong one would change the order of
        // the results.
        foreach (long guid in (ReadOnlySpan<long>)[others[0].Guid, 1, others[1].Guid])
        {
            Requests.Begin();
            Self.AddFriend(guid);
            Requests.End(refusals.Add);
        }
        game.RunUntil(() => refusals.Count == 3);
        Assert.Equal([false, true, false], refusals);
    }

    [Fact]
    public void An_answer_is_waited_for_though_the_line_stalls_between_it_and_the_echo()
    {
        using var game = new ClientFixture();
        var line = game.LayLine();
        game.EnterLobby();
        // Swallows the request, so that the test itself can send the answer later, when the line
        // is held.
        game.OnServer((world, _) => world.Base.OnIn<CB_QueryItemPresentRecordReq>(_ => true, MsgId.CbQueryItemPresentRecord, (_, _) => { }));
        bool isAnswered = false;
        Requests.Begin();
        Self.OnQueryItemPresentRecord(0, 1);
        Requests.End(_ => isAnswered = true);
        game.AwaitAnswers();

        line.HoldsAnswers = true;
        game.OnServer((_, role) => role.Tell(MsgId.CbQueryItemPresentRecord, new CB_QueryItemPresentRecordRep()));
        // No frames run during this sleep, so the client finds two and a half seconds gone at once
        // when it goes on. That must not pass for an answer.
        Thread.Sleep(2500);
        game.RunFrames(2);
        Assert.False(isAnswered);
        line.HoldsAnswers = false;
        game.RunUntil(() => isAnswered);
    }

    /// <summary>
    /// If the limit were shorter, a button could be pressed again while its first request was
    /// merely held up on the line.
    /// </summary>
    [Fact]
    public void No_button_is_free_before_a_line_that_has_stalled_counts_as_lost() =>
        Assert.True(Requests.Limit > new ServerOptions().SilenceLimit);

    [Fact]
    public void Nobody_waits_for_ever_for_a_cell_server_that_is_silent()
    {
        using var game = new ClientFixture();
        game.EnterLobby();
        // The cell server's side of the round trip is swallowed, which leaves the limit to end the
        // request.
        game.OnServer((world, _) => world.Cell.OnIn<CellTestRTTReq>(_ => true, MsgId.CcTestRtt, (_, _) => { }));
        var before = Requests.Limit;
        try
        {
            Requests.Limit = TimeSpan.FromSeconds(1);
            bool isFree = false;
            Requests.Begin();
            Gate.Instance.TriggerOff(0, 0, 0);
            Requests.End(_ => isFree = true);
            game.RunUntil(() => isFree);
        }
        finally
        {
            // The limit is static and outlives this test, so it is put back even when the wait
            // fails.
            Requests.Limit = before;
        }
    }

    [Fact]
    public void A_trial_counts_as_one_however_late_it_begins()
    {
        const int Events = 301031;
        using var game = new ClientFixture();
        var line = game.LayLine();
        game.EnterLobby();
        game.Open("Right/Events", Events);
        game.Click(Events, "Infinite trial");
        line.HoldsAnswers = true;
        game.Click(Events, "ENTER", "Sunlit Reef");
        game.Run(4);
        Views.Hide(Events);
        line.HoldsAnswers = false;
        game.Click(Table, "Leave");
        // The table was entered by an answer that came after the Events view was hidden. The
        // prompt shows that the game still knows it for a trial.
        game.Await(Prompt, "This ends your trial.");
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_bet_is_the_newest_wish_and_after_a_refusal_what_was_granted(bool isContrary)
    {
        using var game = new ClientFixture();
        if (isContrary)
            Contrariness.Begin(game.Server.World);
        var line = game.LayLine();
        game.EnterLobby();
        game.Click(Lobby, "Rooms/Room1");
        game.RunUntil(() => Find(Table, "Own/More") != null && Bet() != "");
        game.AwaitAnswers();
        string least = Bet();

        // All three presses are made before the first answer is back. The answers to the older
        // ones then arrive while a newer wish is shown, and must not set the bet back.
        line.Delay = TimeSpan.FromMilliseconds(100);
        for (int i = 0; i < 3; i++)
            game.Click(Find(Table, "Own/More")!, pause: 0);
        string wanted = Bet();
        for (int i = 0; i < 60; i++)
        {
            game.RunFrames(5);
            Assert.True(isContrary || Bet() == wanted);
        }
        game.AwaitAnswers();
        long granted = 0;
        game.OnServer((_, role) => granted = role.Of<Angler>().Seat!.Bet);
        // Without this the test would also pass if no press had raised the bet at all.
        Assert.NotEqual(least, Bet());
        Assert.Equal($"{granted}", Bet());

        // Reads the bet at the first of the four seats that shows a name, and gives an empty text
        // while there is none, which the wait at the beginning relies on.
        string Bet() => Enumerable.Range(1, 4).Where(seat => Find(Table, $"Seats/Seat{seat}/Taken/Plate/Name") != null)
            .Select(seat => game.TextOf(Table, $"Seats/Seat{seat}/Taken/Bet/Amount")).FirstOrDefault("");
    }

    /// <summary>Shows where a press costs some glass, again and again, and tells how much there is.</summary>
    static int OpenRefinery(ClientFixture game)
    {
        // Nine glass pay for three presses, so a second payment would go through and be seen in
        // the count, not fail for want of glass.
        game.OnServer((world, role) => world.Belongings.Give(role, new Goods(Trident, 1), new Goods(Glass, 9)));
        game.Open("Bottom/Gear", Gear);
        game.Click(Gear, "Tide Trident");
        game.Click(Gear, "Refine");
        game.AwaitAnswers();
        return Count(Glass);
    }
}

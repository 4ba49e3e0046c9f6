/*
 * Plays the real guide rows from the first login on: the tour from the lobby to the table and
 * back, and the opening of the guilds at level three. Each test starts with the first step's mask
 * up, then moves the game by taps, clicks and keys and watches which step the tip speaks for.
 * Logging out and in again shows what the server has remembered: a finished or skipped tour stays
 * over, a broken one starts again.
 */
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Tests.Fishing;
using Oxnyl.Tests.GameWorld;
using Q7GameMessage;
using Xunit;
using static Oxnyl.Tests.ClientFixture;
using static Oxnyl.Tests.Guide.Guided;
using Gate = ZqNetWork.Gate;

namespace Oxnyl.Tests.Guide;

/// <summary>The guide that players meet.</summary>
public sealed class TourTests : IDisposable
{
    const int Welcome = 270001, Reef = 270002, Shot = 270003, Catch = 270004, Bet = 270005, Lock = 270006, Back = 270007, Places = 270008, Last = 270010;
    const int Table = 40031, Unlock = 93031, Guilds = 272001;

    readonly ClientFixture _game = new(isGuided: true);
    readonly Guided _guided;

    public TourTests()
    {
        _guided = new Guided(_game);
        LogIn();
        // The first step is masked, so the mask is the sign that the tour has begun.
        _game.RunUntil(() => IsMasked);
    }

    /// <summary>
    /// The id of the guide whose tip is up, or 0 when none is.
    /// </summary>
    static int Speaking => Guides.TipsData!.Guide;

    [Fact]
    public void A_player_follows_it_to_its_end_and_never_meets_it_again()
    {
        _guided.Run(1.5f);
        _guided.Tap(ClientFixture.PixelOf(Node("Rooms/Room1/Play")));
        Follow(Reef, Lobby, "Rooms/Room1/Play");
        Follow(Shot, Table, "Table");
        // The step Shot ends with a touch on the table, but Catch needs a paid fish before it
        // speaks.
        CatchAFish();
        Assert.Equal(Catch, Speaking);
        Follow(Bet, Table, "Own/More");
        Follow(Lock, Table, "Actions/Lock");
        // The next step does not speak by itself; it takes a second catch.
        Assert.Equal(0, Speaking);
        CatchAFish();
        Follow(Back, Table, "Leave");
        _game.RunUntil(() => Speaking == Places);
        // Nobody touches anything here: the closing tips have to run out on their own and leave
        // the lobby free.
        _guided.Run(19);
        AssertNothingIsLeft("at its end");
        _game.RunUntil(() => Reported.Contains(Last));

        LogInAgain();
        AssertNothingIsLeft("at the next login");
        Assert.True(Guides.GetGuideData(Welcome)!.IsOver);

        // Waits for the step and for its hand, which is loaded later than the tip. These steps do
        // not mask, so the press reaches the game: the hand must vanish while the target is held,
        // and the release must find the step over.
        void Follow(int step, int view, string path)
        {
            _game.RunUntil(() => Speaking == step && Guides.GetGuideData(step)!.Gestures != null);
            Assert.False(IsMasked);
            _guided.Point(ClientFixture.PixelOf(Node(path, view)), true);
            Assert.False(Guides.GetGuideData(step)!.Gestures!.Object.IsActive, $"the hand still points at the held {path}");
            _guided.Point(ClientFixture.PixelOf(Node(path, view)), false);
            Assert.True(Guides.GetGuideData(step)!.IsOver, path);
        }
    }

    /// <summary>
    /// Whether the second tap still reaches the room is left open. What counts is that both agree:
    /// a press the button received has ended Reef, and without one Reef is still waiting.
    /// </summary>
    [Fact]
    public void A_double_click_skips_no_step()
    {
        _guided.Run(1.5f);
        int presses = 0;
        Node("Rooms/Room1").Object.GetComponent<Button>()!.Clicked.Add(() => presses++);
        var place = ClientFixture.PixelOf(Node("Rooms/Room1/Play"));
        _guided.Tap(place);
        _guided.Run(0.3f);
        _guided.Tap(place);
        _guided.Run(0.5f);
        Assert.Equal(presses > 0, Guides.GetGuideData(Reef)!.IsOver);
    }

    [Fact]
    public void Broken_off_it_begins_anew_and_skipped_it_is_over()
    {
        // Cuts the connection in the middle of a step; confirming the prompt leads back to the
        // login.
        Gate.Instance.Close();
        NylGameCore.Instance!.OnTipsView();
        _game.Await(Prompt);
        _game.Click(Prompt, "Panel/Buttons/Confirm");
        _guided.Run(0.1f);
        AssertNothingIsLeft("without a connection");
        LogIn();
        _game.RunUntil(() => Speaking == Reef);

        // Who goes his own way is met where he is.
        _game.Click(Lobby, "Rooms/Room1");
        _game.RunUntil(() => Speaking == Shot);
        // Leaving before the first shot must take the tip along, and entering the room again must
        // bring the same step back.
        Leave();
        AssertNothingIsLeft("back before the first shot");
        _game.Click(Lobby, "Rooms/Room1");
        _game.RunUntil(() => Speaking == Shot && Stage.IsIn(2001));
        // This time the step is left to fall silent without a touch. After a catch, the way back
        // to the lobby still leads on to Places.
        _game.RunUntil(() => Speaking == 0);
        CatchAFish();
        Leave();
        Assert.Equal(Places, Speaking);

        LogInAgain();
        // The last step was not reported before this login, so the tour masks again from its
        // beginning.
        Assert.True(IsMasked);
        _game.Input.Press(ControlKeys.Escape);
        _game.RunUntil(() => Reported.Contains(Last));
        AssertNothingIsLeft("skipped");
        LogInAgain();
        AssertNothingIsLeft("at the next login");
        // Skipping the tour must not open the guilds as a side effect.
        Assert.False(Node("Bottom/Guild").Object.IsActive);
    }

    [Fact]
    public void Guilds_open_in_the_lobby_with_the_third_level()
    {
        // Skips the tour first, so that its mask does not block the clicks below.
        _game.Click(Guides.ViewTipsData!.TipsView.Find("hint/skip")!.Object);
        _game.Click(Lobby, "Bottom/GuildClosed");
        // The tip view may not exist yet; the comparison with true makes a missing one count as
        // not found.
        _game.RunUntil(() => Views.GetViewTransform(Tip)?.Object.GetComponentsBelow<Text>().Exists(text => text.Content.StartsWith("Guilds: from level 3")) == true);
        _game.Click(Lobby, "Rooms/Room1");
        _game.RunUntil(() => Stage.IsIn(2001));
        // Experience is given on the server, and the client learns the new level from it.
        _game.OnServer((world, role) => world.Belongings.Give(role, world.Belongings.Money(ZqCurrencyType.Exp, 300)));
        _game.RunUntil(() => TableFixture.Me.Level == 3);
        Leave();
        _game.Await(Unlock);
        Assert.Equal("Guilds", _game.TextOf(Unlock, "Stage/Title"));
        Assert.NotNull(Node("Icon", Unlock).Object.GetComponent<Image>()!.Sprite);
        // The button stays hidden until the unlocking has been played and recorded.
        Assert.False(Node("Bottom/Guild").Object.IsActive);

        // A logout in the middle of it loses nothing.
        LogInAgain();
        _game.Await(Unlock);
        _game.RunUntil(() => TableFixture.Me.ActivePartRecords!.Contains(Guilds));
        Assert.True(Node("Bottom/Guild").Object.IsActive && !Node("Bottom/GuildClosed").Object.IsActive);
        // The flying icon must land on the button's own icon, with ten pixels of tolerance.
        Assert.InRange(Vector2.Distance(ClientFixture.PixelOf(Node("Bottom/Guild/Icon")), ClientFixture.PixelOf(Node("Icon", Unlock))), 0, 10);

        // Once recorded, the guilds are open at login and the show is not repeated.
        LogInAgain();
        Assert.True(Node("Bottom/Guild").Object.IsActive && !Views.GetViewActive(Unlock));
    }

    /// <summary>
    /// These tests install no rows of their own, so the game alone is disposed; its errors are read
    /// beforehand and asserted last.
    /// </summary>
    public void Dispose()
    {
        var errors = _game.Errors;
        _game.Dispose();
        Stage.AssertNone(errors);
    }

    /// <summary>
    /// Works for the first login and for later ones, since it waits for the login view first.
    /// </summary>
    void LogIn()
    {
        _game.Await(LoginView);
        _game.EnterLobby();
        _game.RunUntil(() => Stage.IsIn(Stage.Lobby));
        _guided.Run(0.3f);
    }

    void LogInAgain()
    {
        Stage.Game.SceneMgr.BackToChose();
        LogIn();
    }

    /// <summary>
    /// Escape asks whether to leave, and Enter confirms once the prompt is up.
    /// </summary>
    void Leave()
    {
        // Right after a window has come or gone the key would be meant for that.
        _game.Run(0.5);
        _game.Input.Press(ControlKeys.Escape);
        _game.Await(Prompt);
        _game.Input.Press(ControlKeys.Enter);
        _game.RunUntil(() => Stage.IsIn(Stage.Lobby));
        _guided.Run(0.1f);
    }

    /// <summary>The server pays for one of the fish on the screen.</summary>
    void CatchAFish()
    {
        // The table may still be empty right after arrival, and the payment needs the id of a fish
        // that exists. The gold drop is called directly, so no shot has to hit, and one frame lets
        // the guides notice it.
        _game.RunUntil(() => TableFixture.Table!.FishAgentMap.Count > 0);
        NylSingle.GetSingle<NylDropMgr>()!.OnDropGold(TableFixture.Me, TableFixture.Table!.FishAgentMap.First().Key.NetId, 20);
        _game.RunFrame();
    }
}

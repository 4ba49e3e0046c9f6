/*
 * Drives a whole game client against its server over a line that the tests delay, stall, hold back
 * or cut, and checks what the player sees meanwhile. The constructor lays the line before a test
 * logs in, so the login itself already runs over it. From there the fixture clicks, presses keys
 * and runs frames until a condition holds, and the tests read which views are active. Dispose adds
 * a last check to the tests: a view error or an exception among the logged lines fails them, even
 * if their own assertions held.
 */
using Oxnyl.Client;
using Oxnyl.Engine;
using Q7GameMessage;
using Xunit;
using static Oxnyl.Tests.ClientFixture;

namespace Oxnyl.Tests.Ui;

/// <summary>The player's way over a line that is slow, stalls and breaks.</summary>
public sealed class BadLineTests : IDisposable
{
    const int Events = 301031, Home = 360031;

    readonly ClientFixture _game = new();
    readonly ServerLine _line;

    public BadLineTests() => _line = _game.LayLine();

    public void Dispose()
    {
        // The game is shut down before its lines are read, so what is logged while it closes
        // counts too.
        _game.Dispose();
        Assert.DoesNotContain(_game.Lines, static line => line.StartsWith("Error: view/") || line.StartsWith("Exception"));
    }

    [Fact]
    public void A_slow_line_leads_into_the_lobby_and_again_after_it_broke()
    {
        _line.Delay = TimeSpan.FromMilliseconds(100);
        _game.EnterLobby();
        _line.Cut();
        // The cut has to show itself as a prompt. Its confirmation must lead back to where a login
        // can start, over the same line and still with the delay of 100 ms.
        _game.Await(Prompt);
        _game.Click(Prompt, "Panel/Buttons/Confirm");
        _game.EnterLobby();
    }

    [Theory]
    [InlineData(Lobby, "Rooms/Room1")]
    [InlineData(Events, "ENTER", "Infinite trial")]
    [InlineData(Home, "GO HOME")]
    [InlineData(Home, "PLAY", "Hunts")]
    public void A_place_that_takes_its_time_is_waited_for_visibly(int view, string button, string? tab = null)
    {
        _game.EnterLobby();
        // The home is bought in all four cases, though it is the "GO HOME" row that needs one:
        // without a home the view offers to buy it instead.
        ZqNetWork.Gate.Instance.DoBuyNewHome();
        Views.Show(view);
        if (tab != null)
            _game.Click(view, tab);
        _game.RunUntil(() => Find(view, button) != null);
        // Earlier answers are let in before the line stalls, so that what is held back afterwards
        // belongs to the click under test.
        _game.AwaitAnswers();
        _line.IsStalled = true;
        _game.Click(view, button);
        Assert.True(Views.GetViewActive(Waiting));
        _line.IsStalled = false;
        // The end of loading would also be true of the scene he is about to leave, so the scene's
        // number must have passed 1001 as well.
        _game.RunUntil(() => NylGameCore.Instance!.SceneMgr is { IsLoadOver: true, CurSceneId: > 1001 });
        Assert.False(Views.GetViewActive(Waiting));
    }

    [Fact]
    public void Who_goes_to_a_garden_waits_visibly_until_he_is_sent_there_also_after_the_answer()
    {
        _game.EnterLobby();
        // This handler answers the request with an empty response and sends nobody anywhere.
        // Answer and journey are thereby two separate events, and the test makes the journey
        // itself further down.
        _game.OnServer((world, _) => world.Base.OnIn<CB_EnterHomeLandReq>(_ => true, MsgId.CbEnterHomeLand, (call, _) => call.Reply(new CB_EnterHomeLandResp())));
        NylGameCore.Instance!.SceneMgr.Travel(() => ZqNetWork.Gate.Instance.EnterHomeLand(5, 1, ZqChangeSceneExtenType.None, 0, null));
        _game.AwaitAnswers();
        // Ten frames after the answer the waiting view must still stand, because the answer alone
        // does not end the wait.
        _game.RunFrames(10);
        Assert.True(Views.GetViewActive(Waiting));
        _game.OnServer((world, role) => world.Rooms.Travel(role.Player!, 2001));
        _game.RunUntil(() => !Views.GetViewActive(Waiting));
    }

    [Fact]
    public void A_scene_goes_on_as_soon_as_the_way_out_of_it_is_refused()
    {
        const int unknown = 77;
        _game.EnterLobby();
        var scenes = NylGameCore.Instance!.SceneMgr;
        // The lobby must have finished loading first, or its own late end could pass for the
        // scene's going on after the refusal.
        _game.RunUntil(() => scenes.IsLoadOver);
        scenes.LoadSceneWithEnterCopy(unknown, 0);
        _game.AwaitAnswers();
        _game.RunFrames(2);
        Assert.True(scenes.IsLoadOver);
    }

    [Fact]
    public void Who_closes_the_arena_before_his_search_is_confirmed_is_not_called()
    {
        const int arena = 281031;
        _game.EnterLobby();
        _game.Open("Left/Arena", arena);
        // The stall holds the search back while Escape closes the arena, so its confirmation
        // arrives when the view has gone.
        _line.IsStalled = true;
        _game.Click(arena, "Panel/Arena/Go");
        _game.Input.Press(ControlKeys.Escape);
        _game.RunUntil(() => !Views.GetViewActive(arena));
        _line.IsStalled = false;
        _game.AwaitAnswers();
        // Listening starts before the server's world is hurried on, so a call that came from it
        // would be recorded.
        using var called = new HeardEvents(ZqNetWork.EntityEventType.BhvArenaMatchSuccess);
        _game.Server.World.Hurry(TimeSpan.FromSeconds(5));
        _game.AwaitAnswers();
        Assert.Empty(called.Events);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_line_that_breaks_on_the_way_into_a_room_says_so_at_once(bool isFirstRoom)
    {
        if (!isFirstRoom)
            _game.EnterLobby();
        _game.Click(isFirstRoom ? _game.World.Scenes.FindObject("Canvas/Registered/Quick")! : Part(Lobby, "Rooms/Room1").Object);
        // From the lobby a scene is already set, so numbers up to 1001 are passed over until the
        // room is named. On the first way in, the first scene named will do.
        _game.RunUntil(() => NylGameCore.Instance!.SceneMgr.SceneDeploy is { UID: var room } && (isFirstRoom || room > 1001));
        _line.Cut();
        // The end may stand right behind the name of the room.
        NylGameCore.Instance!.NetMgr.ErrorInfo();
        double start = _game.World.Time.Now;
        _game.Await(Prompt);
        Assert.InRange(_game.World.Time.Now - start, 0, 5);
        // Another sixty frames give a later message the chance to replace the first one, which
        // must not happen.
        _game.RunFrames(60);
        Assert.Equal("Connection lost", _game.TextOf(Prompt, "Panel/Ribbon/Title"));
        _game.Click(Prompt, "Panel/Buttons/Confirm");
        _game.EnterLobby();
    }

    [Fact]
    public void A_silent_server_is_told_from_the_login_on_and_forgotten_with_its_next_sign()
    {
        var silence = NylGameCore.Instance!.mTransform.Find("Canvas/Silence")!.Object;
        var mark = silence.GetComponent<Group>()!;
        _game.Await(LoginView);
        _line.IsStalled = true;
        double start = _game.World.Time.Real;
        _game.Click(_game.World.Scenes.FindObject("Canvas/Registered/Quick")!);
        _game.RunUntil(() => mark.Alpha == 1);
        // The mark may not appear within the first three seconds, or short waits would alarm the
        // player.
        Assert.InRange(_game.World.Time.Real - start, 3, Wait.Limit.TotalSeconds);
        _line.IsStalled = false;
        _game.EnterLobby();
        Assert.Equal(0, mark.Alpha);
        // A patience of half a second makes the second silence tell itself soon. This time the
        // answers are held back instead of the whole line being stalled.
        silence.GetComponent<SilenceMark>()!.Patience = 0.5f;
        _line.HoldsAnswers = true;
        _game.RunUntil(() => mark.Alpha == 1);
        _line.HoldsAnswers = false;
        _game.RunUntil(() => mark.Alpha == 0);
    }
}

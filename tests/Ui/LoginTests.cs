/*
 * Plays the game as a user does, by pointer and keyboard, from the login into the lobby, through
 * dialogs and tips, and back out. The fixture's calls run the frames that logins, views and
 * answers need, so a test reads as a sequence of steps on one thread. Numbers of frames matter
 * here, since a dialog treats a click or key differently soon after it has appeared. CheckPictures
 * looks for released assets after a change of scene, and Dispose fails a test whose scripts logged
 * errors.
 */
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Server;
using Xunit;
using static Oxnyl.Tests.ClientFixture;

namespace Oxnyl.Tests.Ui;

/// <summary>The player's way, with the pointer, against the local server.</summary>
public sealed class LoginTests : IDisposable
{
    const int PhoneLogin = 86031, Settings = 3031, Profile = 39031;

    readonly ClientFixture _game = new();

    public void Dispose()
    {
        _game.Dispose();
        // Errors of scripts do not stop the game, but here they count.
        Assert.DoesNotContain(_game.Lines, static line => line.StartsWith("Error: view/") || line.StartsWith("Exception"));
    }

    [Fact]
    public void One_click_leads_into_the_lobby_and_logging_out_leads_back()
    {
        _game.EnterLobby();
        // The local server is new for each test, so its first visitor has this name and this gold.
        Assert.Equal(("Visitor 100001", "20,000"), (_game.TextOf(Lobby, "Player/Name"), _game.TextOf(Lobby, "Gold/Amount")));
        _game.Click(Lobby, "Settings");
        _game.Await(Settings);
        _game.Click(Settings, "Panel/LogOut");
        _game.Await(Prompt);
        _game.Click(Prompt, "Panel/Buttons/Confirm");
        _game.Await(LoginView);
        CheckPictures();
        _game.EnterLobby();
        CheckPictures();
    }

    [Fact]
    public void A_phone_login_asks_for_what_is_missing_and_tells_how_it_ended()
    {
        _game.Await(LoginView);
        _game.Click(_game.World.Scenes.FindObject("Canvas/Registered/Phone")!);
        _game.Await(PhoneLogin);
        // With both fields empty the phone number is asked for first. Once it is typed, the code
        // is missing, and the third click sends the login.
        foreach (string missing in new[] { "phone number", "code" })
        {
            _game.Click(PhoneLogin, "Panel/LogIn");
            Assert.Contains(missing, _game.TextOf(Tip, "Panel/Message"));
            // The missing field is ready to be typed into.
            _game.Input.Type("123");
            _game.RunFrames(2);
        }
        _game.Click(PhoneLogin, "Panel/LogIn");
        _game.Await(Prompt);
        Assert.Equal("This way to log in is not available here.", _game.TextOf(Prompt, "Panel/Message"));
    }

    [Fact]
    public void Escape_closes_the_dialog_on_top_and_answers_what_must_be_answered_with_no()
    {
        _game.EnterLobby();
        _game.Click(Lobby, "Settings");
        _game.Await(Settings);
        Views.Show(Prompt, "Title", "Sure?", "YES", "NO");
        // Each pair names the view that Escape must close and whether the settings are still open
        // afterwards. The first key takes the prompt on top, and the second takes the settings
        // below it.
        foreach (var (view, isLeft) in new[] { (Prompt, true), (Settings, false) })
        {
            _game.RunFrames(30);
            _game.Input.Press(ControlKeys.Escape);
            _game.RunFrames(2);
            Assert.Equal((false, isLeft), (Views.GetViewActive(view), Views.GetViewActive(Settings)));
        }
        // A prompt with a single button has no "no" to give, yet Escape closes it as well. The
        // lobby underneath is no dialog and stays.
        Views.Show(Prompt, "Title", "Good to know", "OK");
        _game.RunFrames(30);
        _game.Input.Press(ControlKeys.Escape);
        _game.RunFrames(2);
        Assert.False(Views.GetViewActive(Prompt));
        Assert.True(Views.GetViewActive(Lobby));
    }

    [Fact]
    public void A_view_that_is_hidden_while_it_appears_stays_hidden()
    {
        _game.EnterLobby();
        Views.Show(Settings);
        // After three frames the view is still appearing. What remains of that must not bring it
        // back once it is hidden.
        _game.RunFrames(3);
        Views.Hide(Settings);
        _game.RunFrames(20);
        Assert.False(Views.GetViewActive(Settings));
    }

    [Fact]
    public void A_double_click_leaves_the_dialog_open_and_a_later_click_beside_it_closes_it()
    {
        _game.EnterLobby();
        _game.Click(Lobby, "Settings");
        _game.Await(Settings);
        var gear = Part(Lobby, "Settings").Object;
        // The second click comes six frames after the first, when the dialog is already there and
        // the gear lies beside it. It counts as part of the double click; the same click some
        // fifty frames later closes the dialog.
        _game.Click(gear, pause: 6);
        _game.RunFrames(20);
        Assert.True(Views.GetViewActive(Settings));
        _game.RunFrames(30);
        _game.Click(gear);
        _game.RunUntil(() => !Views.GetViewActive(Settings));
    }

    [Fact]
    public void A_click_on_what_a_dialog_has_just_covered_does_not_close_it()
    {
        _game.EnterLobby();
        var bag = Part(Lobby, "Bottom/Bag").Object;
        Views.Show(Settings);
        _game.Await(Settings);
        // Without a pause the click falls right behind the dialog's appearance. It was aimed at
        // the bag, so it must not count as a click beside the dialog.
        _game.Click(bag, pause: 0);
        _game.RunFrames(20);
        Assert.True(Views.GetViewActive(Settings));
    }

    [Fact]
    public void A_long_tip_is_as_wide_after_a_short_one_as_by_itself()
    {
        const string longTip = "A tip that takes a good deal more room than the one before it";
        _game.Await(LoginView);
        // One tip view shows the three texts in turn. If it kept the width of the text before, the
        // long one would be squeezed or the last "Hi" would be wider than the first.
        float[] widths = [.. new[] { "Hi", longTip, "Hi" }.Select(text =>
        {
            Views.Show(Tip, text);
            _game.RunUntil(() => Views.GetViewActive(Tip) && _game.TextOf(Tip, "Panel/Message") == text);
            var message = Views.GetViewTransform(Tip)!.Find("Panel/Message")!.Object;
            // The layout is brought up to date before measuring, or the size could still be that
            // of the previous text.
            message.Rect!.RefreshLayout();
            return message.Rect.Size.X;
        })];
        Assert.True(widths[1] > 800, $"{widths[1]}");
        Assert.Equal(widths[0], widths[2]);
    }

    /// <summary>
    /// The second case has no blank at which to break, so the line must break inside the word. Its
    /// 10,000 letters must still keep to 250 in height.
    /// </summary>
    [Theory]
    [InlineData("Many words ", 20)]
    [InlineData("W", 10_000)]
    public void A_tip_that_is_too_long_for_a_line_takes_several_and_stays_in_the_window(string words, int times)
    {
        _game.Await(LoginView);
        Views.Show(Tip, string.Concat(Enumerable.Repeat(words, times)));
        _game.Await(Tip);
        var size = Views.GetViewTransform(Tip)!.Find("Panel")!.Object.Rect!.Size;
        Assert.InRange(size.X, 1200, 1900);
        Assert.InRange(size.Y, 110, 250);
    }

    [Fact]
    public void Enter_presses_no_button_that_is_gone_or_covered()
    {
        _game.EnterLobby();
        Views.Show(Prompt, "Sell", "All of it?", "SELL", "CANCEL");
        _game.Await(Prompt);
        // The prompt selects its confirming button by itself, so Enter would press it. Closing the
        // prompt has to clear the selection, or the key would still reach a button that is gone.
        Assert.Equal("Confirm", World.Current.Pointer.Selected?.Name);
        Press(ControlKeys.Escape);
        Assert.False(Views.GetViewActive(Prompt));
        Assert.Null(World.Current.Pointer.Selected);

        // Neither the chat below it nor a click beside it must take the key away.
        Views.Show(Prompt, "Sell", "All of it?", "SELL", "CANCEL");
        _game.Await(Prompt);
        // The click beside the prompt leaves nothing selected, yet Enter must still answer the
        // prompt and close it.
        _game.Click(new Vector2(20, 300));
        Assert.Null(World.Current.Pointer.Selected);
        Press(ControlKeys.Enter);
        Assert.False(Views.GetViewActive(Prompt));

        var gear = Views.GetViewTransform(Lobby)!.Find("Settings")!.Object.GetComponent<Button>()!;
        _game.Click(Lobby, "Player");
        _game.Await(Profile);
        // The gear is selected although the profile covers it. Enter must not open the settings
        // through the dialog.
        gear.Select();
        Press(ControlKeys.Enter);
        Assert.False(Views.GetViewActive(Settings));

        void Press(ControlKeys key)
        {
            // The frames before the key let a dialog settle, and those after it let the view react
            // before it is checked.
            _game.RunFrames(30);
            _game.Input.Press(key);
            _game.RunFrames(30);
        }
    }

    [Fact]
    public void A_lost_connection_is_told_and_leads_back_to_the_login()
    {
        _game.EnterLobby();
        // The port is noted while the server runs. The new one must listen on the same port,
        // because the client goes on calling that address.
        int port = _game.Server.LoginPort;
        Stop(_game.Server);
        _game.Await(Prompt);
        _game.Click(Prompt, "Panel/Buttons/Confirm");
        _game.Await(LoginView);
        _game.Click(_game.World.Scenes.FindObject("Canvas/Registered/Quick")!);
        _game.Await(Prompt);
        // While no server listens, the login must end with this message and leave the screen
        // usable for the try that follows.
        Assert.Equal("Failed to connect to the login server", _game.TextOf(Prompt, "Panel/Message"));
        _game.Click(Prompt, "Panel/Buttons/Confirm");
        var server = LocalServer.Start(new ServerOptions { LoginPort = port });
        _game.EnterLobby();
        // This server was started by the test and not by the fixture, so the test has to stop it.
        Stop(server);
    }

    /// <summary>Scripts stay on their thread, so nothing is awaited here.</summary>
    void Stop(LocalServer server)
    {
        var stopped = server.DisposeAsync().AsTask();
        // Frames go on running while the server closes, so the client can notice the loss
        // meanwhile.
        _game.RunUntil(() => stopped.IsCompleted);
    }

    /// <summary>What a scene or view shows must not have been released with the one before it.</summary>
    void CheckPictures()
    {
        // Pictures may still be loading after the change, and the check would come too early for
        // them.
        _game.RunUntil(() => !Sight.IsBusy);
        var scenes = _game.World.Scenes;
        // The lasting scene is added to the others because its visuals outlive a change of scene
        // and could hold assets that went with the old one.
        foreach (var visual in scenes.All.Append(scenes.Lasting).SelectMany(scene => scene.Roots).SelectMany(root => root.GetComponentsBelow<Visual>()))
        {
            // Every setting a visual's type has is read, whatever its kind. Values that are empty
            // or no assets pass; a destroyed asset fails, with the visual and the setting named.
            foreach (var setting in ComponentShape.For(visual.GetType()).Settings)
                Assert.False(setting.Get(visual) is Asset { IsDestroyed: true }, $"{visual} has lost its {setting.Name}");
        }
    }
}

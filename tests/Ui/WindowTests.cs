/*
 * Looks for controls that the window cuts off or that cover each other. One test walks through the
 * game in a real window, keeps a numbered picture of each stop and gathers faults in a list that
 * is asserted at the end, so that one run reports them all. The other needs no screen: it sets the
 * size of an empty drawing device and measures the buttons of the login, the lobby and two
 * dialogs. Both take their pixel areas from Sight.PixelsOf.
 */
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Desktop;
using Oxnyl.Engine;
using Q7GameMessage;
using Xunit;
using static Oxnyl.Tests.ClientFixture;

namespace Oxnyl.Tests.Ui;

/// <summary>What the player sees, at every size of the window.</summary>
public sealed class WindowTests
{
    const int Settings = 3031, Profile = 39031, Table = 40031, Unlock = 93031, Guns = 210031, Offer = 280031, Controls = 2031,
        Home = 360031, Garden = 361031, ChatBar = 340031, Chat = 341031;

    /// <summary>A newcomer's way in the smallest window. The pictures stay, to be looked at.</summary>
    [ScreenFact]
    public void Every_screen_from_the_launcher_back_to_the_login_fits_the_window()
    {
        // Drawing by the processor is slow, so frames are few and long.
        using var game = new ClientFixture(new Settings { Width = 1024, Height = 600 }, isSeen: true, isGuided: true) { FrameSeconds = 0.1f };
        var (faults, number) = (new List<string>(), 0);
        ClientFixture.ForgetPictures("walk-*");
        game.RunUntil(() => game.TextOf("Start/Status") != "");
        Keep("launcher");
        // The pattern also matches when "Start" or its group is missing, so this waits until the
        // launcher has faded out or is gone.
        game.RunUntil(() => Views.GetViewActive(LoginView) && game.World.Scenes.FindObject("Start")?.GetComponent<Group>() is not { Alpha: > 0 });
        Look("login");
        Click(game.World.Scenes.FindObject("Canvas/Registered/Quick")!);
        game.RunUntil(() => Views.GetViewActive(Lobby) && NylGameCore.Instance!.GuideMgr.ViewTipsData?.ViewGroup.Alpha > 0);
        Look("welcome");
        Click(Part(Lobby, "Settings"));
        game.RunUntil(() => Sight.IsInLobby && NylGameCore.Instance!.GuideMgr.TipsData?.ViewGroup.Alpha > 0);
        Look("tour");
        Click(Part(Lobby, "Rooms/Room1"));
        // Ten fish at rest are awaited so that the picture shows a table in play.
        game.RunUntil(() => Views.GetViewActive(Table) && !Sight.IsBusy && NylFactoryMgr.monsterComponents.Count(fish => fish.isRest) >= 10);
        Look("table");
        // Single fails the walk unless exactly one control ends with this text.
        Click(Sight.Controls().Single(control => Sight.Describe(control).EndsWith("SKIP TOUR")));
        Enter(Table, "Actions/Guns", Guns, "guns");
        // The local Escape() would wait for the lobby, but closing the guns leads back to the
        // table.
        game.Input.Press(ControlKeys.Escape);
        game.RunUntil(() => !Views.GetViewActive(Guns));
        game.Run(1);
        Leave();
        // Guilds open with a level.
        game.OnServer((world, role) => world.Belongings.Give(role, world.Belongings.Money(ZqCurrencyType.Exp, 5000)));
        game.Await(Unlock);
        Look("unlock");
        Escape();
        Enter(ChatBar, "Strip", Chat, "chat");
        Escape();
        Enter(Lobby, "Bottom/Home", Home);
        // The same button leads two ways: until the home is available it opens the prompt, and
        // after the confirmation it enters the garden. Hence the wait for m_IsAvailable before it
        // is pressed again.
        Click(Part(Home, "Panel/MyHome/Picture/Enter"));
        game.Await(Prompt);
        Click(Part(Prompt, "Panel/Buttons/Confirm"));
        game.RunUntil(() => ZqNetWork.Gate.Instance.m_SelfHome!.m_IsAvailable);
        Enter(Home, "Panel/MyHome/Picture/Enter", Garden, "garden");
        Escape();
        Enter(Lobby, "Left/Adventure", Offer);
        Enter(Offer, "Panel/Go", Controls, "cove");
        Leave();
        // "Settings" comes last and is not closed in the loop, because the log-out button below
        // lies in it.
        foreach (string place in Places().Append("Player").Append("Settings"))
        {
            // A copy from before the click. The view that a place opens is not known here, so any
            // view missing from this copy counts as its arrival.
            int[] before = [.. Sight.ShownViews];
            game.RunUntil(() => Sight.CanReach(Part(Lobby, place)));
            Click(Part(Lobby, place));
            game.RunUntil(() => Sight.ShownViews.Except(before).Any() && !Sight.IsInLobby);
            AwaitAnswers();
            LookAtAllTabs(Path.GetFileName(place));
            if (place != "Settings")
                Escape();
        }
        Click(Part(Settings, "Panel/LogOut"));
        game.Await(Prompt);
        Look("logout");
        Click(Part(Prompt, "Panel/Buttons/Confirm"));
        game.RunUntil(() => Views.GetViewActive(LoginView) && !Sight.IsBusy);
        Look("login-again");
        // Errors that the game logged fail the walk just as cut-off controls do.
        Assert.Empty(faults.Concat(game.Errors));

        void Click(SceneObject target) => game.Click(target, pause: 1);

        // Waits until the button can be reached and no longer waits for an answer; a button
        // without a Control passes the second check. It returns when the view is there and the
        // answers have come.
        void Enter(int from, string button, int view, string? picture = null)
        {
            game.RunUntil(() => Sight.CanReach(Part(from, button)) && Part(from, button).GetComponent<Control>() is not { IsWaiting: true });
            Click(Part(from, button));
            game.Await(view);
            AwaitAnswers();
            if (picture != null)
                Look(picture);
        }

        void LookAtAllTabs(string place)
        {
            Look(place);
            var seen = new HashSet<SceneObject>();
            while (true)
            {
                // The tabs are gathered anew in each round because a click can bring up a page
                // with tabs of its own. A control counts as a tab if its parent has a child "Tab";
                // each needs a child "Chosen", whose active state marks a tab that is already open
                // and needs no click.
                var tabs = Sight.Controls().FindAll(control => control.Transform.Parent!.Find("Tab") != null && Sight.CanReach(control));
                seen.UnionWith(tabs.Where(tab => tab.Transform.Find("Chosen")!.Object.IsActive));
                // A page's own tabs come before the next page.
                if (tabs.Where(tab => !seen.Contains(tab)).MaxBy(tab => Sight.Describe(tab).Count('/')) is not { } next)
                    return;
                seen.Add(next);
                Click(next);
                AwaitAnswers();
                Look($"{place}-{next.Name}");
            }
        }

        void Escape()
        {
            game.Input.Press(ControlKeys.Escape);
            game.RunUntil(() => Sight.IsInLobby);
        }

        // At a table the escape key brings up a prompt instead of closing a view, and confirming
        // it leads to the lobby.
        void Leave()
        {
            game.Input.Press(ControlKeys.Escape);
            game.Await(Prompt);
            Enter(Prompt, "Panel/Buttons/Confirm", Lobby);
        }

        void AwaitAnswers()
        {
            game.AwaitAnswers();
            game.RunUntil(() => !Sight.IsBusy);
        }

        // The counter is raised first, so the first picture is "walk-001-launcher" and the names
        // sort in the order of the walk.
        void Keep(string name) => ClientFixture.KeepPicture($"walk-{++number:000}-{name.ToLowerInvariant()}");

        void Look(string name)
        {
            game.RunFrames(4);
            Keep(name);
            var window = new Rect(Vector2.Zero, game.World.Drawing.Device.Size);
            // IsCutOff tolerates one pixel: a control of 100 by 40 that sticks out by 3 keeps 97
            // by 40 and is reported, one that sticks out by half a pixel is not.
            faults.AddRange(Sight.Controls().Where(control => control.GetComponent<Control>() != null && IsCutOff(control, window))
                .Select(control => $"{name}: {Sight.Describe(control)} is cut off"));
        }
    }

    [Theory]
    [InlineData(1024, 600)]
    [InlineData(1280, 720)]
    [InlineData(1024, 768)]
    [InlineData(2560, 1080)]
    public void Nothing_is_cut_off_or_covered(int width, int height)
    {
        using var game = new ClientFixture();
        ((EmptyDrawingDevice)game.World.Drawing.Device).Size = new Vector2(width, height);
        game.Await(LoginView);
        game.RunFrames(40);
        CheckButtons(game.World.Scenes.FindObject("Canvas/Registered")!, width, height);
        game.EnterLobby();
        game.RunFrames(60);
        CheckButtons(Views.GetViewTransform(Lobby)!.Object, width, height);
        foreach (int dialog in (ReadOnlySpan<int>)[Settings, Profile])
        {
            Views.Show(dialog);
            game.RunFrames(40);
            CheckButtons(Views.GetViewTransform(dialog)!.Object, width, height);
            Views.Hide(dialog);
        }
    }

    static void CheckButtons(SceneObject view, int width, int height)
    {
        // An empty list would let the loop below pass without checking anything, so it is ruled
        // out first.
        var buttons = view.GetComponentsBelow<Button>(includeInactive: false).ConvertAll(button => (button.Name, Area: Sight.PixelsOf(button.Object)));
        Assert.NotEmpty(buttons);
        foreach (var (name, area) in buttons)
        {
            Assert.True(area.Min.X >= 0 && area.Min.Y >= 0 && area.Max.X <= width && area.Max.Y <= height, $"{name} is cut off: {area}");
            // Buttons of the same name are not compared, which also keeps a button from being
            // compared with itself. Neighbours may touch or overlap by up to one pixel in either
            // direction.
            Assert.DoesNotContain(buttons, other => other.Name != name && other.Area.Intersect(area) is { Width: > 1, Height: > 1 });
        }
    }

    /// <summary>
    /// The view must be loaded and the path must exist; otherwise this throws.
    /// </summary>
    static SceneObject Part(int view, string path) => Views.GetViewTransform(view)!.Find(path)!.Object;

    /// <summary>The paths of the lobby's buttons that the features have added.</summary>
    static string[] Places()
    {
        // The scripts' own list is read, so a feature added there joins the walk by itself. Each
        // path has the form side/name below the lobby.
        var scripts = NylLuaMgr.Instance.luaEnv;
        scripts.Run("paths = {} for i, place in ipairs(require('Places').all) do paths[i] = place.side .. '/' .. place.name end", "test");
        return scripts.Get<string[]>("paths")!;
    }

    /// <summary>What lies in a list may be scrolled into sight.</summary>
    static bool IsCutOff(SceneObject control, Rect window) => control.GetComponentAbove<ScrollView>() == null
        && Sight.PixelsOf(control) is var area && Vector2.Distance(area.Intersect(window).Size, area.Size) > 1;
}

/// <summary>A test that opens a window.</summary>
sealed class ScreenFactAttribute : FactAttribute
{
    public ScreenFactAttribute()
    {
        // Either variable is enough for a screen on Linux; on other systems the test runs
        // regardless.
        if (OperatingSystem.IsLinux() && Environment.GetEnvironmentVariable("DISPLAY") == null && Environment.GetEnvironmentVariable("WAYLAND_DISPLAY") == null)
            Skip = "there is no screen";
    }
}

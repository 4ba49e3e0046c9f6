using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Desktop;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Ui;

/// <summary>What the player sees, at every size of the window.</summary>
public sealed class WindowTests
{
    const int LoginView = 64031, Lobby = 1031, Settings = 3031, Profile = 39031;

    static NylUiMgr Views => NylUiMgr.Instance;

    /// <summary>The pictures stay, to be looked at.</summary>
    [ScreenFact]
    public void The_way_into_the_lobby_is_a_feast_for_the_eyes()
    {
        using var game = new ClientFixture(isSeen: true);
        game.RunUntil(() => Views.GetViewActive(LoginView), 60);
        game.RunFrames(30);
        ClientFixture.KeepPicture("login");
        game.EnterLobby();
        game.RunFrames(40);
        ClientFixture.KeepPicture("lobby");
        game.Click(Lobby, "Settings");
        game.RunFrames(20);
        ClientFixture.KeepPicture("settings");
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
        game.RunUntil(() => Views.GetViewActive(LoginView));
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
        var buttons = view.GetComponentsBelow<Button>(includeInactive: false).ConvertAll(button => (button.Name, Area: PixelsOf(button.Object)));
        Assert.NotEmpty(buttons);
        foreach (var (name, area) in buttons)
        {
            Assert.True(area.Min.X >= 0 && area.Min.Y >= 0 && area.Max.X <= width && area.Max.Y <= height, $"{name} is cut off: {area}");
            Assert.DoesNotContain(buttons, other => other.Name != name && other.Area.Intersect(area) is { Width: > 1, Height: > 1 });
        }
    }

    static Rect PixelsOf(SceneObject obj)
    {
        var camera = Views.ViewCamera!;
        var min = camera.WorldToPixels(obj.Transform.ToWorld(new Vector3(obj.Rect!.Rect.Min, 0)));
        return new Rect(min, camera.WorldToPixels(obj.Transform.ToWorld(new Vector3(obj.Rect.Rect.Max, 0))) - min);
    }
}

/// <summary>A test that opens a window.</summary>
sealed class ScreenFactAttribute : FactAttribute
{
    public ScreenFactAttribute()
    {
        if (OperatingSystem.IsLinux() && Environment.GetEnvironmentVariable("DISPLAY") == null && Environment.GetEnvironmentVariable("WAYLAND_DISPLAY") == null)
            Skip = "there is no screen";
    }
}

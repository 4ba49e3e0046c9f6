/*
 * Checks the core object of a running client: its per-frame callbacks, canvas size, choice of
 * detail level and pausing of input. Each test starts its own ClientFixture and reaches the core
 * through the static Instance, so a client must be running before Core is used. The tests then
 * change the world around it, such as the window, the graphics card's name or the focus, and read
 * what the core made of it.
 */
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Core;

public sealed class GameCoreTests
{
    static NylGameCore Core => NylGameCore.Instance!;

    [Fact]
    public void A_failing_callback_stops_no_other()
    {
        using var game = new ClientFixture();
        game.RunToLogin();
        int calls = 0;
        SceneObject gone = new("gone"), failing = new("failing"), working = new("working");
        Core.UpActionMap[gone] = () => calls += 100;
        Core.UpActionMap[failing] = () => throw new InvalidOperationException("It fails");
        Core.UpActionMap[working] = () => calls++;
        gone.DestroyNow();
        game.RunFrames(2);
        // Two frames give two calls from the working object, even with a failing callback beside
        // it. A single call for the destroyed object would have added 100, and its entry has to
        // disappear from the map.
        Assert.Equal(2, calls);
        Assert.Contains(game.Lines, line => line.Contains("It fails"));
        Assert.False(Core.UpActionMap.ContainsKey(gone));
    }

    [Fact]
    public void The_canvas_follows_the_window()
    {
        using var game = new ClientFixture();
        var screen = (EmptyDrawingDevice)game.World.Drawing.Device;
        // The window is divided by the smaller of width / 1920 and height / 1080. For 1200 x 540
        // these are 0.625 and 0.5, so the canvas is 2400 x 1080. For 800 x 600 the width decides,
        // which gives 1920 x 1440.
        foreach (var (size, canvas) in ((Vector2, Vector2)[])[(new(1920, 1080), new(1920, 1080)), (new(1200, 540), new(2400, 1080)), (new(800, 600), new(1920, 1440))])
        {
            screen.Size = size;
            Assert.Equal(canvas, new Vector2(Core.CanvasRealWidth, Core.CanvasRealHeight));
        }
    }

    /// <summary>
    /// Unknown and empty card names share one result. The chosen row is also stored in the
    /// preferences, which the test reads back.
    /// </summary>
    [Theory]
    [InlineData("llvmpipe", 1, 1)]
    [InlineData("unheard of", 3, 1148)]
    [InlineData("", 3, 1148)]
    public void The_level_of_detail_goes_by_the_graphics_card(string card, int level, int row)
    {
        using var game = new ClientFixture();
        game.RunToLogin();
        ((EmptyDrawingDevice)game.World.Drawing.Device).Name = card;
        Assert.Equal((level, row), (Core.getLevelByGPU(out int uid), uid));
        Assert.Equal(row, game.World.Application.Preferences.GetInt("QualityUid"));
    }

    [Fact]
    public void Input_rests_while_the_player_is_away_on_the_games_behalf()
    {
        using var game = new ClientFixture();
        game.RunToLogin();
        game.World.TellFocus(false);
        // Losing the focus does not by itself stop the input. It does after OnVoraWebApp, and one
        // return to the game ends that, so the next loss has no effect again.
        Assert.True(Core.EventSystem!.IsActive);
        NylLuaUtils.OnVoraWebApp("none");
        foreach (bool focused in (ReadOnlySpan<bool>)[false, true])
        {
            game.World.TellFocus(focused);
            Assert.Equal(focused, Core.EventSystem.IsActive);
        }
        game.World.TellFocus(false);
        Assert.True(Core.EventSystem.IsActive);
    }
}

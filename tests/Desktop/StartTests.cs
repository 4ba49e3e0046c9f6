/*
 * Starts the client without updates, twice in one process, and checks that settings which make no
 * sense are refused.
 */
using Oxnyl.Client;
using Oxnyl.Desktop;
using Xunit;

namespace Oxnyl.Tests.Desktop;

public sealed class StartTests
{
    [Fact]
    public void The_game_starts_to_the_login_scene_and_again_in_the_same_process()
    {
        string folder;
        using (var first = new ClientFixture())
        {
            first.RunToLogin();
            Assert.NotNull(first.World.Scenes.FindObject("Canvas/Registered"));
            Assert.Equal("1.0.0", NylGameCore.Instance!.Version);
            Assert.DoesNotContain(first.Lines, line => line.StartsWith("E"));
            folder = first.UserFolder;
        }
        // Takes over the first client's folder, so neither saved files nor static state left by
        // the first start may disturb this one.
        using var second = new ClientFixture(userFolder: folder);
        second.RunToLogin();
        Assert.DoesNotContain(second.Lines, line => line.StartsWith("E"));
    }

    /// <summary>
    /// Splitting and slicing turn "--width=-5" into "width", which the message must contain in
    /// upper or lower case, so the player learns which setting is meant.
    /// </summary>
    [Theory]
    [InlineData("--width=-5")]
    [InlineData("--height=tall")]
    [InlineData("--userFolder=")]
    [InlineData("--size=5")]
    public void A_setting_that_cannot_be_is_refused_with_a_word(string arg) =>
        Assert.Contains(arg.Split('=')[0][2..], Assert.Throws<FormatException>(() => Settings.Read([arg])).Message, StringComparison.OrdinalIgnoreCase);
}

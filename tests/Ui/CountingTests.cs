/*
 * Checks the countdown and count-up components by the text they write and by how often they call
 * their end action. The running game is shared by the tests of the class, but xUnit creates the
 * class anew for each case, so object, text and the number of endings start fresh. Time passes
 * when a test calls Run.
 */
using Oxnyl.Client;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Ui;

public sealed class CountingTests : IClassFixture<ViewStackTests.RunningGame>
{
    readonly ClientFixture _game;
    readonly SceneObject _object = new("time", rect: true);
    readonly Text _text;
    int _ended;

    public CountingTests(ViewStackTests.RunningGame running) => (_game, _text) = (running.Client, _object.AddComponent<Text>());

    /// <summary>
    /// 3725 seconds are 1 h 2 min 5 s: mode 0 drops the seconds and mode 1 keeps them. Mode 4 stops
    /// at minutes, so 59 seconds give 00:00. Mode 7 and a negative time leave the text alone.
    /// </summary>
    [Theory]
    [InlineData(0, 5, "<05s>")]
    [InlineData(0, 187, "<03m07s>")]
    [InlineData(0, 3725, "<01h02m>")]
    [InlineData(1, 5, "<00:05>")]
    [InlineData(1, 3725, "<01:02:05>")]
    [InlineData(2, 5, "<(05s)")]
    [InlineData(2, 0, "<")]
    [InlineData(3, 90061, "剩余时间:1天1小时")]
    [InlineData(3, 0, "")]
    [InlineData(4, 59, "<00:00>")]
    [InlineData(4, 7260, "<02:01>")]
    [InlineData(5, 5, "<5秒>")]
    [InlineData(5, 90061, "<1天01小时01分01秒>")]
    [InlineData(6, 3599, "<59m>")]
    [InlineData(6, 3600, "<1h>")]
    [InlineData(6, 172800, "<2d>")]
    [InlineData(7, 5, "as it was")]
    [InlineData(1, -1, "as it was")]
    public void Each_mode_writes_the_time_in_its_form(int mode, int seconds, string shown)
    {
        // A known text beforehand tells "nothing was written" from "an empty text was written", as
        // mode 3 does at zero.
        _text.Content = "as it was";
        var countdown = _object.AddComponent<NylCountdown>();
        (countdown.str, countdown.strEnd) = ("<", ">");
        countdown.RefreshTitle(mode, seconds);
        Assert.Equal(shown, _text.Content);
    }

    [Fact]
    public void A_countdown_can_pause_and_ends_once()
    {
        var countdown = _object.AddComponent<NylCountdown>();
        countdown.OnStartCountdown(1, 2.4f, () => _ended++);
        // 2.4 - 1.1 leaves 1.3 seconds, shown as 2, so a begun second counts as a whole one.
        _game.Run(1.1f);
        Assert.Equal("00:02", _text.Content);
        countdown.StopTimer = true;
        _game.Run(3);
        countdown.StopTimer = false;
        Assert.Equal(("00:02", 0), (_text.Content, _ended));
        _game.Run(5);
        Assert.Equal(("00:00", 1), (_text.Content, _ended));
        // Setting the remaining time to zero ends the count at once, without a frame in between,
        // and calls the action again.
        countdown.countdown = 0;
        Assert.Equal(2, _ended);
    }

    [Fact]
    public void A_count_up_ends_beyond_its_largest_number()
    {
        var countup = _object.AddComponent<NylCountup>();
        (countup.txt, countup.maxNum, countup.action) = (_text, 60, () => _ended++);
        countup.countup = 58;
        Assert.Equal("58s", _text.Content);
        // After 2.1 seconds the count has reached 60 but not gone beyond it, so the action is
        // still to come. Later the text stays at the largest number.
        _game.Run(2.1f);
        Assert.Equal(("01m00s", 0), (_text.Content, _ended));
        _game.Run(5);
        Assert.Equal(("01m00s", 1), (_text.Content, _ended));
    }

    [Fact]
    public void Without_its_text_a_count_stops_quietly()
    {
        _object.AddComponent<NylCountdown>().OnStartCountdown(1, 2, () => _ended++);
        // The text goes while the count is running. Five seconds are more than its two, yet the
        // end is not reported.
        _text.DestroyNow();
        _game.Run(5);
        Assert.Equal(0, _ended);
    }
}

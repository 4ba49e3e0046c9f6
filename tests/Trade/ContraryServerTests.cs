/*
 * Plays the market, the gear and the home with double clicks against a server made contrary by its
 * options, over a line that is slowed once the lobby is reached. Each test waits for what the
 * screen says, then checks that no errors came up and, where gold is spent, that the sum holds no
 * second payment.
 */
using Oxnyl.Server;
using Oxnyl.Tests.Bags;
using Xunit;
using ZqNetWork;
using static Oxnyl.Tests.ClientFixture;

namespace Oxnyl.Tests.Trade;

/// <summary>
/// By an impatient hand, at a server that refuses each kind of request once and sends its answers in another order: what the screens show is what he has,
/// and he has paid once for each thing.
/// </summary>
public sealed class ContraryServerTests : IDisposable
{
    const int Market = 240031, Gear = 221031, Home = 360031, FirstGold = 100_000;

    readonly ClientFixture _game = new(server: new() { Seed = 3, FirstGold = FirstGold, IsContrary = true });

    public ContraryServerTests()
    {
        var line = _game.LayLine();
        _game.EnterLobby();
        // Set only after entering, so the login is not slowed; the delay lets the second click go
        // out before the first answer.
        line.Delay = TimeSpan.FromMilliseconds(20);
    }

    static long Spent => FirstGold - Self.GambleGold;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_stall_shows_what_is_offered_and_taken_back()
    {
        _game.Open("Bottom/Market", Market);
        _game.Click(Market, "Sell");
        for (int i = 0; i < 2; i++)
        {
            _game.Click(Market, "PUT ON SALE");
            Press(Prompt, "OFFER");
            _game.Await(Market, "TAKE BACK");
            Press(Market, "TAKE BACK");
            // The old button must be gone, or the next round would take it for its own.
            _game.RunUntil(() => !Says(Market, "TAKE BACK"));
        }
        Assert.Empty(_game.Errors);
    }

    [Fact]
    public void Gear_shows_the_levels_that_were_granted()
    {
        _game.Open("Bottom/Gear", Gear);
        Press(Gear, "WEAR");
        Press(Gear, "RAISE TO +1");
        _game.Await(Gear, "Strengthened +1 of");
        int score = Self.SelfbagInfo!.GetEquipList()[0].EquipScore;
        _game.Await(Gear, $"Score {score}");
        Press(Gear, "RAISE TO +2");
        _game.Await(Tip, "masters");
        Assert.True(Says(Gear, "Strengthened +1 of"));
        Press(Gear, "RAISE TO +2");
        _game.Await(Gear, "Strengthened +2 of");
        _game.Await(Gear, $"Score {score + 20}");
        Assert.Equal(800, Spent);
        Assert.Empty(_game.Errors);
    }

    [Fact]
    public void A_home_and_its_furniture_are_paid_once_and_shown()
    {
        _game.Open("Bottom/Home", Home);
        _game.Click(Home, "BUY HOME");
        Press(Prompt, "BUY");
        _game.Await(Home, "GO HOME");
        _game.Click(Home, "Furniture");
        foreach (string stock in (string[])["×3", "×3", "×4"])
        {
            Press(Home, "BUY");
            // Without this, the second round would be content with the ×3 left by the first.
            _game.AwaitAnswers();
            _game.Await(Home, stock);
        }
        // Three presses, two purchases: the second left the stock at ×3 and cost nothing.
        Assert.Equal(2000 + 2 * 400, Spent);
        Assert.Empty(_game.Errors);
    }

    /// <summary>Clicks twice as fast as a hand can.</summary>
    void Press(int view, string part)
    {
        _game.Click(view, part);
        // The first click may have removed the part, and then there is nothing to click twice.
        if (Find(view, part) is { } again)
            _game.Click(again, pause: 0);
    }
}

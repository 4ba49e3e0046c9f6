using Oxnyl.Client;
using Xunit;

namespace Oxnyl.Tests.Ui;

/// <summary>The player's way over a line that is slow, stalls and breaks.</summary>
public sealed class BadLineTests : IDisposable
{
    const int Prompt = 10031;

    readonly ClientFixture _game = new();
    readonly ServerLine _line;

    public BadLineTests() => _line = _game.LayLine();

    static NylUiMgr Views => NylUiMgr.Instance;

    public void Dispose()
    {
        _game.Dispose();
        Assert.DoesNotContain(_game.Lines, static line => line.StartsWith("Error: view/") || line.StartsWith("Exception"));
    }

    [Fact]
    public void A_slow_line_leads_into_the_lobby_and_again_after_it_broke()
    {
        _line.Delay = TimeSpan.FromMilliseconds(100);
        _game.EnterLobby();
        _line.Cut();
        _game.RunUntil(() => Views.GetViewActive(Prompt));
        _game.Click(Prompt, "Panel/Buttons/Confirm");
        _game.EnterLobby();
    }
}

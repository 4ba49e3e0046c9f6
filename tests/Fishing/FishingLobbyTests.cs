/*
 * Plays through the lobby with a whole client and its server, and checks that a closed card names
 * the next thing missing: first the level, then the gold. Once the server has given both, the same
 * click leads to a seat at the table.
 */
using Oxnyl.Client;
using Oxnyl.Server;
using Q7GameMessage;
using Xunit;
using static Oxnyl.Tests.ClientFixture;

namespace Oxnyl.Tests.Fishing;

/// <summary>The cards of the lobby go by the same rules as the server's doors.</summary>
public sealed class FishingLobbyTests
{
    const string Trench = "Rooms/Room3";

    [Fact]
    public void A_card_says_what_is_missing_until_it_leads_to_its_table()
    {
        using var game = new ClientFixture();
        game.EnterLobby();
        CheckClosed("Level 10", "opens at level 10. You are level 1");

        game.OnServer((world, role) => world.Belongings.Give(role, world.Belongings.Money(ZqCurrencyType.Exp, 9200)));
        // The level no longer bars the way, so the gold comes next: 100,000 asked less 80,000
        // missing means that the player holds 20,000.
        CheckClosed("100,000 gold", "You need 80,000 more");

        game.OnServer((world, role) => world.Belongings.Give(role, world.Belongings.Money(ZqCurrencyType.GambleGold, 80_000)));
        game.RunUntil(() => Part(Lobby, Trench + "/Play").Object.IsActive);
        game.Click(Lobby, Trench);
        game.RunUntil(() => NylGameCore.Instance!.SceneMgr is { CurSceneId: 390001, IsLoadOver: true });
        game.OnServer((_, role) => Assert.Equal(1000, role.Of<Angler>().Seat!.Bet));
        Assert.Empty(game.Errors);

        void CheckClosed(string label, string tip)
        {
            game.RunUntil(() => game.TextOf(Lobby, Trench + "/Closed/Label") == label);
            game.Click(Lobby, Trench);
            game.Await(Tip, tip);
        }
    }
}

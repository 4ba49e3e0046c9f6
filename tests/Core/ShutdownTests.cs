/*
 * Disposes a running game while fish swim and the automatic attack fires; the fixture is declared
 * outside the using block so that its errors can be read afterwards.
 */
using Oxnyl.Client;
using Oxnyl.Tests.Fishing;
using Xunit;

namespace Oxnyl.Tests.Core;

public sealed class ShutdownTests
{
    [Fact]
    public void The_game_ends_in_the_middle_of_play_without_an_error()
    {
        var table = new TableFixture(isLively: true);
        using (table)
        {
            table.Game.RunUntil(() => TableFixture.Table!.FishAgentMap.Count > 0);
            NylLuaUtils.OnAutoAttack(true);
            for (int i = 0; i < 60; i++)
                table.Game.RunFrame();
        }
        Assert.Empty(table.Game.Errors);
        Assert.Null(NylSingle.root);
    }
}

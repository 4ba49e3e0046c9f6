using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Server;

namespace Oxnyl.Benchmarks;

/// <summary>
/// What a frame of an adventure costs without drawing it: the captain fights by himself among 29 rivals who all fight each other, and nobody dies. The
/// server's own work is not counted.
/// </summary>
static class FightFrame
{
    const int Cove = 280001, Rival = 283027, Rivals = 29, Life = 100_000_000;

    public static void Run()
    {
        using var game = new RunningGame(new ServerOptions { StoppedAt = DateTimeOffset.Now, SkipsGuide = true });
        var server = game.Server;
        game.EnterLobby();
        var scenes = NylGameCore.Instance!.SceneMgr;
        scenes.LoadSceneWithLoadingPanel(Cove, 0);
        game.RunUntil(() => scenes is { IsLoadOver: true, CurSceneId: Cove });
        lock (server.Sync)
        {
            var hero = server.Feature<Battles>().HeroOf(server.Roles.Playing.Single())!;
            for (int i = 0; i < Rivals; i++)
                hero.Battle.Add(Rival, new Vector2(i % 6 * 1.7f - 3, i / 6 * 2 - 4.2f), i * 47);
            foreach (var one in hero.Battle.All)
            {
                one.Attributes.Hp = one.Attributes.MaxHp = Life;
                hero.Battle.ShowLife(one);
            }
        }
        NylLuaUtils.OnAutoAttack(true);
        game.Measure(1500);
        var (time, bytes) = game.Measure(1500);
        Console.WriteLine($"{NylFactoryMgr.AllUnits.Count} fighting units: {time:F3} ms and {bytes:F1} bytes of garbage for a frame");
    }
}

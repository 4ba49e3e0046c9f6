using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Desktop;
using Oxnyl.Engine;
using Oxnyl.Server;

namespace Oxnyl.Benchmarks;

/// <summary>
/// What a frame of an adventure costs without drawing it: the captain fights by himself among 29 rivals who all fight each other, and nobody dies. The
/// server's own work is not counted.
/// </summary>
static class FightFrame
{
    const int LoginView = 64031, LobbyView = 1031, Cove = 280001, Rival = 283027, Rivals = 29, Life = 100_000_000;
    const float Frame = 1 / 60f;

    public static void Run()
    {
        var user = Directory.CreateTempSubdirectory("oxnyl");
        var settings = new Settings { UserFolder = user.FullName };
        var application = settings.CreateApplication();
        using (var servers = new Servers(settings, application, new ServerOptions { StoppedAt = DateTimeOffset.Now, SkipsGuide = true }))
        using (var world = new World(application, new EmptyDrawingDevice { Size = new Vector2(1920, 1080) }, new ManualInputDevice()))
        using (var game = new Game(world, servers))
        {
            var server = servers.Local!.World;
            Enter(world);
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
            FishFrame.Measure(world, server, 1500);
            var (time, bytes) = FishFrame.Measure(world, server, 1500);
            Console.WriteLine($"{NylFactoryMgr.AllUnits.Count} fighting units: {time:F3} ms and {bytes:F1} bytes of garbage for a frame");
        }
        user.Delete(recursive: true);
    }

    static void Enter(World world)
    {
        RunUntil(() => NylUiMgr.Instance.GetViewActive(LoginView));
        var core = NylGameCore.Instance!;
        core.GetRegistered()!.QuickEnter!.Click();
        RunUntil(() => NylUiMgr.Instance.GetViewActive(LobbyView) && core.SceneMgr.IsLoadOver);
        core.SceneMgr.LoadSceneWithLoadingPanel(Cove, 0);
        RunUntil(() => core.SceneMgr is { IsLoadOver: true, CurSceneId: Cove });

        void RunUntil(Func<bool> condition)
        {
            for (; !condition(); Thread.Sleep(1))
                world.RunFrame(Frame);
        }
    }
}

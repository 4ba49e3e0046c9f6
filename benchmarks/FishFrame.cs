using System.Diagnostics;
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Desktop;
using Oxnyl.Engine;
using Oxnyl.Server;

namespace Oxnyl.Benchmarks;

/// <summary>
/// What a frame at a table costs without drawing it, by the number of fish. All swim in circles, so the server tells of each one's turns all the time; its
/// own work is not counted.
/// </summary>
static class FishFrame
{
    const int LoginView = 64031, LobbyView = 1031, Table = 2001, Room = 5001028;

    const float Frame = 1 / 60f;

    static readonly int[] _kinds = [1027, 2027, 3027, 4027, 5027];

    public static void Run()
    {
        var user = Directory.CreateTempSubdirectory("oxnyl");
        var settings = new Settings { UserFolder = user.FullName };
        var application = settings.CreateApplication();
        using (var servers = new Servers(settings, application, new ServerOptions { SkipsGuide = true, StoppedAt = DateTimeOffset.Now }))
        using (var world = new World(application, new EmptyDrawingDevice { Size = new Vector2(1920, 1080) }, new ManualInputDevice()))
        using (var game = new Game(world, servers))
        {
            var server = servers.Local!.World;
            var pond = EnterEmptyTable(world, server);
            foreach (int count in (ReadOnlySpan<int>)[0, 60, 240])
            {
                lock (server.Sync)
                {
                    for (int i = pond.Fish.Count; i < count; i++)
                    {
                        var course = new Course(Pond.Middle + new Vector2(i % 15 - 7, i % 7 - 3), i * 47, Leg.Arc(2, 360_000));
                        pond.Add(Species.Of(_kinds[i % _kinds.Length], Room, server.Tables), course, 1.5f);
                    }
                }
                Measure(world, server, 1500);
                var (time, bytes) = Measure(world, server, 1500);
                Console.WriteLine($"{NylFactoryMgr.monsterComponents.Count} fish: {time:F3} ms and {bytes:F1} bytes of garbage for a frame");
            }
        }
        user.Delete(recursive: true);
    }

    static Pond EnterEmptyTable(World world, GameWorld server)
    {
        RunUntil(() => NylUiMgr.Instance.GetViewActive(LoginView));
        var core = NylGameCore.Instance!;
        core.GetRegistered()!.QuickEnter!.Click();
        RunUntil(() => NylUiMgr.Instance.GetViewActive(LobbyView) && core.SceneMgr.IsLoadOver);
        lock (server.Sync)
        {
            server.Feature<TableGuests>().AreWelcome = false;
            server.Tables.Set(new Config_MonsterGroup { UID = Room, MemberConfig = new() { Unit = [] } });
        }
        core.SceneMgr.LoadSceneWithEnterCopy(Table, Room);
        RunUntil(() => core.SceneMgr is { IsLoadOver: true, CurSceneId: Table });
        lock (server.Sync)
            return server.Roles.Find(ZqNetWork.Gate.Instance.PlayerEntityID)!.Of<Angler>().Seat!.Table.Pond;

        void RunUntil(Func<bool> condition)
        {
            for (; !condition(); Thread.Sleep(1))
                world.RunFrame(Frame);
        }
    }

    public static (double Milliseconds, double Bytes) Measure(World world, GameWorld server, int frames)
    {
        long bytes = 0, ticks = 0;
        for (int i = 0; i < frames; i++)
        {
            server.Hurry(TimeSpan.FromSeconds(Frame));
            // The connection's threads get the messages across meanwhile.
            Thread.Sleep(4);
            bytes -= GC.GetAllocatedBytesForCurrentThread();
            ticks -= Stopwatch.GetTimestamp();
            world.RunFrame(Frame);
            ticks += Stopwatch.GetTimestamp();
            bytes += GC.GetAllocatedBytesForCurrentThread();
        }
        return (Stopwatch.GetElapsedTime(0, ticks).TotalMilliseconds / frames, (double)bytes / frames);
    }
}

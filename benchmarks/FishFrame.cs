using System.Diagnostics;
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Server;

namespace Oxnyl.Benchmarks;

/// <summary>
/// What a frame at a table costs without drawing it, by the number of fish. All swim in circles, so the server tells of each one's turns all the time; its
/// own work is not counted.
/// </summary>
static class FishFrame
{
    const int Table = 2001, Room = 5001028;

    static readonly int[] _kinds = [1027, 2027, 3027, 4027, 5027];

    public static void Run()
    {
        using var game = new RunningGame(new ServerOptions { SkipsGuide = true, StoppedAt = DateTimeOffset.Now });
        var server = game.Server;
        var pond = EnterEmptyTable(game);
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
            Measure(game, 1500);
            var (time, bytes) = Measure(game, 1500);
            Console.WriteLine($"{NylFactoryMgr.monsterComponents.Count} fish: {time:F3} ms and {bytes:F1} bytes of garbage for a frame");
        }
    }

    static Pond EnterEmptyTable(RunningGame game)
    {
        game.EnterLobby();
        var (core, server) = (NylGameCore.Instance!, game.Server);
        lock (server.Sync)
        {
            server.Feature<TableGuests>().AreWelcome = false;
            server.Tables.Set(new Config_MonsterGroup { UID = Room, MemberConfig = new() { Unit = [] } });
        }
        core.SceneMgr.LoadSceneWithEnterCopy(Table, Room);
        game.RunUntil(() => core.SceneMgr is { IsLoadOver: true, CurSceneId: Table });
        lock (server.Sync)
            return server.Roles.Find(ZqNetWork.Gate.Instance.PlayerEntityID)!.Of<Angler>().Seat!.Table.Pond;
    }

    public static (double Milliseconds, double Bytes) Measure(RunningGame game, int frames)
    {
        long bytes = 0, ticks = 0;
        for (int i = 0; i < frames; i++)
        {
            game.Server.Hurry(TimeSpan.FromSeconds(RunningGame.Frame));
            // The connection's threads get the messages across meanwhile.
            Thread.Sleep(4);
            bytes -= GC.GetAllocatedBytesForCurrentThread();
            ticks -= Stopwatch.GetTimestamp();
            game.RunFrame();
            ticks += Stopwatch.GetTimestamp();
            bytes += GC.GetAllocatedBytesForCurrentThread();
        }
        return (Stopwatch.GetElapsedTime(0, ticks).TotalMilliseconds / frames, (double)bytes / frames);
    }
}

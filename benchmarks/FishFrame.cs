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
    public static void Run()
    {
        using var game = new RunningGame(new ServerOptions { SkipsGuide = true, StoppedAt = DateTimeOffset.Now });
        var server = game.Server;
        var pond = game.EnterEmptyTable().Pond;
        foreach (int count in (ReadOnlySpan<int>)[0, 60, 240])
        {
            lock (server.Sync)
            {
                for (int i = pond.Fish.Count; i < count; i++)
                {
                    var course = new Course(Pond.Middle + new Vector2(i % 15 - 7, i % 7 - 3), i * 47, Leg.Arc(2, 360_000));
                    pond.Add(game.SmallFish(i), course, 1.5f);
                }
            }
            game.Measure(1500);
            var (time, bytes) = game.Measure(1500);
            Console.WriteLine($"{NylFactoryMgr.monsterComponents.Count} fish: {time:F3} ms and {bytes:F1} bytes of garbage for a frame");
        }
    }
}

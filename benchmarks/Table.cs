/*
 * Measures frames at a fishing table while four guns fire, first with fish that cannot be caught
 * and then with ordinary ones. Run seats three guests beside the player, turns on the player's own
 * automatic fire and calls Measure four times, a warm-up before each measurement. Before every
 * frame Play changes the server's side under its lock: it tops up the pond, fires for a guest and
 * moves the clock on. The frame then runs outside the lock and is timed alone.
 */
using System.Diagnostics;
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Server;

namespace Oxnyl.Benchmarks;

/// <summary>What a frame of the fishing table costs with 60 fish and four guns at full rate: while nothing is caught, and while fish are caught as in play.</summary>
static class Table
{
    const int FishCount = 60;
    /// <summary>
    /// Serves both as the hits a fish needs and as the mark by which Play finds such fish again.
    /// </summary>
    const int NeverCaught = 1_000_000_000;

    public static void Run(bool inWindow)
    {
        var options = new ServerOptions { SkipsGuide = true, StoppedAt = DateTimeOffset.Now, FirstGold = 100_000_000 };
        using var game = new RunningGame(options, inWindow, new Vector2(1280, 720));
        var table = SitDown(game);
        game.World.Application.FrameCap = 1000;
        NylLuaUtils.OnAutoAttack(true);
        Measure("warming up", game, table, 900, catches: false);
        Measure("nothing is caught", game, table, 1200, catches: false);
        // This warm-up also clears out the fish that cannot be caught, one a frame, so 600 frames
        // are ample for 60.
        Measure("warming up", game, table, 600, catches: true);
        Measure("fish are caught", game, table, 1200, catches: true);
    }

    static FishingTable SitDown(RunningGame game)
    {
        var (table, server) = (game.EnterEmptyTable(), game.Server);
        lock (server.Sync)
        {
            // Seat 0 is left out; the others get inhabitants of the same number, with gold enough
            // to keep firing.
            for (int number = 1; number < table.Seats.Length; number++)
            {
                var guest = server.Roles.Inhabitants[number];
                guest.Gold = 100_000_000;
                server.Feature<FishingRooms>().Sit(guest, table, number);
                table.Room.AddGuest(guest);
            }
            return table;
        }
    }

    /// <summary>At the speed of a screen, so that messages come as they do in play. Only the game's own frames are timed.</summary>
    static void Measure(string what, RunningGame game, FishingTable table, int count, bool catches)
    {
        var times = new double[count];
        long garbage = 0;
        for (int i = 0; i < count; i++)
        {
            lock (game.Server.Sync)
                Play(game, table, i, catches);
            long bytes = GC.GetAllocatedBytesForCurrentThread(), start = Stopwatch.GetTimestamp();
            game.RunFrame();
            times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            garbage += GC.GetAllocatedBytesForCurrentThread() - bytes;
            // Sleeps for what is left of a 60th of a second: after a 5 ms frame about 11.7 ms,
            // after one over 16.7 ms nothing.
            Thread.Sleep(TimeSpan.FromMilliseconds(Math.Max(0, RunningGame.Frame * 1000 - times[i])));
        }
        // Sorting puts the middle frame at count / 2, which a few slow frames hardly move, unlike
        // the average.
        Array.Sort(times);
        Console.WriteLine($"{what}: {times[count / 2]:F2} ms for the middle frame, {times.Average():F2} ms on average, {garbage / count} bytes of garbage a frame");
    }

    /// <summary>Keeps the pond full of fish that swim in circles, and lets the three others fire.</summary>
    static void Play(RunningGame game, FishingTable table, int frame, bool catches)
    {
        var server = game.Server;
        var (pond, chance, shooting) = (table.Pond, server.Chance, server.Feature<Shooting>());
        // The client is told of the death as well, because removing the fish from the pond is done
        // here by hand.
        if (catches && pond.Fish.FirstOrDefault(fish => fish.Species.Most == NeverCaught) is { } tough)
        {
            pond.Remove(tough);
            table.Room.Push(Q7GameMessage.MsgId.CcMonsterDeadSync, tough.End());
        }
        // Adds at most one fish a frame, so an empty pond needs 60 frames to fill, which the
        // warm-up covers.
        if (pond.Fish.Count < FishCount)
        {
            var species = game.SmallFish(chance.Next());
            var start = Pond.Middle + new Vector2(chance.Next(-6, 7), chance.Next(-3, 4));
            pond.Add(catches ? species : species with { Least = NeverCaught, Most = NeverCaught }, new Course(start, chance.Next(360), Leg.Arc(2, 36_000)), 1.2f);
        }
        if (frame % 4 == 0)
        {
            // The guests take turns: frames 0, 4, 8 and 12 fire from seats 1, 2, 3 and 1, so each
            // fires every twelfth frame, five times a second.
            var seat = table.Seats[1 + frame / 4 % 3]!;
            // An angle between -1 and 1 radian either side of straight up, turned into a direction
            // of length 1.
            var (sin, cos) = MathF.SinCos(chance.NextSingle() * 2 - 1);
            shooting.Fire(seat, new Q7GameMessage.CastSkillReq { SkillId = 1001, Direction = new(sin, cos, 0) });
            // A fish is hit at once, whatever the shot's direction. The pond is not empty here, as
            // the step above has topped it up.
            shooting.Hit(seat, pond.Fish[chance.Next(pond.Fish.Count)]);
        }
        server.Hurry(TimeSpan.FromSeconds(RunningGame.Frame));
    }
}

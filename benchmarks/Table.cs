using System.Diagnostics;
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Desktop;
using Oxnyl.Engine;
using Oxnyl.Server;
using World = Oxnyl.Engine.World;

namespace Oxnyl.Benchmarks;

/// <summary>What a frame of the fishing table costs with 60 fish and four guns at full rate: while nothing is caught, and while fish are caught as in play.</summary>
static class Table
{
    const int LoginView = 64031, LobbyView = 1031, Reef = 5001028, FishCount = 60;
    const int NeverCaught = 1_000_000_000;
    const float Frame = 1 / 60f;

    static readonly int[] _kinds = [1027, 2027, 3027, 4027, 5027];

    public static void Run(bool inWindow)
    {
        var user = Directory.CreateTempSubdirectory("oxnyl");
        var settings = new Settings { UserFolder = user.FullName };
        var application = settings.CreateApplication();
        using (var servers = new Servers(settings, application, new ServerOptions { SkipsGuide = true, StoppedAt = DateTimeOffset.Now, FirstGold = 100_000_000 }))
        using (var host = inWindow ? new WindowHost(application, "Oxnyl", settings.Width, settings.Height) : null)
        using (var world = host?.World ?? new World(application, new EmptyDrawingDevice { Size = new Vector2(1280, 720) }, new ManualInputDevice()))
        using (var game = new Game(world, servers))
        {
            Action<float> frame = host != null ? host.RunFrame : world.RunFrame;
            var server = servers.Local!.World;
            var table = SitDown(frame, server);
            application.FrameCap = 1000;
            NylLuaUtils.OnAutoAttack(true);
            Measure("warming up", frame, server, table, 900, catches: false);
            Measure("nothing is caught", frame, server, table, 1200, catches: false);
            Measure("warming up", frame, server, table, 600, catches: true);
            Measure("fish are caught", frame, server, table, 1200, catches: true);
        }
        user.Delete(recursive: true);
    }

    static FishingTable SitDown(Action<float> frame, GameWorld server)
    {
        RunUntil(frame, () => NylUiMgr.Instance.GetViewActive(LoginView));
        NylGameCore.Instance!.GetRegistered()!.QuickEnter!.Click();
        var scenes = NylGameCore.Instance.SceneMgr;
        RunUntil(frame, () => NylUiMgr.Instance.GetViewActive(LobbyView) && scenes.IsLoadOver);
        lock (server.Sync)
        {
            server.Feature<TableGuests>().AreWelcome = false;
            server.Tables.Set(new Config_MonsterGroup { UID = Reef, MemberConfig = new() { Unit = [] } });
        }
        scenes.LoadSceneWithEnterCopy(Config_CopyType.GetData(Reef)!.SceneID, Reef);
        RunUntil(frame, () => NylUiMgr.Instance.GetViewTransform(NylFishingScene.TableView)?.Object.GetComponentBelow<NylFishingGunAgent>() is { IsInit: true });
        lock (server.Sync)
        {
            var table = server.Feature<FishingRooms>().All.Single();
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
    static void Measure(string what, Action<float> frame, GameWorld server, FishingTable table, int count, bool catches)
    {
        var times = new double[count];
        long garbage = 0;
        for (int i = 0; i < count; i++)
        {
            lock (server.Sync)
                Play(server, table, i, catches);
            long bytes = GC.GetAllocatedBytesForCurrentThread(), start = Stopwatch.GetTimestamp();
            frame(Frame);
            times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            garbage += GC.GetAllocatedBytesForCurrentThread() - bytes;
            Thread.Sleep(TimeSpan.FromMilliseconds(Math.Max(0, Frame * 1000 - times[i])));
        }
        Array.Sort(times);
        Console.WriteLine($"{what}: {times[count / 2]:F2} ms for the middle frame, {times.Average():F2} ms on average, {garbage / count} bytes of garbage a frame");
    }

    /// <summary>Keeps the pond full of fish that swim in circles, and lets the three others fire.</summary>
    static void Play(GameWorld server, FishingTable table, int frame, bool catches)
    {
        var (pond, chance, shooting) = (table.Pond, server.Chance, server.Feature<Shooting>());
        if (catches && pond.Fish.FirstOrDefault(fish => fish.Species.Most == NeverCaught) is { } tough)
        {
            pond.Remove(tough);
            table.Room.Push(Q7GameMessage.MsgId.CcMonsterDeadSync, tough.End());
        }
        if (pond.Fish.Count < FishCount)
        {
            var species = Species.Of(_kinds[chance.Next(_kinds.Length)], Reef, server.Tables);
            var start = Pond.Middle + new Vector2(chance.Next(-6, 7), chance.Next(-3, 4));
            pond.Add(catches ? species : species with { Least = NeverCaught, Most = NeverCaught }, new Course(start, chance.Next(360), Leg.Arc(2, 36_000)), 1.2f);
        }
        if (frame % 4 == 0)
        {
            var seat = table.Seats[1 + frame / 4 % 3]!;
            var (sin, cos) = MathF.SinCos(chance.NextSingle() * 2 - 1);
            shooting.Fire(seat, new Q7GameMessage.CastSkillReq { SkillId = 1001, Direction = new(sin, cos, 0) });
            shooting.Hit(seat, pond.Fish[chance.Next(pond.Fish.Count)]);
        }
        server.Hurry(TimeSpan.FromSeconds(Frame));
    }

    static void RunUntil(Action<float> frame, Func<bool> condition)
    {
        while (!condition())
        {
            frame(Frame);
            Thread.Sleep(5);
        }
    }
}

using System.Diagnostics;
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Desktop;
using Oxnyl.Engine;
using Oxnyl.Server;
using Q7GameMessage;
using World = Oxnyl.Engine.World;

namespace Oxnyl.Benchmarks;

/// <summary>What a frame of the lobby with the open chat costs, and what the game holds, before and after 10,000 lines.</summary>
static class ChatFlood
{
    const int LoginView = 64031, ChatBar = 340031, ChatView = 341031;

    public static void Run()
    {
        var user = Directory.CreateTempSubdirectory("oxnyl");
        var settings = new Settings { UserFolder = user.FullName };
        var application = settings.CreateApplication();
        using (var servers = new Servers(settings, application, new ServerOptions { SkipsGuide = true }))
        using (var world = new World(application, new EmptyDrawingDevice { Size = new Vector2(1920, 1080) }, new ManualInputDevice()))
        using (var game = new Game(world, servers))
        {
            RunUntil(world, () => NylUiMgr.Instance.GetViewActive(LoginView));
            NylGameCore.Instance!.GetRegistered()!.QuickEnter!.Click();
            RunUntil(world, () => NylUiMgr.Instance.GetViewActive(ChatBar));
            NylUiMgr.Instance.Show(ChatView);
            RunUntil(world, () => NylUiMgr.Instance.GetViewActive(ChatView));
            // The first lines fill the screen, the channel and the pool.
            foreach (int count in (int[])[1000, 10_000, 10_000])
            {
                double busy = Flood(world, servers.Local!.World, count);
                Console.WriteLine($"{count} lines more, ten a frame at {busy:F2} ms: then {FrameTime(world):F3} ms a frame, {Memory()}");
            }
        }
        user.Delete(recursive: true);
    }

    static double Flood(World world, GameWorld server, int count)
    {
        int heard = 0, frames = 0;
        var time = TimeSpan.Zero;
        NylEventTrigger.AddListener(EventTriggerType.ReceiveChatMessage, Count);
        for (int sent = 0; heard < count; frames++)
        {
            lock (server.Sync)
            {
                for (int i = 0; i < 10 && sent < count && sent < heard + 100; i++, sent++)
                    server.Feature<ChatChannels>().Say(server.Roles.Inhabitants[i % 6], ZqChatChannelType.World, new() { Text = $"Catch {sent}! [3]" });
            }
            long start = Stopwatch.GetTimestamp();
            world.RunFrame(1 / 60f);
            time += Stopwatch.GetElapsedTime(start);
            Thread.Sleep(16);
        }
        NylEventTrigger.RemoveEvent(EventTriggerType.ReceiveChatMessage, Count);
        return time.TotalMilliseconds / frames;

        void Count(object?[] line) => heard++;
    }

    /// <summary>The median, which other programs on the machine do not move.</summary>
    static double FrameTime(World world) => Enumerable.Range(0, 2001).Select(_ =>
    {
        long start = Stopwatch.GetTimestamp();
        world.RunFrame(1 / 60f);
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }).Order().ElementAt(1000);

    static string Memory()
    {
        NylLuaMgr.Instance.OnFullLuaGc();
        return $"{GC.GetTotalMemory(forceFullCollection: true) / 1024} KB in the game, {NylLuaMgr.Instance.GetMemroy} KB in the scripts";
    }

    static void RunUntil(World world, Func<bool> condition)
    {
        for (; !condition(); Thread.Sleep(1))
            world.RunFrame(1 / 60f);
    }
}

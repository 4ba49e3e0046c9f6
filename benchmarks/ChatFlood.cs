/*
 * Floods an open chat view with world channel lines and prints, after each of three rounds, what
 * frames cost and how much memory is held. Run opens the view once and keeps it open, so the
 * second and third rounds show whether cost still grows after the first has filled things up.
 * Flood sends under the server's lock and counts arrivals through an event, then FrameTime and
 * Memory measure the game at rest.
 */
using System.Diagnostics;
using Oxnyl.Client;
using Oxnyl.Server;
using Q7GameMessage;

namespace Oxnyl.Benchmarks;

/// <summary>What a frame of the lobby with the open chat costs, and what the game holds, before and after 10,000 lines.</summary>
static class ChatFlood
{
    const int ChatBar = 340031, ChatView = 341031;

    public static void Run()
    {
        using var game = new RunningGame(new ServerOptions { SkipsGuide = true });
        game.EnterLobby();
        game.RunUntil(() => NylUiMgr.Instance.GetViewActive(ChatBar));
        NylUiMgr.Instance.Show(ChatView);
        game.RunUntil(() => NylUiMgr.Instance.GetViewActive(ChatView));
        // The first lines fill the screen, the channel and the pool.
        foreach (int count in (int[])[1000, 10_000, 10_000])
        {
            // Flood returns only after its lines were heard, so the frame time and memory below
            // are read with none of them under way.
            double busy = Flood(game, count);
            Console.WriteLine($"{count} lines more, ten a frame at {busy:F2} ms: then {FrameTime(game):F3} ms a frame, {Memory()}");
        }
    }

    static double Flood(RunningGame game, int count)
    {
        var server = game.Server;
        int heard = 0, frames = 0;
        var time = TimeSpan.Zero;
        NylEventTrigger.AddListener(EventTriggerType.ReceiveChatMessage, Count);
        for (int sent = 0; heard < count; frames++)
        {
            lock (server.Sync)
            {
                // Lines go out at most ten a frame and never more than 100 ahead of those heard:
                // with 250 heard, sending stops at 350 until more arrive.
                for (int i = 0; i < 10 && sent < count && sent < heard + 100; i++, sent++)
                    server.Feature<ChatChannels>().Say(server.Roles.Inhabitants[i % 6], ZqChatChannelType.World, new() { Text = $"Catch {sent}! [3]" });
            }
            long start = Stopwatch.GetTimestamp();
            game.RunFrame();
            time += Stopwatch.GetElapsedTime(start);
            Thread.Sleep(16);
        }
        // A listener left behind would go on counting into this finished round.
        NylEventTrigger.RemoveEvent(EventTriggerType.ReceiveChatMessage, Count);
        return time.TotalMilliseconds / frames;

        void Count(object?[] line) => heard++;
    }

    /// <summary>The median, which other programs on the machine do not move.</summary>
    static double FrameTime(RunningGame game) => Enumerable.Range(0, 2001).Select(_ =>
    {
        long start = Stopwatch.GetTimestamp();
        game.RunFrame();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }).Order().ElementAt(1000);

    static string Memory()
    {
        // Scripts are collected first, so managed objects that only they held can go in the forced
        // collection after it.
        NylLuaMgr.Instance.OnFullLuaGc();
        return $"{GC.GetTotalMemory(forceFullCollection: true) / 1024} KB in the game, {NylLuaMgr.Instance.GetMemroy} KB in the scripts";
    }
}

using System.Diagnostics;
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Server;

namespace Oxnyl.Benchmarks;

/// <summary>
/// From the click on the login screen to the lobby, at the speed of a screen, and what a frame of the lobby costs, and the way on to the first fish: in
/// a window, or without drawing it.
/// </summary>
static class Lobby
{
    const int Welcome = 270001;

    /// <param name="isGuided">The guide's first tip waits in the lobby.</param>
    public static void Run(bool inWindow, bool isGuided = false)
    {
        using var game = new RunningGame(new ServerOptions { SkipsGuide = !isGuided }, inWindow);
        RunAtScreenSpeed(game, () => NylUiMgr.Instance.GetViewActive(RunningGame.LoginView));
        long start = Stopwatch.GetTimestamp();
        NylGameCore.Instance!.GetRegistered()!.QuickEnter!.Click();
        var loading = game.World.Scenes.FindObject("Game/Canvas/Loading/EnterLoadingPanel")!.GetComponent<Group>()!;
        RunAtScreenSpeed(game, () => NylUiMgr.Instance.GetViewActive(RunningGame.LobbyView) && loading.Alpha == 0);
        Console.WriteLine($"{Stopwatch.GetElapsedTime(start).TotalMilliseconds:F0} ms from the click to the lobby");
        game.World.Application.FrameCap = 1000;
        if (isGuided)
            WaitWithTip(game);
        MeasureFrames(game, 300);
        MeasureFrames(game, inWindow ? 300 : 3000);
        if (!isGuided)
            Play(game, loading);
    }

    static void Play(RunningGame game, Group loading)
    {
        long start = Stopwatch.GetTimestamp();
        NylUiMgr.Instance.GetViewTransform(RunningGame.LobbyView)!.Find("Rooms/Room1")!.Object.GetComponent<Button>()!.Click();
        RunAtScreenSpeed(game, () => loading.Alpha == 0 && NylFactoryMgr.monsterComponents.Exists(fish => fish.isRest));
        Console.WriteLine($"{Stopwatch.GetElapsedTime(start).TotalMilliseconds:F0} ms from PLAY to the first fish");
    }

    /// <summary>The tip has been typed, and its hand taps. The tour's script would move on after a while.</summary>
    static void WaitWithTip(RunningGame game)
    {
        var guides = NylGameCore.Instance!.GuideMgr;
        NylEventTrigger.ClearEvent(EventTriggerType.BeginGuide);
        guides.OnAutoComplete(Welcome);
        RunAtScreenSpeed(game, () => guides.GetGuideData(guides.TipsData!.Guide)?.Gestures != null);
    }

    static void MeasureFrames(RunningGame game, int count)
    {
        long bytes = GC.GetAllocatedBytesForCurrentThread(), start = Stopwatch.GetTimestamp();
        for (int i = 0; i < count; i++)
            game.RunFrame();
        double time = Stopwatch.GetElapsedTime(start).TotalMilliseconds / count;
        Console.WriteLine($"{time:F3} ms and {(GC.GetAllocatedBytesForCurrentThread() - bytes) / count} bytes of garbage for a frame, over {count} frames");
    }

    static void RunAtScreenSpeed(RunningGame game, Func<bool> condition)
    {
        while (!condition())
        {
            long start = Stopwatch.GetTimestamp();
            game.RunFrame();
            Thread.Sleep(TimeSpan.FromSeconds(Math.Max(0, RunningGame.Frame - Stopwatch.GetElapsedTime(start).TotalSeconds)));
        }
    }
}

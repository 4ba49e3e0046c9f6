using System.Diagnostics;
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Desktop;
using Oxnyl.Engine;
using Oxnyl.Server;

namespace Oxnyl.Benchmarks;

/// <summary>
/// From the click on the login screen to the lobby, at the speed of a screen, and what a frame of the lobby costs, and the way on to the first fish: in
/// a window, or without drawing it.
/// </summary>
static class Lobby
{
    const int LoginView = 64031, LobbyView = 1031, Welcome = 270001;

    const double Frame = 1 / 60.0;

    /// <param name="isGuided">The guide's first tip waits in the lobby.</param>
    public static void Run(bool inWindow, bool isGuided = false)
    {
        var user = Directory.CreateTempSubdirectory("oxnyl");
        var settings = new Settings { UserFolder = user.FullName };
        var application = settings.CreateApplication();
        using (var servers = new Servers(settings, application, new ServerOptions { SkipsGuide = !isGuided }))
        using (var host = inWindow ? new WindowHost(application, "Oxnyl", settings.Width, settings.Height) : null)
        using (var world = host?.World ?? new World(application, new EmptyDrawingDevice { Size = new Vector2(1920, 1080) }, new ManualInputDevice()))
        using (var game = new Game(world, servers))
        {
            Action<float> frame = host != null ? host.RunFrame : world.RunFrame;
            RunUntil(frame, () => NylUiMgr.Instance.GetViewActive(LoginView));
            long start = Stopwatch.GetTimestamp();
            NylGameCore.Instance!.GetRegistered()!.QuickEnter!.Click();
            var loading = world.Scenes.FindObject("Game/Canvas/Loading/EnterLoadingPanel")!.GetComponent<Group>()!;
            RunUntil(frame, () => NylUiMgr.Instance.GetViewActive(LobbyView) && loading.Alpha == 0);
            Console.WriteLine($"{Stopwatch.GetElapsedTime(start).TotalMilliseconds:F0} ms from the click to the lobby");
            application.FrameCap = 1000;
            if (isGuided)
                WaitWithTip(frame);
            MeasureFrames(frame, 300);
            MeasureFrames(frame, inWindow ? 300 : 3000);
            if (!isGuided)
                Play(frame, loading);
        }
        user.Delete(recursive: true);
    }

    static void Play(Action<float> frame, Group loading)
    {
        long start = Stopwatch.GetTimestamp();
        NylUiMgr.Instance.GetViewTransform(LobbyView)!.Find("Rooms/Room1")!.Object.GetComponent<Button>()!.Click();
        RunUntil(frame, () => loading.Alpha == 0 && NylFactoryMgr.monsterComponents.Exists(fish => fish.isRest));
        Console.WriteLine($"{Stopwatch.GetElapsedTime(start).TotalMilliseconds:F0} ms from PLAY to the first fish");
    }

    /// <summary>The tip has been typed, and its hand taps. The tour's script would move on after a while.</summary>
    static void WaitWithTip(Action<float> frame)
    {
        var guides = NylGameCore.Instance!.GuideMgr;
        NylEventTrigger.ClearEvent(EventTriggerType.BeginGuide);
        guides.OnAutoComplete(Welcome);
        RunUntil(frame, () => guides.GetGuideData(guides.TipsData!.Guide)?.Gestures != null);
    }

    static void MeasureFrames(Action<float> frame, int count)
    {
        long bytes = GC.GetAllocatedBytesForCurrentThread(), start = Stopwatch.GetTimestamp();
        for (int i = 0; i < count; i++)
            frame((float)Frame);
        double time = Stopwatch.GetElapsedTime(start).TotalMilliseconds / count;
        Console.WriteLine($"{time:F3} ms and {(GC.GetAllocatedBytesForCurrentThread() - bytes) / count} bytes of garbage for a frame, over {count} frames");
    }

    static void RunUntil(Action<float> frame, Func<bool> condition)
    {
        while (!condition())
        {
            long start = Stopwatch.GetTimestamp();
            frame((float)Frame);
            Thread.Sleep(TimeSpan.FromSeconds(Math.Max(0, Frame - Stopwatch.GetElapsedTime(start).TotalSeconds)));
        }
    }
}

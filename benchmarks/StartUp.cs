using System.Diagnostics;
using Oxnyl.Client;
using Oxnyl.Desktop;
using Oxnyl.Engine;

namespace Oxnyl.Benchmarks;

/// <summary>
/// From the start of the program to the login view, with the servers inside. Each frame counts as a long one to the game, so that the pauses which the
/// launcher makes on purpose pass at once. A program starts only once: run it several times.
/// </summary>
static class StartUp
{
    public static void Run()
    {
        var user = Directory.CreateTempSubdirectory("oxnyl");
        var settings = new Settings { UserFolder = user.FullName };
        var application = settings.CreateApplication();
        var starting = Task.Run(() => new Servers(settings, application));
        using (var host = new WindowHost(application, "Oxnyl", settings.Width, settings.Height))
        {
            Tell("window");
            using var servers = starting.GetAwaiter().GetResult();
            using var game = new Game(host.World, servers);
            Tell("first scene");
            while (!NylUiMgr.Instance.GetViewActive(RunningGame.LoginView))
                host.RunFrame(0.25f);
            Tell("login view");
            Console.WriteLine($"{Process.GetCurrentProcess().WorkingSet64 >> 20} MB");
            const int frames = 300;
            RunFrames(host, frames);
            long before = GC.GetAllocatedBytesForCurrentThread();
            RunFrames(host, frames);
            Console.WriteLine($"{(GC.GetAllocatedBytesForCurrentThread() - before) / frames} bytes of garbage in a standing frame");
        }
        user.Delete(recursive: true);
    }

    static void RunFrames(WindowHost host, int count)
    {
        for (int i = 0; i < count; i++)
            host.RunFrame(1 / 60f);
    }

    static void Tell(string what) => Console.WriteLine($"{(DateTime.Now - Process.GetCurrentProcess().StartTime).TotalMilliseconds,6:F0} ms: {what}");
}

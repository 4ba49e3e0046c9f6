using System.Diagnostics;
using System.Numerics;
using System.Runtime.CompilerServices;
using Oxnyl.Client;
using Oxnyl.Desktop;
using Oxnyl.Engine;
using Oxnyl.Server;
using Xunit;
using World = Oxnyl.Engine.World;

namespace Oxnyl.Tests;

/// <summary>
/// The whole game with a server of its own, in a world without a window. Frames are a sixtieth of a second long to the game, and pass some fifteen times
/// as fast.
/// </summary>
public sealed class ClientFixture : IDisposable
{
    readonly Action<LogLevel, string> _output = Log.Output;
    readonly Servers? _servers;
    readonly Game? _game;

    /// <param name="userFolder">The player's files, when they come from an earlier start.</param>
    public ClientFixture(Settings? settings = null, string? userFolder = null, ServerOptions? server = null, Action<ZqGameHeadCode>? change = null)
    {
        Log.Output = (level, text) => Lines.Add($"{level}: {text}");
        UserFolder = userFolder ?? Path.Combine(Path.GetTempPath(), "oxnyl", Path.GetRandomFileName());
        World = new World(new Application(Path.Combine(AppContext.BaseDirectory, "Data"), UserFolder, UserFolder), new EmptyDrawingDevice { Size = new Vector2(1920, 1080) }, Input);
        try
        {
            _servers = new Servers(settings ?? new Settings(), World.Application, server);
            change?.Invoke(_servers.Record);
            _game = new Game(World, _servers);
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    public World World { get; }

    public ManualInputDevice Input { get; } = new();

    public LocalServer Server => _servers!.Local!;

    public string UserFolder { get; }

    /// <summary>What the engine's log has said.</summary>
    public List<string> Lines { get; } = [];

    /// <summary>Runs frames until the condition holds; fails after some seconds.</summary>
    public void RunUntil(Func<bool> condition, double limit = 10, [CallerArgumentExpression(nameof(condition))] string what = "")
    {
        long start = Stopwatch.GetTimestamp();
        while (!condition())
        {
            if (Stopwatch.GetElapsedTime(start).TotalSeconds > limit)
                Assert.Fail($"After {limit} s still not: {what}\n{TextOf("Start/Status")}\n{string.Join('\n', Lines)}");
            RunFrame();
        }
    }

    /// <summary>The pause lets the other threads get on.</summary>
    public void RunFrame()
    {
        World.RunFrame(1 / 60f);
        Thread.Sleep(1);
    }

    /// <summary>The shown text of an active object, by its path.</summary>
    public string TextOf(string path) => World.Scenes.FindObject(path)?.GetComponent<Text>()?.Content ?? "";

    /// <summary>The launcher has made way for the login scene.</summary>
    public void RunToLogin() => RunUntil(() => World.Scenes.FindObject("Start")?.GetComponent<Group>() is { Alpha: 0 });

    public void Dispose()
    {
        World.Dispose();
        // The next test's client is another player.
        ZqNetWork.Gate.Instance.Reset();
        _game?.Dispose();
        _servers?.Dispose();
        (Log.Output, Log.Filter) = (_output, LogLevel.Info);
    }
}

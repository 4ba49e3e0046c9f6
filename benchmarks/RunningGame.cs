using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Desktop;
using Oxnyl.Engine;
using Oxnyl.Server;
using World = Oxnyl.Engine.World;

namespace Oxnyl.Benchmarks;

/// <summary>The game of a new player with its own servers: in a window, or without drawing.</summary>
sealed class RunningGame : IDisposable
{
    public const int LoginView = 64031, LobbyView = 1031;

    public const float Frame = 1 / 60f;

    readonly DirectoryInfo _user = Directory.CreateTempSubdirectory("oxnyl");
    readonly Servers _servers;
    readonly WindowHost? _host;
    readonly Game _game;

    /// <param name="size">Of the screen that is not drawn.</param>
    public RunningGame(ServerOptions options, bool inWindow = false, Vector2? size = null)
    {
        var settings = new Settings { UserFolder = _user.FullName };
        var application = settings.CreateApplication();
        _servers = new Servers(settings, application, options);
        _host = inWindow ? new WindowHost(application, "Oxnyl", settings.Width, settings.Height) : null;
        World = _host?.World ?? new World(application, new EmptyDrawingDevice { Size = size ?? new Vector2(1920, 1080) }, new ManualInputDevice());
        _game = new Game(World, _servers);
    }

    public World World { get; }

    public GameWorld Server => _servers.Local!.World;

    public void RunFrame()
    {
        if (_host != null)
            _host.RunFrame(Frame);
        else
            World.RunFrame(Frame);
    }

    public void RunUntil(Func<bool> condition)
    {
        for (; !condition(); Thread.Sleep(1))
            RunFrame();
    }

    public void EnterLobby()
    {
        RunUntil(() => NylUiMgr.Instance.GetViewActive(LoginView));
        var core = NylGameCore.Instance!;
        core.GetRegistered()!.QuickEnter!.Click();
        RunUntil(() => NylUiMgr.Instance.GetViewActive(LobbyView) && core.SceneMgr.IsLoadOver);
    }

    public void Dispose()
    {
        _game.Dispose();
        World.Dispose();
        _host?.Dispose();
        _servers.Dispose();
        _user.Delete(recursive: true);
    }
}

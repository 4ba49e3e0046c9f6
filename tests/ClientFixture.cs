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
public sealed partial class ClientFixture : IDisposable
{
    readonly Action<LogLevel, string> _output = Log.Output;
    readonly Servers? _servers;
    readonly Game? _game;
    readonly WindowHost? _host;
    ServerLine? _line;

    /// <param name="userFolder">The player's files, when they come from an earlier start.</param>
    /// <param name="settings">What the program is started with.</param>
    /// <param name="server">What its server is started with.</param>
    /// <param name="change">Changes the boot record.</param>
    /// <param name="isSeen">In a window of the settings' size.</param>
    /// <param name="isGuided">The player meets the guide, as a real one does. Otherwise he counts as having finished it.</param>
    public ClientFixture(
        Settings? settings = null, string? userFolder = null, ServerOptions? server = null, Action<ZqGameHeadCode>? change = null, bool isSeen = false,
        bool isGuided = false)
    {
        Log.Output = (level, text) => Lines.Add($"{level}: {text}");
        UserFolder = userFolder ?? Path.Combine(Path.GetTempPath(), "oxnyl", Path.GetRandomFileName());
        settings ??= new Settings();
        var application = new Application(Path.Combine(AppContext.BaseDirectory, "Data"), UserFolder, UserFolder);
        _host = isSeen ? new WindowHost(application, "Oxnyl", settings.Width, settings.Height, Input) : null;
        World = _host?.World ?? new World(application, new EmptyDrawingDevice { Size = new Vector2(1920, 1080) }, Input);
        try
        {
            _servers = new Servers(settings, application, (server ?? new ServerOptions()) with { SkipsGuide = !isGuided });
            change?.Invoke(_servers.Record);
            _game = new Game(World, _servers);
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    /// <summary>The player as his client knows him.</summary>
    public static ZqNetWork.Avatar Self => ZqNetWork.Gate.Instance.PlayerAvatar!;

    public World World { get; }

    /// <summary>How long a frame in the window is to the game.</summary>
    public float FrameSeconds { get; init; } = 1 / 30f;

    public ManualInputDevice Input { get; } = new();

    /// <summary>The errors among the log's lines.</summary>
    public List<string> Errors => Lines.FindAll(line => line.StartsWith(nameof(LogLevel.Error)) || line.StartsWith(nameof(LogLevel.Exception)));

    public LocalServer Server => _servers!.Local!;

    public string UserFolder { get; }

    /// <summary>What the engine's log has said.</summary>
    public List<string> Lines { get; } = [];

    /// <summary>Runs frames until the condition holds; fails when it never does.</summary>
    public void RunUntil(Func<bool> condition, [CallerArgumentExpression(nameof(condition))] string what = "") =>
        Wait.Until(condition, Advance, what, () => $"On the screen: {Seen()}\n{string.Join('\n', Lines)}");

    /// <summary>The pause lets the other threads get on.</summary>
    public void RunFrame()
    {
        Advance();
        Thread.Sleep(1);
    }

    public void RunFrames(int count)
    {
        for (int i = 0; i < count; i++)
            RunFrame();
    }

    /// <summary>Runs frames for so long by the game's clock.</summary>
    public void Run(double seconds)
    {
        for (double end = World.Time.Now + seconds - 0.001; World.Time.Now < end;)
            RunFrame();
    }

    /// <summary>From the login screen into the lobby, as a player goes.</summary>
    public void EnterLobby()
    {
        Await(LoginView);
        Click(World.Scenes.FindObject("Canvas/Registered/Quick")!);
        Await(Lobby);
        // The lobby opens with the first message about the room; the player's money and the other players follow.
        AwaitAnswers();
    }

    /// <summary>Until all is handled that the server has been asked so far: it answers in order.</summary>
    public void AwaitAnswers()
    {
        // The game asks for much by itself, so only an answer with its own mark is the one to this question.
        using var echo = new HeardEvents(ZqNetWork.EntityEventType.TestRtt);
        long sent = DateTime.UtcNow.Ticks;
        ZqNetWork.Gate.Instance.ClientRtt(sent);
        RunUntil(() => echo.Events.Contains($"TestRtt {sent}"));
    }

    /// <summary>Does something on the server with the role that plays here.</summary>
    public void OnServer(Action<Oxnyl.Server.GameWorld, Oxnyl.Server.Role> action)
    {
        lock (Server.World.Sync)
            action(Server.World, Server.World.Roles.Find(ZqNetWork.Gate.Instance.PlayerEntityID)!);
    }

    /// <summary>From the next login on, the way to the server leads over a line that is the test's to slow down, stall and cut.</summary>
    public ServerLine LayLine()
    {
        RunToLogin();
        _line = new ServerLine(Server.LoginPort);
        NylConfigProvider.Dict.GetConf("ServerPort")!.Chs = _line.Port.ToString();
        return _line;
    }

    /// <summary>Cuts all connections. It waits without awaiting: the game must stay on its thread.</summary>
    public void StopServer() => Server.DisposeAsync().AsTask().Wait();

    /// <summary>Keeps what the window shows in the folder "build/pictures", to be looked at.</summary>
    public static void KeepPicture(string name)
    {
        string path = Path.Combine(PictureFolder(), name + ".png");
        WindowHost.SavePicture(path);
        // A picture in which nothing was drawn packs to next to nothing.
        Assert.True(new FileInfo(path).Length > 100_000, $"{path} shows nothing");
    }

    public static void ForgetPictures(string pattern) => Array.ForEach(Directory.GetFiles(PictureFolder(), pattern), File.Delete);

    /// <summary>The shown text of an active object, by its path.</summary>
    public string TextOf(string path) => World.Scenes.FindObject(path)?.GetComponent<Text>()?.Content ?? "";

    /// <summary>The launcher has made way for the login scene.</summary>
    public void RunToLogin() => RunUntil(() => World.Scenes.FindObject("Start")?.GetComponent<Group>() is { Alpha: 0 });

    public void Dispose()
    {
        if (_host != null)
            _host.Dispose();
        else
            World.Dispose();
        // The next test's client is another player.
        ZqNetWork.Gate.Instance.Reset();
        _game?.Dispose();
        _line?.Dispose();
        _servers?.Dispose();
        (Log.Output, Log.Filter) = (_output, LogLevel.Info);
    }

    void Advance()
    {
        // For work begun on its own context xunit waits at a test's end, and then disposes the game on another thread than the scripts'.
        SynchronizationContext.SetSynchronizationContext(null);
        if (_host != null)
            _host.RunFrame(FrameSeconds);
        else
            World.RunFrame(1 / 60f);
    }

    static string PictureFolder([CallerFilePath] string source = "") =>
        Directory.CreateDirectory(Path.Combine(Path.GetDirectoryName(source)!, "..", "build", "pictures")).FullName;
}

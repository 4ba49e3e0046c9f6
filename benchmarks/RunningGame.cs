/*
 * Hosts a complete game with its servers in one process and drives it frame by frame for the other
 * benchmarks. The constructor builds settings, servers, world and game in that order around a
 * temporary user folder, which Dispose removes. Callers move the game on with RunFrame or
 * RunUntil, reach a place with EnterLobby or EnterEmptyTable, and then time frames with Measure.
 * Server state is touched under Server.Sync, since the servers work beside the game's thread.
 */
using System.Diagnostics;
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

    const int Reef = 5001028;

    /// <summary>
    /// SmallFish goes round these by remainder, so number 7 gives 3027; a negative number would
    /// fall outside the array.
    /// </summary>
    static readonly int[] _smallFish = [1027, 2027, 3027, 4027, 5027];

    /// <summary>
    /// A fresh folder for each run, so nothing saved by an earlier one makes the player a known
    /// one.
    /// </summary>
    readonly DirectoryInfo _user = Directory.CreateTempSubdirectory("oxnyl");
    readonly Servers _servers;
    readonly WindowHost? _host;
    readonly Game _game;

    /// <param name="size">Of the screen that is not drawn.</param>
    public RunningGame(ServerOptions options, bool inWindow = false, Vector2? size = null)
    {
        var settings = Settings.Read([$"--userFolder={_user.FullName}"]);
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

    /// <summary>
    /// Tests before the first frame, so a condition that already holds costs none. There is no time
    /// limit: one that never comes true hangs the benchmark. The short sleep gives other threads
    /// time to deliver what is awaited.
    /// </summary>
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
        // The view may be active before the scene has finished loading, so both are awaited.
        RunUntil(() => NylUiMgr.Instance.GetViewActive(LobbyView) && core.SceneMgr.IsLoadOver);
    }

    /// <summary>From the login to a table to which neither fish nor guests come by themselves.</summary>
    public FishingTable EnterEmptyTable()
    {
        EnterLobby();
        lock (Server.Sync)
        {
            // Guests and fish are switched off before the scene is entered, so the table starts
            // out empty.
            Server.Feature<TableGuests>().AreWelcome = false;
            Server.Tables.Set(new Config_MonsterGroup { UID = Reef, MemberConfig = new() { Unit = [] } });
        }
        NylGameCore.Instance!.SceneMgr.LoadSceneWithEnterCopy(Config_CopyType.GetData(Reef)!.SceneID, Reef);
        // While the view or its gun is missing the pattern is false, and the wait goes on.
        RunUntil(() => NylUiMgr.Instance.GetViewTransform(NylFishingScene.TableView)?.Object.GetComponentBelow<NylFishingGunAgent>() is { IsInit: true });
        lock (Server.Sync)
            return Server.Feature<FishingRooms>().All.Single();
    }

    /// <summary>The small kinds of that table, in turns.</summary>
    public Species SmallFish(int number) => Species.Of(_smallFish[number % _smallFish.Length], Reef, Server.Tables);

    /// <summary>What a frame costs on average, while the server's clock goes along.</summary>
    public (double Milliseconds, double Bytes) Measure(int frames)
    {
        // Each frame subtracts the readings before it and adds those after it, so only RunFrame
        // counts, not Hurry or the sleep. A frame from tick 500 to 530 adds -500 + 530 = 30.
        long bytes = 0, ticks = 0;
        for (int i = 0; i < frames; i++)
        {
            Server.Hurry(TimeSpan.FromSeconds(Frame));
            // The connection's threads get the messages across meanwhile.
            Thread.Sleep(4);
            bytes -= GC.GetAllocatedBytesForCurrentThread();
            ticks -= Stopwatch.GetTimestamp();
            RunFrame();
            ticks += Stopwatch.GetTimestamp();
            bytes += GC.GetAllocatedBytesForCurrentThread();
        }
        return (Stopwatch.GetElapsedTime(0, ticks).TotalMilliseconds / frames, (double)bytes / frames);
    }

    /// <summary>
    /// Users go before what they use: the game before its world and servers, and the folder when
    /// nothing runs in it any more.
    /// </summary>
    public void Dispose()
    {
        _game.Dispose();
        World.Dispose();
        _host?.Dispose();
        _servers.Dispose();
        _user.Delete(recursive: true);
    }
}

/*
 * Builds the world, its two listeners and the web service, and drives them with one repeating tick
 * until disposal. A client meets the login listener first and then the gate, each connection being
 * run with the peer that its service returns. Ticks go through the same Turns object that the
 * connections get, and hold World.Sync, the lock under which the gate handles messages.
 */
using System.Diagnostics;

namespace Oxnyl.Server;

/// <summary>The game's servers for one machine, in one program: login, gate, base and cell. Reachable from this machine only.</summary>
public sealed class LocalServer : IAsyncDisposable
{
    internal static readonly TimeSpan TickTime = TimeSpan.FromMilliseconds(100);

    readonly CancellationTokenSource _stop = new();
    readonly Turns _turns = new();
    readonly GateService _gateService;
    readonly Listener _login, _gate;
    readonly Task _ticking;

    LocalServer(ServerOptions options)
    {
        World = new GameWorld(options);
        _gateService = new GateService(World);
        // The gate takes any free port and must listen before the login service is made, which is
        // given the port number.
        _gate = Listen(0, _gateService.Welcome);
        _login = Listen(options.LoginPort, new LoginService(World, _gate.Port).Welcome);
        Web = new WebService(options.Web, options.Log);
        // Comes last, because Tick runs at once up to its first wait and then uses the world and
        // the gate service.
        _ticking = Tick();
    }

    public GameWorld World { get; }

    public WebService Web { get; }

    /// <summary>Where clients log in.</summary>
    public int LoginPort => _login.Port;

    /// <summary>Starts to listen. With the port 0 any free one serves.</summary>
    /// <exception cref="System.Net.Sockets.SocketException">The port is taken.</exception>
    public static LocalServer Start(ServerOptions? options = null) => new(options ?? new ServerOptions());

    public async ValueTask DisposeAsync()
    {
        _stop.Cancel();
        await _login.DisposeAsync();
        await _gate.DisposeAsync();
        await Web.DisposeAsync();
        // Tick returns normally when cancelled, so this waits for a running tick to finish and
        // does not throw.
        await _ticking;
    }

    Listener Listen(int port, Func<Connection, IPeer> welcome) => new(
        port,
        async (socket, stop) =>
        {
            var connection = new Connection(socket, World.Options.SilenceLimit, _turns);
            var peer = welcome(connection);
            await connection.Run(peer, World.Options.Log, stop);
            peer.Left();
        },
        World.Options.Log);

    async Task Tick()
    {
        using var timer = new PeriodicTimer(TickTime);
        long last = Stopwatch.GetTimestamp();
        while (!_stop.IsCancellationRequested)
        {
            try
            {
                await timer.WaitForNextTickAsync(_stop.Token);
                // Measured, not assumed to be TickTime: PeriodicTimer merges ticks that were
                // missed, so a slow tick makes the next span longer.
                var time = Stopwatch.GetElapsedTime(last);
                last = Stopwatch.GetTimestamp();
                await _turns.GoFirst(() =>
                {
                    lock (World.Sync)
                    {
                        // Connections go by the real time, whatever the world's clock does.
                        _gateService.Tick(time);
                        World.Tick();
                    }
                });
            }
            catch (OperationCanceledException)
            {
                return;
            }
            catch (Exception e)
            {
                // One failed tick is logged and the loop goes on; otherwise the world would stand
                // still.
                World.Options.Log($"a tick failed: {e}");
            }
        }
    }
}

using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;

namespace Oxnyl.Server;

/// <summary>Accepts clients on one port of this machine, and serves each on its own.</summary>
sealed class Listener : IAsyncDisposable
{
    /// <summary>Further clients are turned away: they could use up the files and threads that the whole program needs.</summary>
    const int MaxClients = 500;

    readonly ServerOptions _options;
    readonly Func<Connection, IPeer> _welcome;
    readonly TcpListener _listener;
    readonly CancellationTokenSource _stop = new();
    readonly ConcurrentDictionary<Task, bool> _served = [];
    readonly Task _accepting;

    public Listener(int port, ServerOptions options, Func<Connection, IPeer> welcome)
    {
        (_options, _welcome) = (options, welcome);
        _listener = new TcpListener(IPAddress.Loopback, port);
        _listener.Start();
        _accepting = Accept();
    }

    public int Port => ((IPEndPoint)_listener.LocalEndpoint).Port;

    public async ValueTask DisposeAsync()
    {
        _stop.Cancel();
        _listener.Stop();
        await _accepting;
        await Task.WhenAll(_served.Keys);
    }

    async Task Accept()
    {
        while (!_stop.IsCancellationRequested)
        {
            try
            {
                var socket = await _listener.AcceptSocketAsync(_stop.Token);
                if (_served.Count >= MaxClients)
                {
                    socket.Dispose();
                    continue;
                }
                var serving = Task.Run(() => Serve(socket));
                _served[serving] = true;
                _ = Forget(serving);
            }
            catch (Exception e) when (e is OperationCanceledException or SocketException or ObjectDisposedException)
            {
                // A client that broke off before it was accepted; or the end, which the loop's test sees.
            }
        }
    }

    async Task Serve(Socket socket)
    {
        try
        {
            socket.NoDelay = true;
            var connection = new Connection(socket, _options.SilenceLimit);
            var peer = _welcome(connection);
            await connection.Run(peer, _options.Log, _stop.Token);
            peer.Left();
        }
        catch (Exception e)
        {
            _options.Log($"a client did not leave well: {e}");
        }
    }

    async Task Forget(Task serving)
    {
        await serving;
        _served.TryRemove(serving, out _);
    }
}

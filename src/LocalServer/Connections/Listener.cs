using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;

namespace Oxnyl.Server;

/// <summary>Accepts clients on one port of this machine, and serves each on its own.</summary>
sealed class Listener : IAsyncDisposable
{
    readonly TcpListener _listener;
    readonly CancellationTokenSource _stop = new();
    readonly ConcurrentDictionary<Task, bool> _served = [];
    readonly Task _accepting;

    public Listener(int port, Func<Connection, IPeer> welcome, Action<string> log)
    {
        _listener = new TcpListener(IPAddress.Loopback, port);
        _listener.Start();
        _accepting = Accept(welcome, log);
    }

    public int Port => ((IPEndPoint)_listener.LocalEndpoint).Port;

    public async ValueTask DisposeAsync()
    {
        _stop.Cancel();
        _listener.Stop();
        await _accepting;
        await Task.WhenAll(_served.Keys);
    }

    async Task Accept(Func<Connection, IPeer> welcome, Action<string> log)
    {
        while (!_stop.IsCancellationRequested)
        {
            try
            {
                var socket = await _listener.AcceptSocketAsync(_stop.Token);
                socket.NoDelay = true;
                var serving = Task.Run(() => Serve(new Connection(socket), welcome, log));
                _served[serving] = true;
                _ = Forget(serving);
            }
            catch (Exception e) when (e is OperationCanceledException or SocketException or ObjectDisposedException)
            {
                // A client that broke off before it was accepted; or the end, which the loop's test sees.
            }
        }
    }

    async Task Serve(Connection connection, Func<Connection, IPeer> welcome, Action<string> log)
    {
        var peer = welcome(connection);
        await connection.Run(peer, log, _stop.Token);
        peer.Left();
    }

    async Task Forget(Task serving)
    {
        await serving;
        _served.TryRemove(serving, out _);
    }
}

using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;

namespace Oxnyl.Server;

/// <summary>Accepts clients on one port of this machine, and serves each on its own.</summary>
sealed class Listener : IAsyncDisposable
{
    /// <summary>Further clients are turned away: they could use up the files and threads that the whole program needs.</summary>
    const int MaxClients = 500;

    readonly Func<Socket, CancellationToken, Task> _serve;
    readonly Action<string> _log;
    readonly TcpListener _listener;
    readonly CancellationTokenSource _stop = new();
    readonly ConcurrentDictionary<Task, bool> _served = [];
    readonly Task _accepting;

    /// <param name="port">0 for any free one.</param>
    /// <param name="serve">Serves a client to its end, and closes the socket.</param>
    public Listener(int port, Func<Socket, CancellationToken, Task> serve, Action<string> log)
    {
        (_serve, _log) = (serve, log);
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
            await _serve(socket, _stop.Token);
        }
        catch (Exception e)
        {
            _log($"a client did not leave well: {e}");
        }
    }

    async Task Forget(Task serving)
    {
        await serving;
        _served.TryRemove(serving, out _);
    }
}

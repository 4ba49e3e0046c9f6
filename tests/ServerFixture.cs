using Oxnyl.Server;
using Xunit;

namespace Oxnyl.Tests;

/// <summary>A server for the length of one test, which derives from this or holds it.</summary>
public abstract class ServerFixture(ServerOptions options) : IAsyncLifetime, IAsyncDisposable
{
    readonly List<IDisposable> _clients = [];

    public LocalServer Server { get; } = LocalServer.Start(options);

    public Oxnyl.Server.GameWorld World => Server.World;

    protected int ClientCount => _clients.Count;

    public Task InitializeAsync() => Task.CompletedTask;

    public async Task DisposeAsync()
    {
        _clients.ForEach(client => client.Dispose());
        await Server.DisposeAsync();
        OnEnded();
    }

    async ValueTask IAsyncDisposable.DisposeAsync()
    {
        await DisposeAsync();
        GC.SuppressFinalize(this);
    }

    /// <summary>The client leaves before the server ends.</summary>
    protected T Keep<T>(T client) where T : IDisposable
    {
        _clients.Add(client);
        return client;
    }

    protected virtual void OnEnded()
    {
    }
}

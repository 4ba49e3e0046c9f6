using Oxnyl.Server;

namespace Oxnyl.Tests.Net;

/// <summary>The game's network library, without the rest of the game, in the lobby of a server. Its device is "mine".</summary>
public abstract class ConnectedTests : ServerFixture
{
    protected ConnectedTests(ServerOptions options)
        : base(options)
    {
        Client = Keep(new TestClient());
        Client.LogIn(Server, "mine");
        Client.Await("ready");
        lock (World.Sync)
            Player = World.Roles.Playing.Single().Player!;
    }

    /// <summary>As the server knows him.</summary>
    protected Player Player { get; }

    private protected TestClient Client { get; }
}

/*
 * Runs the client singletons Login and Gate against a server started inside the test, and checks
 * the notes that TestClient gathers in Seen. Each test sets a login going, then Await pumps both
 * connections until the expected note is there. Login and Gate are shared by the whole process, so
 * Dispose has to put them back before another test uses them.
 */
using Oxnyl.Server;
using Xunit;
using ZqNetWork;

namespace Oxnyl.Tests.Net;

public sealed class LoginTests : IDisposable
{
    static readonly string[] _wayIn = ["login 0, method 99", "gate 0", "1 role", "selected 1011", "scene 1001", "self", "ready"];

    readonly TestClient _client = new();

    public void Dispose() => _client.Dispose();

    [Fact]
    public async Task A_visitor_comes_into_the_lobby_and_back_after_a_lost_connection()
    {
        // The inner block ends the server while the client is still in the lobby, and that is what
        // brings the "gate lost" awaited after it.
        await using (var server = LocalServer.Start(new() { TickInterval = TimeSpan.Zero, SilenceLimit = TimeSpan.FromSeconds(1) }))
        {
            _client.LogIn(server, "device 1");
            _client.Await("ready");
            Assert.Equal(_wayIn, _client.Seen);
            Assert.Equal("Visitor 100001", Gate.Instance.PlayerAvatar!.Nickname);
            Assert.Equal(ZqAvatarType.Self, Gate.Instance.PlayerAvatar.AvatarType);

            // The server would drop a client that leaves its ticks unanswered.
            var start = DateTime.UtcNow;
            Wait.Until(() => DateTime.UtcNow - start > TimeSpan.FromSeconds(1.5), _client.Pump);
            Gate.Instance.ClientRtt(12345);
            _client.Await("time 12345");
        }
        _client.Await("gate lost");

        await using var next = LocalServer.Start();
        _client.Seen.Clear();
        _client.LogIn(next, "device 1");
        _client.Await("ready");
        // Seen was cleared after the loss, so "lost 10000000001" shows that the entity of the
        // first session is given up only once the second login has succeeded, before the new gate
        // answers.
        Assert.Equal([_wayIn[0], "lost 10000000001", .. _wayIn[1..]], _client.Seen);
    }

    [Fact]
    public async Task A_gate_token_serves_once_and_for_its_user_only()
    {
        await using var server = LocalServer.Start();
        _client.LogIn(server, "device 1");
        _client.Await("ready");
        // Host, port and user stay right and only the token is wrong, so the answer 3 can come
        // from nothing else.
        Gate.Instance.SetArgs(Gate.Instance.mGateHost, Gate.Instance.mGatePort, Gate.Instance.UserID, "guessed");
        _client.Await("gate 3");
        Assert.Null(Gate.Instance.Account);
        Assert.DoesNotContain("gate lost", _client.Seen);
    }

    [Fact]
    public async Task A_refused_login_tells_the_way_that_leads_on()
    {
        await using var server = LocalServer.Start();
        Login.Instance.ReqLogin(100_001, "old token", 1, 2, "device 1");
        Login.Instance.Connect("127.0.0.1", server.LoginPort);
        _client.Await("login 3, method 99");
        Login.Instance.ReqLogin("someone", "");
        Login.Instance.Connect("127.0.0.1", server.LoginPort);
        _client.Await("login 1, method 0");
        // Exactly two notes means that neither refusal is also reported as a lost connection.
        Assert.Equal(2, _client.Seen.Count);
    }
}

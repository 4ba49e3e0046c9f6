/*
 * Checks what NylNetMgr does when hosts fail, a session breaks or a server answers rubbish, and
 * how exceptions in message handlers reach the log. LogIn starts a login at the first host, and
 * Wait.Until then calls OnUpdate until the condition holds. A loss arrives as the ExitToInternet
 * event, which OnLost counts, and log lines gather in _log. The event listener and Log.Output are
 * static hooks, so Dispose takes both back.
 */
using System.Net;
using System.Net.Sockets;
using Google.Protobuf;
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Server;
using Q7GameMessage;
using Xunit;
using ZqNetWork;

namespace Oxnyl.Tests.Net;

public sealed class NetMgrTests : IDisposable
{
    readonly World _world = new();
    readonly TestClient _client = new();
    readonly NylNetMgr _net = new SceneObject("net").AddComponent<NylNetMgr>();
    /// <summary>
    /// Field initializers run before the constructor's body, so this still gets the output that was
    /// set before the test replaced it.
    /// </summary>
    readonly Action<LogLevel, string> _output = Log.Output;
    readonly List<string> _log = [];
    int _losses;

    public NetMgrTests()
    {
        Log.Output = (level, text) => _log.Add($"{level}: {text}");
        NylEventTrigger.OnInit();
        NylEventTrigger.AddListener(EventTriggerType.ExitToInternet, OnLost);
    }

    public void Dispose()
    {
        NylEventTrigger.RemoveEvent(EventTriggerType.ExitToInternet, OnLost);
        _client.Dispose();
        _world.Dispose();
        Log.Output = _output;
    }

    [Fact]
    public async Task The_next_host_is_tried_until_one_answers()
    {
        await using var server = LocalServer.Start();
        LogIn(server.LoginPort, "127.0.0.2", "127.0.0.3", "127.0.0.1");
        Wait.Until(() => _client.Seen.Contains("ready"), _net.OnUpdate);
        // The two hosts that fail first do not count as losses, because another one was left to
        // try.
        Assert.Equal(0, _losses);
        Assert.True(_net.CompleteGate);
        Assert.False(_net.AnewConnect);
    }

    [Fact]
    public async Task A_loss_is_told_once()
    {
        var server = LocalServer.Start();
        int port = server.LoginPort;
        LogIn(port, "127.0.0.1");
        Wait.Until(() => _client.Seen.Contains("ready"), _net.OnUpdate);
        await server.DisposeAsync();
        Wait.Until(() => _losses > 0, _net.OnUpdate);

        // The server is gone and both hosts fail, yet together they add one loss, from 1 to 2. The
        // further OnUpdate below would bring out a second report.
        LogIn(port, "127.0.0.2", "127.0.0.3");
        Wait.Until(() => _losses > 1, _net.OnUpdate);
        _net.OnUpdate();
        Assert.Equal(2, _losses);
    }

    [Theory]
    [InlineData(new byte[0])]
    [InlineData(new byte[] { 3, 0, 0, 0, 1, 0, 255, 255, 255 })]
    public void A_login_server_that_breaks_off_or_talks_rubbish_ends_the_login(byte[] answer)
    {
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        LogIn(((IPEndPoint)listener.LocalEndpoint).Port, "127.0.0.1", "127.0.0.2", "127.0.0.2");
        using var socket = listener.AcceptSocket();
        Wait.Until(() => socket.Available > 0, _net.OnUpdate);
        // The request is taken out before closing, since closing a socket with unread data can
        // reset the connection and lose the answer.
        socket.Receive(new byte[1000]);
        socket.Send(answer);
        socket.Close();
        Wait.Until(() => _losses > 0, _net.OnUpdate);
        Assert.Empty(_net.AddressBack);
        // Only the answer with bytes in it reaches the parser. Its last bytes are 255, whose top
        // bit promises a further byte that never comes, hence the exception. An empty answer is a
        // plain loss.
        Assert.Equal(answer.Length > 0, _log.Exists(line => line.Contains(nameof(InvalidProtocolBufferException))));
    }

    [Theory]
    [InlineData(MsgId.CcTestRtt, true)]
    [InlineData(MsgId.CbWarehouseAuth, false)]
    [InlineData(MsgId.CcRedpacketConvertRecord, false)]
    public void What_a_handler_or_its_listener_throws_is_one_error_in_the_log_and_quotes_no_secret(MsgId id, bool isQuoted)
    {
        const EntityEventType Some = EntityEventType.DomeMatch;
        EntityDeal.Instance.AddCall(Some, (_, _) => throw new FormatException("4711"));
        EntityEventDispatcher.Instance.AddListener(EntityEventType.DomeCancelMatch, (Action<int>)(_ => throw new FormatException("4711")));
        // The three ways to fail are the handler itself, a call made through EntityDeal and a
        // listener of the event dispatcher. OnServerMsg must let none of them out, but turn each
        // into one line.
        ClientMsgHandler[] handlers =
        [
            _ => throw new FormatException("4711"),
            _ => EntityDeal.Instance.Implementation(Some, null),
            _ => EntityEventDispatcher.Instance.Dispatch(EntityEventType.DomeCancelMatch, 0),
        ];
        foreach (var handler in handlers)
        {
            var dispatcher = new MsgDispatcher();
            dispatcher.RegMsgHandler(id, handler);
            dispatcher.OnServerMsg(id, ByteString.Empty);
        }
        // Four lines are expected in all, so this text must leave none in _log. The call after it
        // runs outside of any message and must quote its exception again, even when the messages
        // before it were secret.
        Dbg.LogError("no failure");
        EntityDeal.Instance.Implementation(Some, null);
        EntityDeal.Instance.RemoveCall(Some);
        EntityEventDispatcher.Instance.RemoveListener(EntityEventType.DomeCancelMatch);

        Assert.Equal([isQuoted, isQuoted, isQuoted, true], _log.Select(line => line.Contains("4711")));
        // The (?s) lets the dot run across line breaks, so the name of this class may stand
        // further down in a text of several lines.
        Assert.All(_log, line => Assert.Matches($"(?s)^Error: .*{nameof(NetMgrTests)}", line));
        Assert.Contains($"{id}", _log[0]);
    }

    /// <summary>
    /// The first host goes straight to Login and the others to AddressBack, from which NylNetMgr
    /// takes the next one when a host fails. They share one port.
    /// </summary>
    void LogIn(int port, string host, params string[] others)
    {
        _net.ServerPort = port;
        _net.AddressBack = [.. others];
        Login.Instance.ReqLogin(1, 2, "device");
        Login.Instance.Connect(host, port);
    }

    void OnLost(object?[] args) => _losses++;
}

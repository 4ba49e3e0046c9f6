using System.Net;
using System.Net.Sockets;
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Server;
using Xunit;
using ZqNetWork;

namespace Oxnyl.Tests.Net;

public sealed class NetMgrTests : IDisposable
{
    readonly World _world = new();
    readonly TestClient _client = new();
    readonly NylNetMgr _net = new SceneObject("net").AddComponent<NylNetMgr>();
    int _losses;

    public NetMgrTests()
    {
        NylEventTrigger.OnInit();
        NylEventTrigger.AddListener(EventTriggerType.ExitToInternet, OnLost);
    }

    public void Dispose()
    {
        NylEventTrigger.RemoveEvent(EventTriggerType.ExitToInternet, OnLost);
        _client.Dispose();
        _world.Dispose();
    }

    [Fact]
    public async Task The_next_host_is_tried_until_one_answers()
    {
        await using var server = LocalServer.Start();
        LogIn(server.LoginPort, "127.0.0.2", "127.0.0.3", "127.0.0.1");
        Wait.Until(() => _client.Seen.Contains("ready"), _net.OnUpdate);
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
        socket.Receive(new byte[1000]);
        socket.Send(answer);
        socket.Close();
        Wait.Until(() => _losses > 0, _net.OnUpdate);
        Assert.Empty(_net.AddressBack);
    }

    void LogIn(int port, string host, params string[] others)
    {
        _net.ServerPort = port;
        _net.AddressBack = [.. others];
        Login.Instance.ReqLogin(1, 2, "device");
        Login.Instance.Connect(host, port);
    }

    void OnLost(object?[] args) => _losses++;
}

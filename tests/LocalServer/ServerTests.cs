using System.Net.Sockets;
using Oxnyl.Server;
using Oxnyl.Tests.Net;
using Q7GameMessage;
using Xunit;
using ZqNetWork;

namespace Oxnyl.Tests.Server;

public sealed class ServerTests : IAsyncLifetime
{
    readonly LocalServer _server = LocalServer.Start();
    readonly TestClient _client = new();

    public Task InitializeAsync() => Task.CompletedTask;

    public async Task DisposeAsync()
    {
        _client.Dispose();
        await _server.DisposeAsync();
    }

    [Fact]
    public void Players_in_one_scene_see_each_other_come_move_and_go()
    {
        _client.LogIn(_server, "mine");
        _client.Await("ready");
        using (var other = RawClient.Enter(_server, "other"))
        {
            _client.Await("sees Visitor 100002");
            var seen = (ZqNetWork.Avatar)Gate.Instance.FindEntity(other.RoleGuid)!;
            Assert.Equal(ZqAvatarType.Player, seen.AvatarType);
            other.Call(other.RoleGuid, MsgId.CcUpdateVolatileData, new CC_UpdatePostionSync { Postion = new() { X = 3 }, Dir = 90 });
            Wait.Until(() => seen.Rotation.Y == 90, _client.Pump);
            Assert.Equal(3, seen.Position.X);
        }
        _client.Await("lost 10000000002");
        Assert.Single(Gate.Instance.Entities);
    }

    [Fact]
    public void Nobody_speaks_for_another_or_without_a_login()
    {
        using var stranger = RawClient.Enter(_server, "stranger");
        _client.LogIn(_server, "mine");
        _client.Await("ready");
        stranger.Call(Gate.Instance.PlayerEntityID, MsgId.CcUpdateVolatileData, new CC_UpdatePostionSync { Postion = new() { X = 3 } });
        stranger.Call(stranger.UserId, MsgId.CbSelectRole, new Account_SelectRoleReq { Guid = Gate.Instance.PlayerEntityID });
        Assert.Equal(101, stranger.ReadCall<Account_SelectRoleRep>(MsgId.CbSelectRole).Ret);
        lock (_server.World.Sync)
            Assert.All(_server.World.FindAccount(Gate.Instance.UserID)!.Roles, role => Assert.Equal(0, role.Position.X));

        using var uninvited = new RawClient(Gate.Instance.mGatePort);
        uninvited.Call(100_001, MsgId.CbListRole, new Account_ListRoleReq());
        uninvited.Send((int)MsgId.CgReqAuth, new Front.Gate.AuthReq { UserId = 100_001, Token = "" });
        Assert.NotEqual(0, Front.Gate.AuthRep.Parser.ParseFrom(uninvited.Read((int)MsgId.CgReqAuth)).Ret);
        Assert.Throws<EndOfStreamException>(() => uninvited.Read(0));
    }

    [Theory]
    [InlineData("breaks off inside a packet", new byte[] { 100, 0, 0, 0, 1, 0, 1, 2, 3 }, false)]
    [InlineData("claims an impossible length", new byte[] { 255, 255, 255, 255, 1, 0 }, true)]
    [InlineData("sends rubbish for a login", new byte[] { 3, 0, 0, 0, 1, 0, 255, 255, 255 }, true)]
    public void A_client_that_misbehaves_harms_only_itself(string how, byte[] bytes, bool isDropped)
    {
        using (var bad = new RawClient(_server.LoginPort))
        {
            bad.Socket.Send(bytes);
            if (isDropped)
                Assert.True(Ends(bad), how);
        }
        _client.LogIn(_server, "mine");
        _client.Await("ready");
    }

    [Fact]
    public void A_client_that_never_reads_is_dropped_and_slows_nobody()
    {
        Player? deaf = null;
        _server.World.Entered += player => deaf ??= player;
        using var raw = RawClient.Enter(_server, "deaf");
        var tip = new CBC_PbGMCmd { ParamList = { new string('x', 1 << 20) } };
        for (int i = 0; i < 40; i++)
        {
            lock (_server.World.Sync)
                deaf!.Push(MsgId.CbcCommonTips, tip);
        }
        _client.LogIn(_server, "mine");
        _client.Await("ready");
        Wait.Until(() => deaf!.Room == null);
    }

    static bool Ends(RawClient client)
    {
        try
        {
            client.Read(0);
            return false;
        }
        catch (Exception e) when (e is EndOfStreamException or SocketException { SocketErrorCode: SocketError.ConnectionReset })
        {
            return true;
        }
    }
}

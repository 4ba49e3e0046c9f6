using System.Collections.Concurrent;
using System.Net.Sockets;
using Oxnyl.Server;
using Oxnyl.Tests.Net;
using Q7GameMessage;
using Xunit;
using ZqNetWork;

namespace Oxnyl.Tests.Server;

public sealed class ServerTests : ServerFixture
{
    readonly TestClient _client;

    public ServerTests()
        : base(new()) =>
        _client = Keep(new TestClient());

    [Fact]
    public void Players_in_one_scene_see_each_other_come_move_and_go()
    {
        _client.LogIn(Server, "mine");
        _client.Await("ready");
        using (var other = RawClient.Enter(Server, "other"))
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
    public void Whoever_changes_his_mind_on_the_way_is_told_of_the_new_room_when_he_is_there()
    {
        using var player = RawClient.Enter(Server, "hasty");
        player.Call(player.RoleGuid, MsgId.CbChangeScene, new CB_ClientChangeSceneReq { SceneId = 2001 });
        // Still the report of the scene before.
        player.ReportLoaded();
        player.ReadPush<OnEnableTriggersPsh>(MsgId.CcPshOnEnableTriggers);
        player.ReportLoaded();
        Assert.Equal(2001, player.ReadPush<PlayerEnterRoomResult>(MsgId.CcPlayerEnterRoomResult).SceneId);
        player.ReadPush<OnEnableTriggersPsh>(MsgId.CcPshOnEnableTriggers);
    }

    [Fact]
    public void Nobody_speaks_for_another_or_without_a_login()
    {
        using var stranger = RawClient.Enter(Server, "stranger");
        _client.LogIn(Server, "mine");
        _client.Await("ready");
        stranger.Call(Gate.Instance.PlayerEntityID, MsgId.CcUpdateVolatileData, new CC_UpdatePostionSync { Postion = new() { X = 3 } });
        stranger.Call(stranger.UserId, MsgId.CbSelectRole, new Account_SelectRoleReq { Guid = Gate.Instance.PlayerEntityID });
        Assert.Equal(101, stranger.ReadCall<Account_SelectRoleRep>(MsgId.CbSelectRole).Ret);
        lock (World.Sync)
            Assert.All(World.Roles.FindAccount(Gate.Instance.UserID)!.Roles, role => Assert.Equal(0, role.Position.X));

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
        using (var bad = new RawClient(Server.LoginPort))
        {
            bad.Socket.Send(bytes);
            if (isDropped)
                Assert.True(Ends(bad), how);
        }
        _client.LogIn(Server, "mine");
        _client.Await("ready");
    }

    [Fact]
    public void A_client_that_never_reads_is_dropped_and_slows_nobody()
    {
        Player? deaf = null;
        World.Rooms.Entered += player => deaf ??= player;
        using var raw = RawClient.Enter(Server, "deaf");
        var tip = new CBC_PbGMCmd { ParamList = { new string('x', 1 << 20) } };
        for (int i = 0; i < 40; i++)
        {
            lock (World.Sync)
                deaf!.Push(MsgId.CbcCommonTips, tip);
        }
        _client.LogIn(Server, "mine");
        _client.Await("ready");
        Wait.Until(() => deaf!.Room == null);
    }

    [Fact]
    public void Who_asks_without_end_keeps_only_himself_waiting()
    {
        const int Greedy = 1, Modest = 2;
        int served = 0;
        bool isOver = false;
        List<int> servedBefore = [];
        World.Rooms.Planning += journey =>
        {
            if (journey.CopyId == 0)
                return;
            journey.Refusal = GameError.NoRight;
            if (journey.CopyId == Modest)
                servedBefore.Add(served);
            else if (!isOver && ++served > 0)
                Thread.Sleep(2);
        };
        using var modest = RawClient.Enter(Server, "modest");
        var others = Enumerable.Range(0, 12).Select(number => Keep(RawClient.Enter(Server, $"greedy {number}"))).ToList();
        // By then what his entering took is forgotten.
        Thread.Sleep(1000);
        for (int i = 0; i < 300; i++)
            others.ForEach(client => Ask(client, Greedy));
        for (int round = 0; round < 7; round++)
        {
            lock (World.Sync)
            {
                served = 0;
                Ask(modest, Modest);
                // His request comes in while all others wait, too.
                Thread.Sleep(50);
            }
            modest.ReadCall<BC_ClientChangeSceneResp>(MsgId.CbChangeScene);
        }
        isOver = true;
        Assert.True(servedBefore.Order().ElementAt(3) < 4, $"so many were served before him: {string.Join(", ", servedBefore)}");

        static void Ask(RawClient client, int copy) => client.Call(MsgId.CbChangeScene, new CB_ClientChangeSceneReq { SceneId = 1001, CopyId = copy });
    }

    [Fact]
    public void A_text_longer_than_any_field_means_is_cut()
    {
        string endless = new('x', 100_000);
        using RawClient first = RawClient.Enter(Server, endless), second = RawClient.Enter(Server, endless[..1000]);
        Assert.Equal(first.UserId, second.UserId);
    }

    [Fact]
    public async Task Clients_that_never_log_in_do_not_keep_others_out()
    {
        await using var server = LocalServer.Start(new() { SilenceLimit = TimeSpan.FromSeconds(1) });
        var idle = Enumerable.Range(0, 600).Select(_ => new RawClient(server.LoginPort)).ToList();
        // Half a packet is no sign of life.
        idle.ForEach(client => client.Socket.Send([100, 0, 0]));
        Assert.True(Ends(idle[0]));
        RawClient.Enter(server, "late").Dispose();
        idle.ForEach(client => client.Dispose());
    }

    [Fact]
    public async Task An_account_that_comes_in_again_takes_the_place_of_its_earlier_client()
    {
        var lines = new ConcurrentQueue<string>();
        int entered = 0;
        await using var server = LocalServer.Start(new() { Log = lines.Enqueue });
        server.World.Rooms.Entered += _ => entered++;
        using var first = RawClient.Enter(server, "mine");
        first.Call(first.RoleGuid, MsgId.CbChangeScene, new CB_ClientChangeSceneReq { SceneId = 2001 });
        first.ReadPush<BC_ClientEnterRoomResultPsh>(MsgId.CbPshEnterRoomResult);
        using var second = RawClient.Enter(server, "mine");
        first.Call(first.RoleGuid, MsgId.CcClientLoadComplete, new ClientLoadCompleteReq());
        first.Socket.Send([255, 255, 255, 255, 1, 0]);
        Wait.Until(() => lines.Any(line => line.StartsWith("dropped a client")));
        Assert.Equal(2, entered);
    }

    [Fact]
    public async Task Only_game_masters_give_orders()
    {
        await using var server = LocalServer.Start(new() { GameMasters = ["master"], FirstGold = 5 });
        using var visitor = RawClient.Enter(server, "visitor");
        using var master = RawClient.Enter(server, "master");
        var order = new CBC_PbGMCmd { ParamList = { "/addgold", "100" } };
        visitor.Call(visitor.RoleGuid, MsgId.CcGmcmdReq, order);
        Assert.Equal((int)GameError.NoRight, visitor.ReadPush<NoneResp>(MsgId.CcbCommonError).Ret);
        master.Call(master.RoleGuid, MsgId.CcGmcmdReq, order);
        Wait.Until(() => server.World.Roles.FindAccount(master.UserId)!.LastRole!.Gold == 105);
        Assert.Equal(5, server.World.Roles.FindAccount(visitor.UserId)!.LastRole!.Gold);
    }

    [Theory]
    [InlineData("", null, 404)]
    [InlineData("updates", "bytes=-5", 200)]
    [InlineData("updates", "bytes=2-", 206)]
    [InlineData("updates", "bytes=2000000000-", 416)]
    public async Task Files_are_given_from_the_folder_of_updates_only(string folder, string? range, int status)
    {
        string file = Path.GetFileName(typeof(ServerTests).Assembly.Location);
        string updates = folder.Length > 0 ? AppContext.BaseDirectory : "";
        await using var server = LocalServer.Start(new() { Web = new() { UpdateFolder = updates } });
        using var http = new HttpClient { Timeout = Wait.Limit };
        using var request = new HttpRequestMessage(HttpMethod.Get, $"{server.Web.Address}/patches/{file}");
        if (range != null)
            request.Headers.Add("Range", range);
        using var answer = await http.SendAsync(request);
        Assert.Equal(status, (int)answer.StatusCode);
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

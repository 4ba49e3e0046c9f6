using System.Net.Sockets;
using Front.Gate;
using Google.Protobuf;
using Oxnyl.Protocol;
using Oxnyl.Server;
using Q7GameMessage;

namespace Oxnyl.Tests.Server;

/// <summary>A client that is nothing but its packets: a second player beside the game's own, or one that misbehaves.</summary>
sealed class RawClient : IDisposable
{
    readonly PacketReader _reader = new();
    Action<ClientEntityRpcPsh>? _overhear;

    public RawClient(int port) => Socket.Connect("127.0.0.1", port);

    public Socket Socket { get; } = new(SocketType.Stream, ProtocolType.Tcp) { ReceiveTimeout = (int)Wait.Limit.TotalMilliseconds, NoDelay = true };

    public long UserId { get; private set; }

    public long RoleGuid { get; private set; }

    /// <summary>Logs in and goes the whole way into the lobby.</summary>
    /// <param name="overhear">Is handed every call to an entity that is read, also those that are skipped.</param>
    public static RawClient Enter(LocalServer server, string device, Action<ClientEntityRpcPsh>? overhear = null)
    {
        LoginRep reply;
        using (var login = new RawClient(server.LoginPort))
        {
            login.Send((int)MsgId.ClClientLogin, new LoginReq { Method = 99, DeviceId = device });
            reply = LoginRep.Parser.ParseFrom(login.Read((int)MsgId.ClClientLogin));
        }
        var gate = new RawClient(reply.GatePort) { UserId = reply.UserId, _overhear = overhear };
        gate.Send((int)MsgId.CgReqAuth, new AuthReq { UserId = reply.UserId, Token = reply.Token });
        gate.Read((int)MsgId.CgReqAuth);
        gate.Call(reply.UserId, MsgId.CbListRole, new Account_ListRoleReq());
        gate.RoleGuid = gate.ReadCall<Account_ListRoleRep>(MsgId.CbListRole).LastLoginRoleGuid;
        gate.Call(reply.UserId, MsgId.CbSelectRole, new Account_SelectRoleReq { Guid = gate.RoleGuid });
        gate.Arrive();
        return gate;
    }

    public void Travel(int sceneId, int copyId = 0)
    {
        Call(RoleGuid, MsgId.CbChangeScene, new CB_ClientChangeSceneReq { SceneId = sceneId, CopyId = copyId });
        Arrive();
    }

    public void Dispose() => Socket.Dispose();

    public void Send(int id, IMessage message)
    {
        byte[] body = message.ToByteArray(), header = new byte[Packet.HeaderSize];
        Packet.WriteHeader(header, id, body.Length);
        Socket.Send([.. header, .. body]);
    }

    /// <summary>Calls an entity on the base or the cell server, as the number says.</summary>
    public void Call(long entityId, MsgId id, IMessage message) => Send((int)UpID.ReqServerEntityRpc, new ServerEntityRPCReq
    {
        ServerType = ServerOf(id),
        EntityId = entityId,
        RpcId = (int)id,
        RpcBody = message.ToByteString(),
    });

    /// <summary>Calls the own avatar.</summary>
    public void Call(MsgId id, IMessage message) => Call(RoleGuid, id, message);

    /// <summary>Calls the server itself, as the client's gate does.</summary>
    public void Ask(MsgId id, IMessage message) =>
        Send((int)UpID.ReqServerRpc, new ServerRPCReq { ServerType = ServerOf(id), RpcId = (int)id, RpcBody = message.ToByteString() });

    /// <summary>Calls the own avatar, and settles.</summary>
    public Heard Do(MsgId id, IMessage message)
    {
        Call(id, message);
        return Settle();
    }

    /// <summary>Waits until the server has dealt with all that was sent, and gives what it has said since the last reading.</summary>
    public Heard Settle()
    {
        Ask(MsgId.CcTestRtt, new CellTestRTTReq());
        var heard = new Heard();
        for (var (id, body) = Read(); id != (int)UpID.ReqServerRpc; (id, body) = Read())
        {
            if (id == (int)MsgId.CgClientPush && ClientPush.Parser.ParseFrom(body) is var push)
                heard.Add(((MsgId)push.PshId, 0, push.PshBody));
            else if (id == (int)MsgId.CgClientEntityRpc && ClientEntityRpcPsh.Parser.ParseFrom(body) is var call)
                heard.Add(((MsgId)call.RpcId, call.EntityId, call.RpcBody));
        }
        return heard;
    }

    /// <summary>The next packet under this id; those before it are skipped.</summary>
    public byte[] Read(int wanted)
    {
        while (true)
        {
            var (id, body) = Read();
            if (id == wanted)
                return body;
        }
    }

    public T ReadPush<T>(MsgId id) where T : IMessage<T>, new()
    {
        while (true)
        {
            var push = ClientPush.Parser.ParseFrom(Read((int)MsgId.CgClientPush));
            if (push.PshId == (int)id)
                return new MessageParser<T>(() => new T()).ParseFrom(push.PshBody);
        }
    }

    public T ReadCall<T>(MsgId id) where T : IMessage<T>, new()
    {
        while (true)
        {
            var call = ClientEntityRpcPsh.Parser.ParseFrom(Read((int)MsgId.CgClientEntityRpc));
            if (call.RpcId == (int)id)
                return new MessageParser<T>(() => new T()).ParseFrom(call.RpcBody);
        }
    }

    public void ReportLoaded() => Ask(MsgId.CcClientLoadComplete, new ClientLoadCompleteReq());

    /// <summary>Does as if it had loaded the scene where it is sent.</summary>
    public void Arrive()
    {
        ReadPush<BC_ClientEnterRoomResultPsh>(MsgId.CbPshEnterRoomResult);
        ReportLoaded();
        ReadPush<OnEnableTriggersPsh>(MsgId.CcPshOnEnableTriggers);
    }

    /// <summary>Two requests have the numbers of the cell server, and go to the base server all the same.</summary>
    static ServiceType ServerOf(MsgId id) =>
        (int)id < 40_000 && id is not (MsgId.CcPlayerChooseReborn or MsgId.CcAirunningSuccess) ? ServiceType.ServiceCell : ServiceType.ServiceBase;

    (int Id, byte[] Body) Read()
    {
        while (true)
        {
            if (_reader.TryRead(out int id, out var body))
            {
                if (id == (int)MsgId.CgClientEntityRpc)
                    _overhear?.Invoke(ClientEntityRpcPsh.Parser.ParseFrom(body.ToArray()));
                return (id, body.ToArray());
            }
            int count = Socket.Receive(_reader.Free.Span);
            if (count == 0)
                throw new EndOfStreamException();
            _reader.Commit(count);
        }
    }
}

/// <summary>What a server has sent, in its order; the entity is 0 for a push to the client itself.</summary>
sealed class Heard : List<(MsgId Id, long EntityId, ByteString Body)>
{
    /// <summary>The error codes that the player was shown.</summary>
    public List<int> Errors => All<NoneResp>(MsgId.CcbCommonError).ConvertAll(error => error.Ret);

    public List<T> All<T>(MsgId id) where T : IMessage<T>, new() =>
        [.. this.Where(message => message.Id == id).Select(message => new MessageParser<T>(() => new T()).ParseFrom(message.Body))];

    public T One<T>(MsgId id) where T : IMessage<T>, new() => Xunit.Assert.Single(All<T>(id));
}

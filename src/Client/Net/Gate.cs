using Front.Gate;
using Google.Protobuf;
using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>
/// The one long-lived connection to the game, with the base and the cell server behind it: authenticates, sends calls to the servers and to entities on them,
/// and routes what comes back. Each feature keeps its requests, handlers and models in a part of its own, opened by its registration method.
/// </summary>
public sealed partial class Gate : ServiceAgent
{
    readonly MsgDispatcher m_Dispatcher = new();
    Account? mAccount;
    long mUserID;
    string mAccountId = "", mToken = "";

    /// <summary>What the features empty before the next login; each adds its own when it registers.</summary>
    event Action? Resetting;

    Gate()
    {
        Receive<ServerTickPsh>(MsgId.CgServerTick, OnServerTick);
        Receive<ClientPush>(MsgId.CgClientPush, OnClientPush);
        Receive<ClientEntityRpcPsh>(MsgId.CgClientEntityRpc, OnClientEntityRpc);
        Receive<ServerRPCRep>((MsgId)UpID.ReqServerRpc, OnServerRpcRep);
        Receive<AuthRep>(MsgId.CgReqAuth, OnAuthReply);
        ZqNetWork.Account.RegAccount();
        RegisterMsg();
        GmCmdManager.RegisterGMCmdKey();
        DataPoolSystem.InitDataPoolSysTem();
    }

    public static Gate Instance { get; } = new();

    /// <summary>The answer to the authentication: 0, or why it was refused.</summary>
    public event Action<int>? OnAuthComplete;

    public string mGateHost { get; set; } = "";

    public int mGatePort { get; set; }

    public long UserID => mUserID;

    /// <summary>The user id as text, as the base server wants it.</summary>
    public string AccountId => mAccountId;

    /// <summary>The account of this login; it stays after a lost connection, until the next login.</summary>
    public Account? Account => mAccount;

    /// <summary>The one outgoing message of its type, emptied. Fill and send it before the next one is built.</summary>
    public static T BuildMsg<T>() where T : class, BaseMsgReset, new()
    {
        Outgoing<T>.Message.Reset();
        return Outgoing<T>.Message;
    }

    public static T BuildMsg<T>(Action<T> fill) where T : class, BaseMsgReset, new()
    {
        var message = BuildMsg<T>();
        fill(message);
        return message;
    }

    /// <summary>Starts anew with what the login server has answered, and connects.</summary>
    public void SetArgs(string host, int port, long userId, string token)
    {
        Reset();
        (mGateHost, mGatePort, mUserID, mToken) = (host, port, userId, token);
        Connect();
    }

    public void Connect()
    {
        Dbg.LogMoment("Connect Gate Start Time ");
        Open(mGateHost, mGatePort, OnGateClosed);
    }

    public override void Close()
    {
        Dbg.LogInfo("Close Gate");
        Requests.OnLost();
        base.Close();
    }

    [ForOthers]
    public void ClientTick(long tick) => SendMsg((int)MsgId.CgClientTick, BuildMsg<ClientTickReq>(m => m.Tick = tick));

    [ForOthers]
    public void ClientFunctionClickStat(int functionId) =>
        SendMsg((int)MsgId.CgClientFunctionClickStat, BuildMsg<ClientFunctionClickStatReq>(m => m.FunctionId = functionId));

    /// <summary>Asks the cell server to send the time back, to measure the way there and back.</summary>
    public void ClientRtt(long tick) => CellRPC<CellTestRTTReq>(MsgId.CcTestRtt, m => m.Timestamp = tick);

    public void BaseRPC(MsgId id, IMessage? message) => ServerRPC(ServiceType.ServiceBase, id, message);

    public void BaseRPC<T>(MsgId id, Action<T> fill) where T : class, BaseMsgReset, new() => BaseRPC(id, BuildMsg(fill));

    public void CellRPC(MsgId id, IMessage? message) => ServerRPC(ServiceType.ServiceCell, id, message);

    public void CellRPC<T>(MsgId id, Action<T> fill) where T : class, BaseMsgReset, new() => CellRPC(id, BuildMsg(fill));

    public void BaseEntityRPC(long entityId, MsgId id, IMessage? message) => ServerEntityRPC(ServiceType.ServiceBase, entityId, id, message);

    public void CellEntityRPC(long entityId, MsgId id, IMessage? message) => ServerEntityRPC(ServiceType.ServiceCell, entityId, id, message);

    protected override void OnConnected()
    {
        mAccountId = mUserID.ToString();
        SendMsg((int)MsgId.CgReqAuth, BuildMsg<AuthReq>(m => (m.UserId, m.Token) = (mUserID, mToken)));
        Dbg.LogMoment($"MsgId.CgReqAuth {UserID}，");
    }

    void OnGateClosed()
    {
        Dbg.LogError("失去网关连接");
        Requests.OnLost();
        OnLost();
    }

    /// <summary>Registers a handler. The message is the one received instance of its type: copy what is kept.</summary>
    void On<T>(MsgId id, Action<T> handler) where T : class, IMessage<T>, new() => m_Dispatcher.On(id, handler);

    /// <summary>Tells the scripts, in nobody's name.</summary>
    static void Raise(EntityEventType type, params object[] args) => EntityDeal.Instance.Implementation(type, null, args);

    void Receive<T>(MsgId id, Action<T> handler) where T : class, IMessage<T>, new() =>
        mProtocol.AddProtocol((uint)id, body => handler(body.Unpack<T>()));

    void RegisterMsg()
    {
        RegisterRoomMsg();
        RegisterMailMsg();
        RegisterHomeMsg();
        RegisterChatMsg();
        RegisterArenaMsg();
        RegisterBourseMsg();
        RegisterEmployMsg();
        RegisterActivityMsg();
        RegisterRankMsg();
        RegisterWorldDataMsg();
        RegisterCustomSceneMsg();
        RegisterBattleMsg();
        RegisterExtendMsg();
        RegisterBidMsg();
        RegisterDomeMsg();
        RegisterTeamMsg();
    }

    void ServerRPC(ServiceType service, MsgId id, IMessage? message)
    {
        if (mClient == null)
            return;
        Requests.OnSent(id, m_Dispatcher.ContainsMsg((int)id));
        var call = BuildMsg<ServerRPCReq>();
        var data = CircularSendData.Alloc();
        call.ServerType = service;
        call.RpcId = (int)id;
        if (message != null)
            call.RpcBody = data.BufByteString.WriteTo(message);
        SendMsg((int)UpID.ReqServerRpc, data, call);
    }

    void ServerEntityRPC(ServiceType service, long entityId, MsgId id, IMessage? message)
    {
        if (mClient == null)
            return;
        Requests.OnSent(id, FindEntity(entityId)?.m_Dispatcher.ContainsMsg((int)id) == true);
        var call = BuildMsg<ServerEntityRPCReq>();
        var data = CircularSendData.Alloc();
        call.ServerType = service;
        call.EntityId = entityId;
        call.RpcId = (int)id;
        if (message != null)
            call.RpcBody = data.BufByteString.WriteTo(message);
        SendMsg((int)UpID.ReqServerEntityRpc, data, call);
    }

    void OnAuthReply(AuthRep reply)
    {
        int ret = reply.Ret;
        if (ret != 0)
        {
            Close();
            Dbg.LogErrorCode(ret);
        }
        else
        {
            entityID = reply.EntityId;
            CreateAccount(reply.EntityId);
        }
        OnAuthComplete?.Invoke(ret);
    }

    void CreateAccount(long entityId)
    {
        try
        {
            var entity = EntityFactory.Instance.CreateEntity("Account")!;
            entity.ID = entityId;
            entity.ClassName = "Account";
            entity.OnInit();
            entity.Inited = true;
            mAccount = entity as Account;
        }
        catch (Exception e)
        {
            Failures.Report($"{e}::OnCreatedProxies: error=账号实体{entityId}");
        }
    }

    void OnServerTick(ServerTickPsh push) =>
        SendMsg((int)MsgId.CgServerTick, BuildMsg<ServerTickPll>(m => (m.Tick, m.Snippet) = (push.Tick, push.Snippet)));

    void OnClientPush(ClientPush push)
    {
        m_Dispatcher.OnServerMsg((MsgId)push.PshId, push.PshBody);
        Requests.OnReceived((MsgId)push.PshId);
    }

    /// <summary>The account takes what it knows, whichever entity is named; the rest goes to that entity, if it is here.</summary>
    void OnClientEntityRpc(ClientEntityRpcPsh push)
    {
        var entity = mAccount?.m_Dispatcher.ContainsMsg(push.RpcId) == true ? mAccount : FindEntity(push.EntityId);
        entity?.OnClientEntityRPC(push.RpcId, push.RpcBody);
        // What the servers tell of others is no answer.
        if (entity is not Avatar { IsPlayer: false })
            Requests.OnReceived((MsgId)push.RpcId);
    }

    void OnServerRpcRep(ServerRPCRep reply)
    {
        if (reply is { ServerType: ServiceType.ServiceCell, RpcId: (int)MsgId.CcTestRtt })
            HandleTestRtt(reply.RpcBody.Unpack<CellTestRTTRep>());
    }

    void HandleTestRtt(CellTestRTTRep reply)
    {
        EntityEventDispatcher.Instance.Dispatch(EntityEventType.TestRtt, reply.Timestamp);
        Requests.OnEcho(reply.Timestamp);
    }

    static class Outgoing<T> where T : class, new()
    {
        public static readonly T Message = new();
    }
}

using System.Globalization;
using Oxnyl.Engine;
using Oxnyl.Protocol;
using Q7GameMessage;
using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>
/// Joins the game to its connections: knows the login hosts, pumps both connections every frame, tries the next host when one does not answer,
/// and tells when the game has been cut off. It keeps what the login, the loading of scenes and the scripts share of the state of the network.
/// </summary>
public sealed class NylNetMgr : Component
{
    public string _ServerAddress = "127.0.0.1";
    public int _ServerPort = 16011;

    bool closeSocket;

    /// <summary>The login server.</summary>
    public string ServerAddress { get => _ServerAddress; set => _ServerAddress = value; }

    /// <summary>The port of the login server and of those that stand in for it.</summary>
    public int ServerPort { get => _ServerPort; set => _ServerPort = value; }

    /// <summary>The hosts that stand in for the login server, the next first.</summary>
    public List<string> AddressBack { get; set; } = [];

    /// <summary>A stand-in is being tried.</summary>
    public bool AnewConnect { get; set; }

    /// <summary>The gate has let this client in.</summary>
    public bool CompleteGate { get; set; }

    /// <summary>The world runs by itself, without the servers.</summary>
    public bool IsConnectedToInternet { get; private set; }

    /// <summary>The account of this login, once its roles are known.</summary>
    public Account? CurrentAccount { get; set; }

    /// <summary>The account through which a role is selected; none while it has no role.</summary>
    public Account? SelectAccount { get; set; }

    /// <summary>Copies: the records of a message do not last.</summary>
    public List<PbAccountRoleInfo>? AccountRoleInfo { get; set; }

    public long LastRoleGuid { get; set; }

    /// <summary>The account has a role to play.</summary>
    public bool IsCreateAccount { get; set; }

    /// <summary>A selection has been sent.</summary>
    public bool IsSelectAccount { get; private set; }

    public long SelectDbId { get; set; }

    /// <summary>The selection has been confirmed.</summary>
    public bool CreateAvata { get; set; }

    /// <summary>The name of the last successful login.</summary>
    public AccountInfo? RegisteredAccount { get; set; }

    /// <summary>The server has opened the current scene. The loading of a scene waits for it.</summary>
    public bool IsOnEnableTrigger { get; set; }

    /// <summary>The player whose client moves the monsters of this room.</summary>
    public long Controller { get; set; }

    /// <summary>The owner of the room.</summary>
    public long OwnGuid { get; set; }

    /// <summary>Milliseconds to the cell server and back; -1 before the first measure.</summary>
    public float Ping { get; set; } = -1;

    /// <summary>All that was sent before has reached the servers; in seconds of the game.</summary>
    public double HeardUntil { get; set; }

    /// <summary>None while the game is only its connections.</summary>
    static NylUiMgr? Views => NylGameCore.Instance?.viewMgr;

    /// <summary>Delivers what has come in. A lost connection is told right after, once, however many signs of it there were.</summary>
    public void OnUpdate()
    {
        Login.Instance.UpMessager();
        Gate.Instance.UpMessager();
        Requests.Update();
        if (!closeSocket)
            return;
        closeSocket = IsOnEnableTrigger = false;
        if (NylGameCore.Instance is { } core)
            core.OnTipsView();
        else
            NylEventTrigger.Diepatch(EventTriggerType.ExitToInternet);
    }

    /// <summary>Marks the game as cut off: the gate has closed, or a scene was not opened in time. Not while another login host is being tried.</summary>
    public void ErrorInfo() => closeSocket |= !AnewConnect;

    public void StandAlone(bool connectedInternet) => IsConnectedToInternet = connectedInternet;

    [ForOthers]
    public void LuaSetCsIP(string iP, string port)
    {
        ServerAddress = iP;
        ServerPort = int.Parse(port, CultureInfo.InvariantCulture);
    }

    /// <summary>Selects the role that was played last.</summary>
    public void OnAutoSelectRole()
    {
        if (AccountRoleInfo?.Find(role => role.Guid == LastRoleGuid) is not { } last)
            return;
        if (NylGameCore.Instance is { } core)
            core.PlayerId = last.RoleType;
        OnSelectAccount(last.Guid, 0, false);
    }

    public void OnSelectAccount(long dbId, int sceneId, bool createAccount)
    {
        if (SelectAccount == null)
        {
            Log.Error("playinfo is null");
            return;
        }
        IsSelectAccount = true;
        SelectDbId = dbId;
        SelectAccount.SelectAvatar(dbId);
        NylGameCore.Instance?.GuideMgr.SetGuideData();
    }

    /// <summary>Lets go of the network library.</summary>
    public void Destroy()
    {
        Login.Instance.OnLoginComplete -= OnLoginComplete;
        Login.Instance.ErrorSocket -= LoginErrorInfo;
        Login.Instance.CloseSocket -= LoginClose;
        Gate.Instance.OnAuthComplete -= OnAuthComplete;
        Gate.Instance.ErrorSocket -= ErrorInfo;
        Gate.Instance.CloseSocket -= ErrorInfo;
        Failures.Reported -= Log.Error;
        Dbg.Out -= NetError;
        Dbg.ErrorCodeOut -= ErrorCode;
        Dbg.showDicByKey -= ShowHintByKey;
        NylSingle.GetSingle<NylNetEventCall>()!.UnInit();
        EntityDeal.Instance.RemoveCall(EntityEventType.AvatarChangeProperty);
        EntityDeal.Instance.RemoveCall(EntityEventType.RoleInfoChange);
        EntityDeal.Instance.RemoveCall(EntityEventType.BhvAssetChangeShow);
        EntityDeal.Instance.RemoveMoreCall(EntityEventType.CommonTipSync, OnReceiveCommonTip);
    }

    /// <summary>The gate has let this client in, or refused it.</summary>
    public void OnAuthComplete(int ret)
    {
        if (ret == 0)
            CompleteGate = true;
        else
            ErrorInfo();
    }

    /// <summary>The gate's connection has failed. Before the gate has let this client in, that counts only once it closes.</summary>
    public void ErrorInfo(Exception e)
    {
        closeSocket |= CompleteGate;
        CompleteGate = false;
    }

    /// <summary>The login server's connection has failed: without ever having stood, it leads to the next host.</summary>
    public void LoginErrorInfo(Exception e) => AnewConnect |= !Login.Instance.IsConnect;

    /// <summary>Goes on with the next host, if the last one could not be reached. One that broke off before its answer ends the login.</summary>
    public void LoginClose()
    {
        // Every login adds the hosts anew, but one that does not answer is to keep the player waiting only once.
        string? next = AddressBack.FirstOrDefault();
        AddressBack.RemoveAll(host => host == next);
        if (next == null || !AnewConnect)
        {
            closeSocket = true;
            AnewConnect = false;
            return;
        }
        NylGameCore.Instance?.SceneMgr.OnCloseNetWork(false);
        Views?.ShowEx(ViewIds.Waiting, null, 0);
        Login.Instance.Connect(next, ServerPort);
    }

    /// <summary>The game drops the lines of the network library's log.</summary>
    public void NetError(Dbg.LogLevel level, object? text)
    {
    }

    /// <summary>Shows the text of an error, if it is meant for players. An answer has come in any case, so the waiting mask goes.</summary>
    public void ErrorCode(int code)
    {
        Views?.Hide(ViewIds.Waiting);
        if (NylConfigProvider.Dict.GetConf($"ErrCode{code}") is { IsShow: true } text)
            Views?.Show(ViewIds.Tip, NylConfigProvider.Dict.Get(text.Key));
    }

    public void ShowHintByKey(string key, object[] args) =>
        Views?.Show(ViewIds.Tip, string.Format(CultureInfo.InvariantCulture, NylConfigProvider.Dict.Get(key), args));

    public void OnChangeProperty(Entity? entity, object[] args)
    {
        if (FindUnit(entity) is not { } unit || unit.GetCustomComponent<NylNetAgent>() is not { } agent)
            return;
        bool wasDead = unit.Hp <= 0;
        agent.OnInitAttribute();
        if (!wasDead || unit.Hp <= 0)
            return;
        unit.GetCustomComponent<NylAnimatorMgr>()?.PlayAction("Idle", 0, 0);
        if (unit.IsMaster && NylCamController.Instance is { } camera)
            camera.IsStopController = false;
    }

    public void OnRoleInfoChange(Entity? entity, object[] args)
    {
        if (NylGameCore.Instance is { } core && entity is Avatar { IsPlayer: true } self && self.VipLv != core.dataMgr.InitialVipLevel)
        {
            core.dataMgr.SetData(ZqResPath.CurrentVipLevel, self.VipLv);
            NylEventTrigger.Diepatch(EventTriggerType.RoleVipUpgrade);
        }
        // Setting it again fits it to the new maximum, and tells those who show it.
        if (FindUnit(entity) is { } unit)
            unit.Hp = unit.Hp;
    }

    public void OnDiffExpShow(Entity? entity, object[] args)
    {
        if (args[0] is CC_AssetChangeToClientShowSync { Type: ZqAssetType.RoleLevelUp })
            NylEventTrigger.Diepatch(EventTriggerType.RoleUpLevel);
    }

    public void OnReceiveCommonTip(Entity? entity, object[] args) => Views?.Show(ViewIds.Tip, args[0].ToString());

    protected override void OnCreated()
    {
        Task.Run(MessageTypes.Prepare);
        Login.Instance.OnLoginComplete += OnLoginComplete;
        Login.Instance.ErrorSocket += LoginErrorInfo;
        Login.Instance.CloseSocket += LoginClose;
        Gate.Instance.OnAuthComplete += OnAuthComplete;
        Gate.Instance.ErrorSocket += ErrorInfo;
        Gate.Instance.CloseSocket += ErrorInfo;
        Failures.Reported += Log.Error;
        Dbg.Out += NetError;
        Dbg.ErrorCodeOut += ErrorCode;
        Dbg.showDicByKey += ShowHintByKey;
        EntityDeal.Instance.AddCall(EntityEventType.AvatarChangeProperty, OnChangeProperty);
        EntityDeal.Instance.AddCall(EntityEventType.RoleInfoChange, OnRoleInfoChange);
        EntityDeal.Instance.AddCall(EntityEventType.BhvAssetChangeShow, OnDiffExpShow);
        EntityDeal.Instance.AddMoreCall(EntityEventType.CommonTipSync, OnReceiveCommonTip);
    }

    protected override void OnStart() => NylSingle.GetSingle<NylNetEventCall>()!.OnInit();

    protected override void OnDestroyed() => Destroy();

    static NylUnit? FindUnit(Entity? entity) => entity == null ? null : NylFactoryMgr.GetUnitByGuid(entity.ID).OrNone();

    /// <summary>What is left of the login before must not be taken for the new one's.</summary>
    void OnLoginComplete(int error, int method)
    {
        AnewConnect = false;
        if (error != 0)
            return;
        CurrentAccount = SelectAccount = null;
        AccountRoleInfo = null;
        LastRoleGuid = 0;
        CreateAvata = IsCreateAccount = IsSelectAccount = false;
    }

    public sealed class AccountInfo
    {
        public string account = "";
        public string password = "";
    }
}

/*
 * Connects network events to the game state. The constructor builds a table from event type to
 * handler; OnInit joins it with the listeners of the features and registers the result, and UnInit
 * takes the same types out again. The handlers run when the dispatcher calls them and write what
 * arrived into the settings, the data manager and NetMgr, then start the follow-up, such as
 * entering a scene. OnAccountInfo also starts the timer whose requests carry a time stamp, and
 * OnRoundTrip turns that stamp into the ping.
 */
using Google.Protobuf.Collections;
using Oxnyl.Engine;
using Q7GameMessage;
using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>
/// Brings what happens on the servers into the world: each event of the network library that concerns scenes, units or the player's entry has its
/// listener here. Records that come with an event are only lent: the next message of their type overwrites them.
/// </summary>
public sealed partial class NylNetEventCall
{
    /// <summary>Data of the scripts.</summary>
    const int FirstLogin = 100;

    readonly Dictionary<EntityEventType, Delegate> listeners;
    /// <summary>
    /// What OnInit registered, kept so that UnInit removes just those types. Empty before OnInit,
    /// so an early UnInit does nothing.
    /// </summary>
    Dictionary<EntityEventType, Delegate> installed = [];
    /// <summary>
    /// Id of the timer that measures round trips; 0 until the first OnAccountInfo.
    /// </summary>
    int roundTrips;

    /// <summary>
    /// The values are plain delegates, so the compiler does not check that a handler's parameters
    /// fit its event. A changed signature shows only when the event is dispatched.
    /// </summary>
    public NylNetEventCall() => listeners = new()
    {
        [EntityEventType.MobileLoginResult] = OnMobileLoginResult,
        [EntityEventType.MobileLoginFailure] = OnMobileLoginFailure,
        [EntityEventType.AccountInfo] = OnAccountInfo,
        [EntityEventType.CreateAccount] = OnCreateAccount,
        [EntityEventType.SelectAccount] = OnSelectAccount,
        [EntityEventType.TestRtt] = OnRoundTrip,
        [EntityEventType.EnterRoomResultPsh] = OnEnterRoom,
        [EntityEventType.EnableTriggers] = OnEnableTriggers,
        [EntityEventType.TriggerOff] = OnTriggerOff,
        [EntityEventType.WaitingTiggersOff] = OnWaitingTriggersOff,
        [EntityEventType.AvatarData] = OnAvatarData,
        [EntityEventType.CreateEntity] = OnCreateEntity,
        [EntityEventType.DestroyEntity] = OnDestroyEntity,
        [EntityEventType.CreateMonster] = OnCreateMonster,
        [EntityEventType.WillCreateMonsterTask] = OnWillCreateMonster,
        [EntityEventType.MonsterDeadAffect] = OnHandleMonsterDeadAffect,
        [EntityEventType.AvatarMove] = OnMove,
        [EntityEventType.AvatarStopMove] = OnStopMove,
        [EntityEventType.AvatarPosition] = OnPosition,
        [EntityEventType.AvatarNavAgent] = OnNavAgent,
        [EntityEventType.AvatarCastSkill] = OnCastSkill,
        [EntityEventType.AvatarAddBuff] = OnAddBuff,
        [EntityEventType.AvatarRemoveBuff] = OnRemoveBuff,
        [EntityEventType.AvatarBanOperate] = OnBanOperate,
        [EntityEventType.MyMoneyChange] = OnChangeMoney,
    };

    /// <summary>What the player has spent in this scene.</summary>
    public long NetGoldConsume { get; private set; }

    static NylGameCore Core => NylGameCore.Instance!;

    static NylNetMgr NetMgr => Core.NetMgr;

    static NylUiMgr Views => NylUiMgr.Instance;

    /// <summary>In ticks of 100 ns.</summary>
    static long Now => DateTime.UtcNow.Ticks;

    public void OnInit()
    {
        // Two listeners of one event fail here, and not by one of them hearing nothing.
        installed = new(listeners.Concat(GameFeature.All.SelectMany(feature => feature.Listeners)));
        // Starts only after the joined table is complete: a duplicate type throws above, before
        // anything has been registered.
        foreach (var (type, listener) in installed)
            EntityEventDispatcher.Instance.AddListener(type, listener);
    }

    public void UnInit()
    {
        foreach (var type in installed.Keys)
            EntityEventDispatcher.Instance.RemoveListener(type);
    }

    public void OnSettingGoldConsume(long consume) => NetGoldConsume = consume;

    static void OnMobileLoginResult(LoginRep reply)
    {
        NylCoreSetting.WechatMpBound = reply.WechatMpBound;
        NylCoreSetting.WxMoneyVerify = reply.NeedWxMoneyVerify;
        // May be empty; OnSelectAccount then fills it with the name of the selected role.
        NylCoreSetting.SetPlayerString("UseNick", reply.NickName);
        NylCoreSetting.SetPlayerString("LoginToken", reply.LoginToken);
        NylCoreSetting.SetPlayerString("UserId", reply.UserId.ToString());
        // Method 0 stores 1, every other method 0.
        Core.dataMgr.SetData(FirstLogin, reply.Method == 0 ? 1 : 0);
        Core.dataMgr.SetData((int)DataID.RealNameLevel, reply.RealNameLevel);
    }

    /// <summary>The stored token does not serve any more: the player logs in anew, the way he did at first.</summary>
    static void OnMobileLoginFailure(int method)
    {
        Views.Hide(ViewIds.Waiting);
        // Goes before the switch, as the phone case may store another token under the same key.
        NylCoreSetting.OnDeleteString("LoginToken");
        var device = NylSingle.GetSingle<NetMobileHandler>()!;
        // A method outside these four starts no new login; the waiting view is hidden and the
        // token gone all the same.
        switch (method)
        {
            case LoginMethod.Phone:
                if (NylConfigProvider.Dict.GetConf("UseToken") != null)
                    NylCoreSetting.SetPlayerString("LoginToken", NylConfigProvider.Dict.Get("UseToken"));
                Views.ShowEx(ViewIds.PhoneLogin, null);
                break;
            case LoginMethod.Mobile:
                device.OnMobileLogin();
                break;
            case LoginMethod.Google:
                device.OnGooglePlayLogin();
                break;
            case LoginMethod.Visitor:
                device.OnVisitorLogin();
                break;
        }
    }

    static void OnCreateAccount(Account account, PbAccountRoleInfo? role)
    {
        // Without a role nothing is selected and NetMgr stays as it was.
        if (role == null)
            return;
        // The list outlives this call while the record is only lent, so a copy goes in.
        role = role.Clone();
        NetMgr.SelectAccount = account;
        (NetMgr.AccountRoleInfo ??= []).Add(role);
        NetMgr.IsCreateAccount = true;
        NetMgr.LastRoleGuid = role.Guid;
        // Comes last, so that NetMgr already holds the account and the new role when the selection
        // starts.
        NetMgr.OnSelectAccount(role.Guid, role.SceneId, true);
    }

    static void OnSelectAccount(int roleType, string nickName)
    {
        Core.PlayerId = roleType;
        Core.PlayerName = nickName;
        NetMgr.CreateAvata = true;
        // At the first login the account had no name yet.
        if (NylCoreSetting.GetPlayerString("UseNick").Length == 0)
            NylCoreSetting.SetPlayerString("UseNick", nickName);
    }

    static void OnRoundTrip(long sent)
    {
        // Ticks of 100 ns become milliseconds: 500,000 ticks give 50. The stamp must come from
        // Now, as the one MeasureRoundTrips sends does.
        NetMgr.Ping = (Now - sent) * 0.0001f;
        // Milliseconds become seconds here: with a ping of 50 at world time 200 this is 199.95,
        // one whole round trip back.
        NetMgr.HeardUntil = World.Current.Time.Now - NetMgr.Ping * 0.001;
    }

    static void OnEnterRoom(int sceneId, long roomOwner, long timeStamp, int copyId)
    {
        NetMgr.OwnGuid = roomOwner;
        // Belongs with the next line: the stamp from the server, and the local real time at which
        // it was taken over.
        Core.ServiceGameTimeStamp = timeStamp;
        Core.StartGameTimeStartup = (float)World.Current.Time.Real;
        Views.Hide(ViewIds.Waiting);
        // An id below 1 names no scene: owner and clock are taken over, but the stored copy and
        // scene keep their values.
        if (sceneId < 1)
            return;
        // Copy and scene are stored before EnterScene, so code that runs during the entry finds
        // the new values.
        Core.dataMgr.SetData((int)DataID.BattleCopy, copyId);
        Core.dataMgr.SetData((int)DataID.BattleScene, sceneId);
        Core.SceneMgr.EnterScene(sceneId);
    }

    static void OnEnableTriggers(bool enable, long controller)
    {
        // Both values are set before the scene hears of it, since OnEnterComplete may start
        // triggers. Without a current scene they are all that changes.
        NetMgr.IsOnEnableTrigger = enable;
        NetMgr.Controller = controller;
        if (enable)
            Core.SceneMgr.currentScene?.OnEnterComplete();
    }

    static void OnAvatarData(Avatar self)
    {
        // The level is stored in both places before the scene manager is told that the data is
        // complete.
        Core.dataMgr.InitialVipLevel = self.VipLv;
        Core.dataMgr.SetData(ZqResPath.InitialVipLevel, self.VipLv);
        Core.SceneMgr.OnReceiveComplete();
    }

    static void OnChangeMoney(Avatar avatar, ZqCurrencyType currency)
    {
        // Changes of other avatars are ignored; the currency makes no difference.
        if (avatar.IsPlayer)
            Core.SceneMgr.OnUpMoneyTitle();
    }

    void OnAccountInfo(Account account, RepeatedField<PbAccountRoleInfo> roles, long lastRole)
    {
        // Replaces the whole list, where OnCreateAccount adds to it. The roles are copied for the
        // same reason as there.
        NetMgr.AccountRoleInfo = [.. roles.Select(role => role.Clone())];
        NetMgr.LastRoleGuid = lastRole;
        NetMgr.CurrentAccount = account;
        if (roles.Count > 0)
        {
            NetMgr.SelectAccount = account;
            NetMgr.IsCreateAccount = true;
        }
        MeasureRoundTrips();
    }

    /// <summary>Every second, for as long as the gate is open; each login begins anew.</summary>
    void MeasureRoundTrips()
    {
        // A login may follow another while the old timer still runs; without this two would send
        // requests side by side.
        Core.TimerMgr.RemoveTimer(roundTrips);
        roundTrips = Core.TimerMgr.AddIntsTimer(() =>
        {
            if (NetMgr.CompleteGate)
                Gate.Instance.ClientRtt(Now);
            // The answer decides whether the timer goes on: once the gate is closed it ends, and
            // the next OnAccountInfo starts a new one.
            return NetMgr.CompleteGate;
        }, 1000, 1000, 0);
    }
}

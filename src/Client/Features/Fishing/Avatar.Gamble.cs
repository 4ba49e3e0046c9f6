/*
 * Sends the player's table requests through CellCall and turns the answers into events for the
 * rest of the client. A request method fills one message and hands back no result; what came of it
 * arrives later, in the handler that RegisterGambleMsg ties to the answer's MsgId, so that method
 * has to run before these answers can be heard. The handlers pass fields on through Raise or the
 * event dispatcher. The one piece of state written here is IsDouble, and only by an answer, not by
 * the request.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The fishing table: bets, guns, the state of each seat, pools. What a refusal means is left to the scripts.</summary>
public partial class Avatar
{
    /// <summary>
    /// Changes nothing locally: listeners learn which gun holds from HandleSwitchGun, once the
    /// answer is in.
    /// </summary>
    public void OnSwitchGun(int gun) => CellCall<CC_PlayerChangeGunReq>(MsgId.CcPlayerChangeGun, m => m.GunId = gun);

    public void OnSwitchDoubleMode(bool on) => CellCall<CC_PlayerSwitchDoubleModeReq>(MsgId.CcPlayerSwitchDoubleMode, m => m.DoubleOn = on);

    /// <summary>
    /// The event raised for the answer carries Ret, Mutiple and Cannon but not Penetrate.
    /// </summary>
    public void OnSettingBattleMultiple(int multiple, int cannon, bool penetrate) =>
        CellCall<CC_GambleSetMultipleReq>(MsgId.CcGambleSetMultiple, m => (m.Mutiple, m.Cannon, m.Penetrate) = (multiple, cannon, penetrate));

    /// <summary>Asks how much free automatic fire is left.</summary>
    public void OnFreeAutoAttack() => CellCall(MsgId.CcQueryFreeAutoAttack, Gate.BuildMsg<CC_QueryFreeAutoAttackReq>());

    public void OnUseFreeAutoAttack(int active) => CellCall<CC_SwitchFreeAutoAttackReq>(MsgId.CcSwitchFreeAutoAttack, m => m.OnOff = active);

    public void OnQueryGoldPoolInfo(int id) => CellCall<CC_QueryGoldPoolInfoReq>(MsgId.CcQueryGoldPoolInfo, m => m.PoolId = id);

    /// <summary>Asks for a page of what the pools have paid out.</summary>
    public void OnFetchPoolDivideUpRecords(int start, int count, int type) =>
        CellCall<CC_FetchPoolDivideUpRecordsReq>(MsgId.CcFetchPoolDivideUpRecords, m => (m.Start, m.Count, m.Type) = (start, count, type));

    public void OnShootArrow(int itemId, int count) =>
        CellCall<CC_PlayerShootArrowReq>(MsgId.CcPlayerShootArrow, m => (m.ItemId, m.ItemCount) = (itemId, count));

    /// <summary>
    /// Each type argument has to fit the message that its id stands for. The call at the end chains
    /// the economy handlers, so one call registers both groups.
    /// </summary>
    void RegisterGambleMsg()
    {
        On<CC_GambleSetMultipleResp>(MsgId.CcGambleSetMultiple, HandleGambleSetMultiple);
        On<CC_GambleDataSync>(MsgId.CcGambleDataSync, HandleGambleDataSync);
        On<CC_PlayerShootArrowResp>(MsgId.CcPlayerShootArrow, HandleShootArrow);
        On<CC_QueryFreeAutoAttackResp>(MsgId.CcQueryFreeAutoAttack, HandleFreeAutoAttack);
        On<CC_FetchPoolDivideUpRecordsResp>(MsgId.CcFetchPoolDivideUpRecords, HandleFetchPoolDivideUpRecords);
        On<CC_QueryGoldPoolInfoResp>(MsgId.CcQueryGoldPoolInfo, HandleQueryGoldPoolInfo);
        On<CC_PlayerSwitchDoubleModeResp>(MsgId.CcPlayerSwitchDoubleMode, HandleSwitchDoubleMode);
        On<CC_PlayerChangeGunResp>(MsgId.CcPlayerChangeGun, HandleSwitchGun);
        RegisterEconomyMsg();
    }

    /// <summary>
    /// Passes Ret on unjudged, so a listener has to check it before it uses the two values.
    /// </summary>
    void HandleGambleSetMultiple(CC_GambleSetMultipleResp m) => Raise(EntityEventType.SettingMultipleTask, m.Ret, m.Mutiple, m.Cannon);

    /// <summary>
    /// FishingFeature ties this event to OnGambleSyncTask, so the avatar and then the whole message
    /// must stay in the order that method takes.
    /// </summary>
    void HandleGambleDataSync(CC_GambleDataSync m) => EntityEventDispatcher.Instance.Dispatch(EntityEventType.GambleSyncTask, this, m);

    void HandleShootArrow(CC_PlayerShootArrowResp m) => Raise(EntityEventType.ShootArrowTask, m.ItemId, m.ItemCount, m.CurrencyType, m.CurrencyValue);

    /// <summary>A refusal would read as no time left, and as no records.</summary>
    void HandleFreeAutoAttack(CC_QueryFreeAutoAttackResp m)
    {
        if (Dbg.Succeeded(m.Ret, isShown: false))
            Raise(EntityEventType.FreeAutoAttackTask, m.FreeInUse, m.LeftFreeTime);
    }

    void HandleFetchPoolDivideUpRecords(CC_FetchPoolDivideUpRecordsResp m)
    {
        // A failed answer raises nothing, so a listener must not count on a reply to each request.
        // Start goes along to tell which page the records belong to.
        if (Dbg.Succeeded(m.Ret, isShown: false))
            Raise(EntityEventType.FetchPoolDivideUpRecords, m.Start, m.Records);
    }

    void HandleQueryGoldPoolInfo(CC_QueryGoldPoolInfoResp m) =>
        EntityEventDispatcher.Instance.Dispatch(EntityEventType.QueryGoldPoolInfo, this, m.BonusPoolData);

    /// <summary>Its event cannot tell of a refusal, and names the mode that stays then; that of the gun does the same.</summary>
    void HandleSwitchDoubleMode(CC_PlayerSwitchDoubleModeResp m)
    {
        // Zero or less counts as success. If the mode is off and switching it on fails with Ret 1,
        // IsDouble stays false and the event says false. It is set before the event, so that
        // listeners who read it see the new mode.
        if (m.Ret <= 0)
            IsDouble = m.DoubleOn;
        Raise(EntityEventType.SwitchDoubleMode, IsDouble);
    }

    /// <summary>
    /// With Ret 1 the event repeats the GunId already held, with Ret 0 it names the one in the
    /// answer. GunId itself is not written here.
    /// </summary>
    void HandleSwitchGun(CC_PlayerChangeGunResp m) => Raise(EntityEventType.SwitchGun, m.Ret > 0 ? GunId : m.GunId);

    void HandleMonsterDeadAffect(CC_MonsterDeadAffectSync m) =>
        EntityEventDispatcher.Instance.Dispatch(EntityEventType.MonsterDeadAffect, m.KillerGuid, m.MasterGuid, m.DeadKind, m.AffectedMonsters);
}

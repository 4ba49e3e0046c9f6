/*
 * Carries the player's interactions in a room between the scripts and the server. The Do methods
 * send requests through CellCall, and RegisterInteractMsg creates the InteractMgr and ties the
 * incoming messages to their handlers. Room records are stored in that InteractMgr first and then
 * dispatched from it, so listeners get the stored state and not the raw message.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>What the player does with things and others in a room.</summary>
public partial class Avatar
{
    /// <summary>
    /// Null until RegisterInteractMsg has run. The room handlers rely on it without a check, as
    /// they are registered only after it is set.
    /// </summary>
    InteractMgr? m_InteractData;

    /// <summary>None for a monster.</summary>
    public InteractMgr? InteractData => m_InteractData;

    public void DoAskInteract(long TargetGuid, int InteractId) =>
        CellCall<CC_PlayerAskInteractReq>(MsgId.CcPlayerAskInteract, m => (m.Targetguid, m.Interactid) = (TargetGuid, InteractId));

    public void DoEndInteract() => CellCall(MsgId.CcPlayerEndInteract, Gate.BuildMsg<CC_PlayerEndInteractReq>());

    public void DoAnswerInteract() => CellCall(MsgId.CcPlayerAnswerInteract, Gate.BuildMsg<CC_PlayerAnswerInteractReq>());

    public void DoActRoomInteract(int targetId, bool isUse) =>
        CellCall<CC_PlayerActNormalInteractReq>(MsgId.CcPlayerActNormalInteract, m => (m.TargetId, m.IsUse) = (targetId, isUse));

    void RegisterInteractMsg()
    {
        // Must come before the registrations below, whose handlers use it.
        m_InteractData = new InteractMgr();
        Resetting += m_InteractData.Reset;
        On<CC_PlayerInteractStateSync>(MsgId.CcPlayerInteractStateSync, HandleUpdateInteractState);
        On<CC_PlayerLifeSkillSync>(MsgId.CcPlayerLifeSkillSync, HandleLifeSkill);
        On<CC_OperateResultResp>(MsgId.CcPlayerAskInteract, HandleOperateResult);
        On<CC_PlayerActNormalInteractSync>(MsgId.CcPlayerActNormalInteract, HandleRoomInteractSync);
        // The same message type under two ids: the one above updates single records, this one
        // resets the whole table.
        On<CC_PlayerActNormalInteractSync>(MsgId.CcPlayerNormalInteractSendAll, HandleRoomInteractSyncAll);
    }

    void HandleUpdateInteractState(CC_PlayerInteractStateSync push)
    {
        // A push without Info is dropped, so listeners need not expect null there.
        if (push.Info != null)
            EntityEventDispatcher.Instance.Dispatch(EntityEventType.BhvUpdateInteractState, this, push.State, push.Info);
    }

    void HandleLifeSkill(CC_PlayerLifeSkillSync push)
    {
        if (LifeSkill == null)
            return;
        LifeSkill.UpdateLifeSkillInfo(push);
        Raise(EntityEventType.BhvLifeSkill);
    }

    void HandleRoomInteractSync(CC_PlayerActNormalInteractSync push)
    {
        // Must run before the loop, which looks up each record's target in the table.
        m_InteractData!.SetRoomInteractData(push);
        foreach (var record in push.InteractData)
        {
            // One event per user: a record with users 1 and 2 raises two, one with an empty list
            // none.
            foreach (long user in record.RoleList)
                EntityEventDispatcher.Instance.Dispatch(EntityEventType.HandleRoomInteract, record.TargetId, user,
                    m_InteractData.RoomInteractData[record.TargetId]);
        }
    }

    void HandleRoomInteractSyncAll(CC_PlayerActNormalInteractSync push)
    {
        // Listeners get the whole table in one event, not one for each user.
        m_InteractData!.ResetAllRoomInteractData(push);
        EntityEventDispatcher.Instance.Dispatch(EntityEventType.HandleRoomAllInteract, m_InteractData.RoomInteractData);
    }
}

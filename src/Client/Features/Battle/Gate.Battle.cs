using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Waves and monsters to come, and the records of battles.</summary>
public partial class Gate
{
    public void BackToLastCityScene() => BaseRPC(MsgId.CbBackToLastCityScene, BuildMsg<NoneReq>());

    public void GetBattleWaveIndex() => CellRPC(MsgId.CcBattleWaveSync, BuildMsg<NoneReq>());

    public void OnSelectHero(long guid, int heroId) => BaseRPC<CB_RoleSelectAvatarReq>(MsgId.CbRoleSelectAvatar, m => (m.Guid, m.AvatarId) = (guid, heroId));

    void RegisterBattleMsg()
    {
        Avatar.RegisterDropMsg(m_Dispatcher, () => PlayerAvatar);
        On<CC_OffTiggersSync>(MsgId.CcOffTriggersSync, HandleOffTiggersSync);
        // Nothing shows the waves.
        On<CC_BattleWaveSync>(MsgId.CcBattleWaveSync, _ => { });
        On<CB_RoleSelectAvatarResp>(MsgId.CbRoleSelectAvatar, OnHandleSelectHero);
        On<CC_WillCreateMonsterNotify>(MsgId.CcWillCreateMonsterNotify, HandleWillCreateMonsterNotify);
    }

    void HandleOffTiggersSync(CC_OffTiggersSync push) => EntityEventDispatcher.Instance.Dispatch(EntityEventType.WaitingTiggersOff, push.TriggerIds);

    void OnHandleSelectHero(CB_RoleSelectAvatarResp reply) => EntityDeal.Instance.Implementation(EntityEventType.TakeSelectHero, PlayerAvatar, reply.Ret);

    void HandleWillCreateMonsterNotify(CC_WillCreateMonsterNotify push) =>
        EntityEventDispatcher.Instance.Dispatch(EntityEventType.WillCreateMonsterTask, push.MonsterUid, push.MsAfter, push.Position);
}

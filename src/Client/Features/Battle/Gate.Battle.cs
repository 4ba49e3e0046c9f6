/*
 * Sends the gate's battle requests and passes the servers' battle pushes on without storing them.
 * RegisterBattleMsg ties message ids to handlers and has to run before the pushes can arrive here.
 * Trigger and monster notices go to EntityEventDispatcher, the hero choice to EntityDeal, and
 * waves and dice to the events declared here, which do nothing while nobody listens.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Waves and monsters to come, and the records of battles.</summary>
public partial class Gate
{
    /// <summary>Waves, deaths and dice have no events on the buses; a scene that shows them listens here.</summary>
    internal event Action<int>? WavesCleared;

    internal event Action<long>? MonsterDied;

    internal event Action<CC_DiceForDropItemSync>? DiceThrown;

    internal event Action<CC_DiceForDropItemResultSync>? DiceDecided;

    public void BackToLastCityScene() => BaseRPC(MsgId.CbBackToLastCityScene, BuildMsg<NoneReq>());

    /// <summary>
    /// The answer comes under the same message id and reaches listeners through WavesCleared.
    /// </summary>
    public void GetBattleWaveIndex() => CellRPC(MsgId.CcBattleWaveSync, BuildMsg<NoneReq>());

    [ForOthers]
    public void OnSelectHero(long guid, int heroId) => BaseRPC<CB_RoleSelectAvatarReq>(MsgId.CbRoleSelectAvatar, m => (m.Guid, m.AvatarId) = (guid, heroId));

    /// <summary>
    /// Called by the handlers that Avatar.RegisterDropMsg sets up, so dice from any dispatcher
    /// registered there end in this one event.
    /// </summary>
    internal void HandleDiceDropItemSync(CC_DiceForDropItemSync dice) => DiceThrown?.Invoke(dice);

    internal void HandleDiceForDropItemResultSync(CC_DiceForDropItemResultSync result) => DiceDecided?.Invoke(result);

    void RegisterBattleMsg()
    {
        // The avatar is passed as a function so that each push reads the current PlayerAvatar,
        // which may be null or another one at registration.
        Avatar.RegisterDropMsg(m_Dispatcher, () => PlayerAvatar);
        On<CC_OffTiggersSync>(MsgId.CcOffTriggersSync, HandleOffTiggersSync);
        On<CC_BattleWaveSync>(MsgId.CcBattleWaveSync, HandleBattleWaveSync);
        On<CB_RoleSelectAvatarResp>(MsgId.CbRoleSelectAvatar, OnHandleSelectHero);
        On<CC_WillCreateMonsterNotify>(MsgId.CcWillCreateMonsterNotify, HandleWillCreateMonsterNotify);
    }

    void HandleOffTiggersSync(CC_OffTiggersSync push) => EntityEventDispatcher.Instance.Dispatch(EntityEventType.WaitingTiggersOff, push.TriggerIds);

    void HandleBattleWaveSync(CC_BattleWaveSync push) => WavesCleared?.Invoke(push.WaveIndex);

    void OnHandleSelectHero(CB_RoleSelectAvatarResp reply) => EntityDeal.Instance.Implementation(EntityEventType.TakeSelectHero, PlayerAvatar, reply.Ret);

    void HandleWillCreateMonsterNotify(CC_WillCreateMonsterNotify push) =>
        EntityEventDispatcher.Instance.Dispatch(EntityEventType.WillCreateMonsterTask, push.MonsterUid, push.MsAfter, push.Position);
}

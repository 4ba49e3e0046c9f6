/*
 * Carries the fighting of a character between this client and the servers. The public methods only
 * build and send requests; they change nothing on the avatar. RegisterBattleMsg binds the incoming
 * messages to the handlers, which store the new state, raise an event, or do both. Where a handler
 * does both, the state is stored first, so that listeners find the new values on the avatar.
 * Messages about the end of a battle, about drops and about reviving are bound for a player's
 * avatar only.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Moves, skills, damage and healing.</summary>
public partial class Avatar
{
    /// <summary>How his last battle has ended. The event of its end tells only of those who fought.</summary>
    public ZqBattleResult BattleResult { get; private set; }

    /// <summary>
    /// Goes out through BaseCall, while the other requests here go through CellCall.
    /// </summary>
    [ForOthers]
    public void PlayerChooseReborn() => BaseCall(MsgId.CcPlayerChooseReborn, Gate.BuildMsg<CC_PlayerChooseRebornReq>());

    /// <summary>
    /// The answer comes back to HandlePlayerReliveResult under the same message id.
    /// </summary>
    public void DoRelive(int reliveId) => CellCall<CC_ClientReliveReq>(MsgId.CcReliveReq, m => m.ReliveId = reliveId);

    /// <summary>Tells that the monster, which this client controls, has its unit.</summary>
    public void ClientEntityReady(long guid) => CellCall<CC_ClientEntityReadyReq>(MsgId.CcClientEntityReady, m => m.Guid = guid);

    /// <summary>
    /// Sending does not raise AvatarCastSkill; that waits for the reply in HandleCastSkill.
    /// </summary>
    public void CastSkill(int skillID, long targetId, float dirX, float dirY, float dirZ) => CellCall<CastSkillReq>(MsgId.CcCharacterCastSkill, m =>
        (m.SkillId, m.TargetId, m.Direction) = (skillID, targetId, new(dirX, dirY, dirZ)));

    /// <summary>
    /// Mind the order when choosing an overload: the fourth argument is the damage type here, but
    /// the amount of damage in the other one. With (a, r, 7, 1, 50, 40, 3) skill 7 deals damage 50
    /// of type 1, with a real damage of 40 and the seed 3.
    /// </summary>
    public void MakeDamage(long attacker, long receiver, int skillID, int damgeType, int damage, int realDmg, int seed)
    {
        var request = DamageRequest(attacker, receiver, skillID, damage);
        (request.DamageType, request.RealDamage, request.Seed) = (damgeType, realDmg, seed);
        CellCall(MsgId.CcMakeDamage, request);
    }

    /// <summary>
    /// The two flags at the end select this overload, which sets no damage type, real damage or
    /// seed.
    /// </summary>
    public void MakeDamage(long attacker, long receiver, int skillId, int damage, bool isCritical, bool isSlay)
    {
        var request = DamageRequest(attacker, receiver, skillId, damage);
        (request.IsCritical, request.IsSlay) = (isCritical, isSlay);
        CellCall(MsgId.CcMakeDamage, request);
    }

    /// <summary>
    /// Treater and receiver may be the same: AdventureScene sends the player's own id twice, with
    /// the value 0.
    /// </summary>
    public void MakeTreatment(long treater, long receiver, int skillId, int treatValue) =>
        CellCall<CC_MakeTreatmentReq>(MsgId.CcMakeTreatment, m => (m.Treater, m.Receiver, m.SkillId, m.TreatValue) = (treater, receiver, skillId, treatValue));

    /// <summary>
    /// Fills the four fields that both kinds of damage request share; the caller adds its own and
    /// sends the message.
    /// </summary>
    static MakeDamageReq DamageRequest(long attacker, long receiver, int skillId, int damage)
    {
        var request = Gate.BuildMsg<MakeDamageReq>();
        (request.Attacker, request.Receiver, request.SkillId, request.Damage) = (attacker, receiver, skillId, damage);
        return request;
    }

    void RegisterBattleMsg()
    {
        if (IsPlayerAvatar)
        {
            On<CB_RoomBattleEndResultSync>(MsgId.CbRoomBattleEndResultSync, HandleRoomBattleEndResultSync);
            RegisterDropMsg(m_Dispatcher, () => this);
            On<NoneResp>(MsgId.CcReliveReq, HandlePlayerReliveResult);
        }
        RegisterMoveMsg();
        On<CC_MonsterDeadAffectSync>(MsgId.CcMonsterDeadAffectSync, HandleMonsterDeadAffect);
        On<MonsterAIBehavior>(MsgId.CcMonsterAibehavior, HandleAIBehaviort);
        On<CastSkillResp>(MsgId.CcCharacterCastSkill, HandleCastSkill);
        // Damage comes back under an id of its own, whereas casts and treatments are answered
        // under the id of their request.
        On<MakeDamageResp>(MsgId.CcRecvDamage, HandleRecvDamage);
        On<CC_MakeTreatmentResp>(MsgId.CcMakeTreatment, HandleRecvTreatment);
        On<CC_CharacterAttrSync>(MsgId.CcCharacterAttrSync, HandleAttrSync);
        On<CC_PlayerFightValueSync>(MsgId.CcPlayerFightValue, HandlePlayerFightValueSync);
        On<CC_BanDebuffDataSync>(MsgId.CcBanDebuffDataSync, HandleBanDebuffDataSync);
        On<CC_BanOperateDataSync>(MsgId.CcBanOperateDataSync, HandleBanOperateDataSync);
        On<CC_IgnoreDmgSync>(MsgId.CcIgnoreDmgSync, HandleIgnoreDmgSync);
        On<CC_ShieldHpSync>(MsgId.CcShieldHpSync, HandleShieldHpSync);
        On<CC_ShieldHpFractureSync>(MsgId.CcShieldHpFractureSync, HandleShieldHpFractureSync);
    }

    /// <summary>A refusal is reported, and goes on to the listener.</summary>
    void HandleCastSkill(CastSkillResp reply)
    {
        Dbg.Succeeded(reply.Ret);
        OnCaskSkill(reply.Ret, reply.TargetId, reply.SkillId, reply.Direction);
    }

    /// <summary>
    /// The code travels inside the record, so a listener must look at it before it takes the cast
    /// as done.
    /// </summary>
    void OnCaskSkill(int code, long targetId, int skillId, Vector3? dir) =>
        EntityEventDispatcher.Instance.Dispatch(EntityEventType.AvatarCastSkill, this, new NetSkillData(code, targetId, skillId, dir));

    void HandleRecvDamage(MakeDamageResp reply)
    {
        // The code is checked for the report only and does not travel with the event; listeners
        // get the attack result instead.
        Dbg.Succeeded(reply.Ret);
        OnRecvDamage((ZqAtkRetType)reply.AtkRetType, reply.Attacker, reply.SkillId, reply.Damage, reply.DmgEffect, reply.IsCritical, reply.IsSlay);
    }

    /// <summary>
    /// The result comes first here but last in the record, next to two flags that the compiler
    /// would let you swap.
    /// </summary>
    void OnRecvDamage(ZqAtkRetType result, long attacker, int skillId, int damage, int effectId, bool isCritical, bool isSlay) =>
        EntityEventDispatcher.Instance.Dispatch(EntityEventType.AvatarDamager, this,
            new DamageNetData(attacker, skillId, damage, effectId, isCritical, isSlay, result));

    void HandleRecvTreatment(CC_MakeTreatmentResp reply)
    {
        Dbg.Succeeded(reply.Ret);
        // Listeners read these values by position: the avatar, the treater, the skill, then the
        // amount.
        EntityEventDispatcher.Instance.Dispatch(EntityEventType.AvatarTreat, this, reply.Treater, reply.SkillId, reply.TreatValue);
    }

    void HandleRoomBattleEndResultSync(CB_RoomBattleEndResultSync push)
    {
        // After a failure BattleResult keeps its former value, and no event is raised.
        if (!Dbg.Succeeded(push.RetCode))
            return;
        // Has to be set before the event, which hands over the team mates but not the result.
        BattleResult = (ZqBattleResult)push.BattleResult;
        Raise(EntityEventType.TeamSettleSync, push.TeamMates);
    }

    void HandlePlayerReliveResult(NoneResp reply)
    {
        // Only success raises the event, so the code that listeners receive brings them no
        // refusal.
        if (Dbg.Succeeded(reply.Ret))
            EntityDeal.Instance.Implementation(EntityEventType.MyReliveResult, this, reply.Ret);
    }

    void HandleAttrSync(CC_CharacterAttrSync push)
    {
        // A message field that was not sent is null. Both sets of attributes then stay as they
        // were.
        if (push.AttrInfo == null)
        {
            Dbg.LogError($"The attributes of {ID} came without their values");
            return;
        }
        AttrInfo.ConvertFromPbInfo(push.AttrInfo, this, false);
        AttrBaseInfo.ConvertFromPbInfo(push.AttrBaseInfo, this, true);
    }

    void HandlePlayerFightValueSync(CC_PlayerFightValueSync push)
    {
        // The old total is needed for the event and would be lost in the assignment below. The new
        // total is taken as sent, not added up from its four parts.
        int before = m_FightValue;
        (m_FightValue, m_Equipvalue, m_Skillvalue, m_GuardianValue, m_LevelValue) =
            (push.Value, push.EquipValue, push.SkillValue, push.GuardianValue, push.LevelValue);
        // Going from 1200 to 1350 with ShowChange set reports both numbers; an equal total, or a
        // push without ShowChange, is stored silently.
        if (m_FightValue != before && push.ShowChange)
            EntityDeal.Instance.Implementation(EntityEventType.MyFightScoreChange, null, before, m_FightValue);
    }

    /// <summary>Changes single bans; one that is lifted stays with the value 0.</summary>
    void HandleBanDebuffDataSync(CC_BanDebuffDataSync push)
    {
        // Types that the push does not name keep their values. A negative value counts as lifted:
        // -1 is stored as 0.
        for (int i = 0; i < push.BanDebuffData.Count; i++)
            BanDebuff[push.BanDebuffData[i].DebuffType] = Math.Max(push.BanDebuffData[i].DebuffValue, 0);
    }

    void HandleBanOperateDataSync(CC_BanOperateDataSync push)
    {
        for (int i = 0; i < push.BanOperateData.Count; i++)
        {
            var ban = push.BanOperateData[i];
            BanOperate[ban.BanType] = Math.Max(ban.BanValue, 0);
            // One event goes out for each entry, before the next entry is stored. A value of 2 is
            // stored as 2 and reported as true; -1 is stored as 0 and reported as false.
            EntityEventDispatcher.Instance.Dispatch(EntityEventType.AvatarBanOperate, this, ban.BanType, ban.BanValue > 0);
        }
    }

    void HandleIgnoreDmgSync(CC_IgnoreDmgSync push)
    {
        // Never below 0, and the event carries this stored value rather than the one that was
        // sent.
        IgnoreDamage = Math.Max(push.IgnoreDamage, 0);
        EntityEventDispatcher.Instance.Dispatch(EntityEventType.AvatarIgnoreSync, this, IgnoreDamage);
    }

    void HandleShieldHpSync(CC_ShieldHpSync push)
    {
        // Without values the old shield stays, and nobody is told of a change.
        if (push.ShieldHpData == null)
        {
            Dbg.LogError($"The shield of {ID} came without its values");
            return;
        }
        SetShield(push.ShieldHpData);
        EntityDeal.Instance.Implementation(EntityEventType.AvatarChangeProperty, this);
    }

    /// <summary>
    /// Passes on only that it happened: nothing is read from the push, and no shield value is
    /// changed here.
    /// </summary>
    void HandleShieldHpFractureSync(CC_ShieldHpFractureSync push) => EntityEventDispatcher.Instance.Dispatch(EntityEventType.AvatarShieldHpFracture, this);

    /// <param name="code">Above 0 the cast was refused.</param>
    public readonly record struct NetSkillData(int code, long targetId, int skillId, Vector3? dir);

    /// <summary>
    /// The attack result is a plain cast of the server's number, so a number without a name in the
    /// enum still arrives, and listeners need a default case.
    /// </summary>
    public readonly record struct DamageNetData(long attacker, int skillId, int damage, int effectId, bool isCritical, bool isSlay, ZqAtkRetType atkRetType);
}

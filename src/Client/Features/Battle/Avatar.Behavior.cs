/*
 * Turns the behaviours that the servers choose for a monster into local events, and sends reports
 * back. A push reaches HandleAIBehaviort, bound in RegisterBattleMsg, which hands the id and the
 * packed arguments to OnAIBehavior. There the id becomes an event type, the type decides which
 * message the arguments are unpacked as, and the event goes out with this avatar ahead of the
 * values. The report methods are separate from that path: they keep no state, and their callers
 * decide when to send.
 */
using Google.Protobuf;
using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The behaviours that the servers choose for a monster, as events, and the reports on them.</summary>
public partial class Avatar
{
    [ForOthers]
    public void OnStageTransit(int stage) => CellCall<CharacterStageTransitReq>(MsgId.CcStageTransit, m => m.Stage = stage);

    /// <summary>
    /// A null position is left out of the message, as in the other reports that take one.
    /// </summary>
    [ForOthers]
    public void OnEndGoBornLocation(Vector3? pos) => CellCall<Character_EndGoBornLocationReq>(MsgId.CcEndGoBornLocation, m => m.Pos = pos);

    [ForOthers]
    public void OnEndGoToAttackLocation(Vector3? pos) =>
        CellCall<Character_EndGoToAttackLocationReq>(MsgId.CcEndGoToAttackLocation, m => m.Pos = pos);

    [ForOthers]
    public void OnEndGoToEnemy(Vector3? pos) => CellCall<Character_EndGoToEnemyReq>(MsgId.CcEndGoToEnemy, m => m.Pos = pos);

    [ForOthers]
    public void OnEndMotionTo(Vector3? pos) => CellCall<Character_EndMotionToReq>(MsgId.CcEndMotionTo, m => m.Pos = pos);

    /// <summary>
    /// The only report here that carries both a position and a flag; state is sent as given, false
    /// included.
    /// </summary>
    [ForOthers]
    public void NavAgent(Vector3? pos, bool state) => CellCall<Character_NavAgentReq>(MsgId.CcNavAgent, m => (m.DestPos, m.State) = (pos, state));

    [ForOthers]
    public void OnPlayerRandomMove(bool run) => CellCall<PlayerRandomMoveReq>(MsgId.CcPlayerRandomMove, m => m.Run = run);

    /// <summary>
    /// Goes through BaseCall, unlike the other reports here, and sets no field.
    /// </summary>
    [ForOthers]
    public void SendAIRunningSuccess() => BaseCall(MsgId.CcAirunningSuccess, Gate.BuildMsg<NoneReq>());

    /// <summary>Names of scripts and resources are only passed on: nothing runs or opens them.</summary>
    public void OnAIBehavior(int id, ByteString args)
    {
        var bus = EntityEventDispatcher.Instance;
        // The first arm that matches wins, so the three named ids never reach the offset rule.
        // That rule adds the id to BhvInvalid: an id of 3, if in range, gives the event whose
        // number is 3 higher. The events must therefore keep the numbering of BhvID; one inserted
        // among them would shift those after it. Ids outside the range become BhvInvalid.
        var type = (BhvID)id switch
        {
            BhvID.BhvRunningUntilSuccess => EntityEventType.BhvRunningUntilSuccess,
            BhvID.BhvSetLink => EntityEventType.BhvSetLink,
            BhvID.BhvStartTalk => EntityEventType.BhvStartTalk,
            > BhvID.BhvInvalid and <= BhvID.BhvResetSkill => EntityEventType.BhvInvalid + id,
            _ => EntityEventType.BhvInvalid,
        };
        switch (type)
        {
            // These two end here: no event is raised, and their arguments are not unpacked.
            case EntityEventType.BhvInvalid or EntityEventType.BhvDestroySelf: break;
            // Listeners get the whole message here, for the two skill waits and for the start of a
            // talk. The other cases with arguments hand over single fields, so each listener must
            // expect just what its event carries.
            case EntityEventType.BhvAddBoilSkill: One(args.Unpack<BhvArg_AddBoilSkill>()); break;
            case EntityEventType.BhvAddBuff: One(args.Unpack<BhvArg_AddBuff>().BuffId); break;
            // The order of the pair is the order in which listeners receive the values.
            case EntityEventType.BhvAddMonsterIdBuf: Two(args.Unpack<BhvArg_AddMonsterBuff>(), m => (m.MonsterId, m.BuffIds)); break;
            case EntityEventType.BhvAddSkill: One(args.Unpack<BhvArg_AddSkill>().SkillIds); break;
            case EntityEventType.BhvAddSkillBoil: One(args.Unpack<BhvArg_AddSkillBoil>().AddBoil); break;
            case EntityEventType.BhvBeAttack: One(args.Unpack<BhvArg_BeAttack>().EntityId); break;
            case EntityEventType.BhvCallLua: One(args.Unpack<BhvArg_CallLua>().LuaId); break;
            case EntityEventType.BhvChangeNpctype: One(args.Unpack<BhvArg_ChangeNPCType>().Type); break;
            case EntityEventType.BhvChangeResource: One(args.Unpack<BhvArg_ChangeResource>().ResPath); break;
            case EntityEventType.BhvDelBuf: One(args.Unpack<BhvArg_DelBuff>().BuffId); break;
            case EntityEventType.BhvDelExpressionId: One(args.Unpack<BhvArg_DelExpressionID>().Id); break;
            case EntityEventType.BhvDelMonsterIdbuf: Two(args.Unpack<BhvArg_DelMonsterBuf>(), m => (m.MonsterId, m.BuffIds)); break;
            case EntityEventType.BhvDelSkill: One(args.Unpack<BhvArg_DelSkill>().SkillIds); break;
            case EntityEventType.BhvGoToAttackLocation: Two(args.Unpack<BhvArg_GoToAttackLocation>(), m => (m.Position, m.Rotation)); break;
            case EntityEventType.BhvGoToEnemy: Two(args.Unpack<BhvArg_GoToEnemy>(), m => (m.Range, m.TargetPos)); break;
            case EntityEventType.BhvLoseHp: Two(args.Unpack<BhvArg_LoseHP>(), m => (m.MonsterId, m.LoseHp)); break;
            case EntityEventType.BhvMotionTo: One(args.Unpack<BhvArg_MotionTo>().Pos); break;
            case EntityEventType.BhvPlayAction: One(args.Unpack<BhvArg_PlayAction>().ActionName); break;
            case EntityEventType.BhvPlayEffect: One(args.Unpack<BhvArg_PlayEffect>().EffectId); break;
            case EntityEventType.BhvPlayTrigger: One(args.Unpack<BhvArg_PlayTrigger>().TriggerId); break;
            case EntityEventType.BhvRaiseEvent: One(args.Unpack<BhvArg_RaiseEvent>().EventId); break;
            case EntityEventType.BhvRandomMove: One(args.Unpack<BhvArg_RandomMove>().Range); break;
            // The flag goes ahead of the id, so that a listener can tell that there is no enemy
            // without judging by the id.
            case EntityEventType.BhvSelectAttacker: Two(args.Unpack<BhvArg_SelectAttacker>(), m => (m.HasEnemy, m.EnemyEntityId)); break;
            case EntityEventType.BhvSelectEnemyOnce: Two(args.Unpack<BhvArg_SelectEnemyOnce>(), m => (m.HasEnemy, m.EnemyEntityId)); break;
            case EntityEventType.BhvTeamPatrol: One(args.Unpack<BhvArg_TeamPatrol>().TeamId); break;
            case EntityEventType.BhvTurnAngle: One(args.Unpack<BhvArg_TurnAngle>().Rotation); break;
            // Three values are more than the helpers take, so this case dispatches by itself: slot
            // type, skill, then target.
            case EntityEventType.BhvUseBoilskillPromptlyWait:
                var boil = args.Unpack<BhvArg_UseBoilSkillPromptlyWait>();
                bus.Dispatch(type, this, boil.BoilSkillSlotType, boil.BoilSkillUid, boil.TargetGuid);
                break;
            // Both behaviours share one message type; only the event type tells listeners which of
            // them was chosen.
            case EntityEventType.BhvUseRandomSkillWait or EntityEventType.BhvUseSkillWait: One(args.Unpack<BhvArg_UseSkillWait>()); break;
            case EntityEventType.BhvWarningWaitTime:
                var warning = args.Unpack<BhvArg_WarningWaitTime>();
                bus.Dispatch(type, this, warning.SkillSlotType, warning.SkillUid, warning.TargetGuid);
                break;
            // Unlike the two selecting behaviours, this one passes the enemy's id without a flag.
            case EntityEventType.BhvFindEnemy: One(args.Unpack<BhvArg_FindEnemy>().EnemyEntityId); break;
            case EntityEventType.BhvDelMonsterExpressionId: Two(args.Unpack<BhvArg_DelMonsterExpressionID>(), m => (m.MonsterId, m.ExpressionId)); break;
            case EntityEventType.BhvFollowCaptain: One(args.Unpack<BhvArg_FollowCaptain>().Range); break;
            case EntityEventType.BhvFollowPlayer: One(args.Unpack<BhvArg_FollowPlayer>().Range); break;
            case EntityEventType.BhvRunningUntilSuccess: One(args.Unpack<BhvArg_RunningUntilSuccess>().ActionName); break;
            case EntityEventType.BhvStartTalk: One(args.Unpack<BhvArg_StartTalk>()); break;
            // The remaining behaviours go out with the avatar alone, and their arguments are not
            // read. A new behaviour that has arguments needs a case above, or they are dropped
            // without an error.
            default: bus.Dispatch(type, this); break;
        }

        // Both helpers use the type chosen above, so a case cannot raise the event of another one
        // by mistake.
        void One<T>(T value) => bus.Dispatch(type, this, value);

        void Two<T, T1, T2>(T record, Func<T, (T1, T2)> read)
        {
            // The fields are read once, before the dispatch, and go out as two separate arguments
            // rather than as a tuple.
            var (first, second) = read(record);
            bus.Dispatch(type, this, first, second);
        }
    }

    void HandleAIBehaviort(MonsterAIBehavior push)
    {
        // The check does not stop the behaviour: its event goes out whatever the code says, and
        // the code is not part of it.
        Dbg.Succeeded(push.Ret);
        OnAIBehavior(push.BehaviorId, push.BehaviorArgs);
    }
}

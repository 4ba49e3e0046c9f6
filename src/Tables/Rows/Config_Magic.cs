/*
 * Describes one effect of a buff as data alone: a state, a single attribute with its numbers, and
 * the timing. MagicState gives the broad kind of effect and Attribute.AttributeType the finer one,
 * so code that applies a row has both to go by. The two enums are separate lists with their own
 * numbering and can't stand in for each other. The row has no methods of its own.
 */
namespace Oxnyl.Client;

/// <summary>What a buff does to its unit. Times are in milliseconds.</summary>
[Table(135)]
public sealed class Config_Magic : ConfigRow<Config_Magic>
{
    public int ID;
    public string Name;

    /// <summary>Below 0 it acts once.</summary>
    public int Interval;
    /// <summary>
    /// In the same unit as Interval: a Duration of 3000 with an Interval of 500 spans six
    /// intervals.
    /// </summary>
    public int Duration;
    /// <summary>
    /// One object and not an array, so a row carries a single attribute type. It is null until
    /// something fills it.
    /// </summary>
    public ClassAttribute Attribute;
    public string Action;
    public ZqMagicState MagicState;

    public sealed class ClassAttribute
    {
        public ZqMagicAttributeType AttributeType;
        public int AttributeValue, MaxAttribute, Param3, Param4, Param5;
    }
}

/// <summary>
/// Has no entry for "nothing": the default value 0 is Sprint, so a row whose state was never set
/// reads as a sprint.
/// </summary>
public enum ZqMagicState
{
    Sprint, ForbidOperation, ChangeProp, Jump, UseSkill, ConditionChangeProp, ResistDeBuff, AddBuff, Refresh, Function, ChangePropRatio, ClearDeBuff,
    CarryHurt, Blink,
}

/// <summary>
/// Values follow from position, since none is written out: SprintSpeed is 0, ShieldHp 11 and RealHp
/// 12. A name put in the middle moves all later ones up by one, which breaks whatever holds them as
/// numbers; a name added at the end leaves them alone.
/// </summary>
public enum ZqMagicAttributeType
{
    SprintSpeed, NoTargetSprint, TrackSprint, FollowMove, AttackMove, ForbidAllOperation, ForbidMove, BlowUp, Slient, BanStopSkill, MoveSpeed, ShieldHp,
    RealHp, AddDodge, AddDefense, AddAttack, ChangeRealHp, AddCritValue, AddMpLimit, AddHpLimit, RealDamage, Invincible, DamageReduce, DamageResultReduce,
    ChangeSearchRange, AddHpMax, TreatLineBack, Invisible, AddExp, NoSelect, DmgAndTreat, AtkRatioRealDmg, CommonAttr, Jumpback, JumpSpeed, SkillID,
    SkillRing, BuffUseSkill, BuffUseSubSkill, ResistAll, ResistVertigo, ResistCalcination, ResistBleeding, ResistSlowing, ResistSilent, ResistBlowBack,
    ResistBlowUp, BuffID, HpRatioAddBuff, DelBuff, HpSwitchAttack, Blood, LineBlood, FreeDeath, FreeDeathToOther, AddLoseHpDamage, BothTreat,
    SuperpositionDamage, ReboundDamage, ReboundDeathDamage, StrengthenSlot, MoreDmgFromSkill, StrenthenTreat, MoreTreatFromSkill, CommonStrengthSkill,
    RebornBuff, Blew, DmgRecalcNomal, DmgRecalcAll, RecvDmgReBuff, HpRatioRecover, Taunt, TreatLine, Pull, ResistPull, ResistBackstab, Reborn, CreateMonster,
    ChangeHostility, SceneTransferAction, SceneTransfer, AcrossAvatar, SwitchCamp, SwitchSkill, EquipUtlWeapon, CreateSameCampMonster, ResetSkillCD, Duel,
    GiveSkill, ArenaMonsterDrop, ArenaPlayerDrop, ArenaWeaponDrop, ConnectionEffect, DeathCreateMonster, ChangeModel, ActionMark, UseTriggerCreateMonster,
    DefenseRatio, RestoreLife, RealHpMax, ClearAll, ClearVertigo, ClearCalcination, ClearBleeding, ClearSlowing, ClearSilent, ShieldDamage, Flash, Backstab,
    LockTarget, Violent, NormalConsume, NormalProbability, Disciplinary, ChitChat,
}

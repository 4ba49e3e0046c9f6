/*
 * Describes how a skill is cast: its slot, timing, targets, icon and script. Cost, cooldown and
 * damage are kept per level in Config_UnitsSkillBasis, whose SkillId points here, so several
 * levels can share one row. Mind which id is in hand, as units hold those of the levels and not
 * these.
 */
namespace Oxnyl.Client;

/// <summary>The skills. Times are in milliseconds.</summary>
[Table(73)]
public sealed class Config_UnitsSkill : ConfigRow<Config_UnitsSkill>
{
    public int ID;
    public string SkillName, SkillDes;

    /// <summary>The button that casts it.</summary>
    public ZqSkillSlotType SlotType;
    public int UpDegreeSkillId, FirstDegreeSkillId, SkillBookId;
    public string Trigger;
    public ZqSkillAttackType AttackType;

    /// <summary>When the skill lets go, how long its lead-in lasts, and how long the whole.</summary>
    public int FreeDelay, BeforeDelay, Duration;
    public int FreeInterval;
    public ZqBattleDamgeType DamageType;
    public bool IsLockTarget, IsTarget, IsRelease, IsContinueConjure;
    [PathOf(PathKind.Picture)] public string SkillIcon;
    [IdOf<Config_Operate>] public int SelectId;
    public ClassReleaseTarget ReleaseTarget;

    /// <summary>The skill that this one turns into for a while.</summary>
    [IdOf<Config_UnitsSkillBasis>] public int NextSkill;
    public int OutTime, WarnExpressId;
    public float WarningTime;
    [PathOf(PathKind.Script)] public string LuaPath;
    [IdOf<Config_Expression>] public int Expression;
    public ZqRecoveryType EffectDisappear;
    public ZqProgressType ProgressType;
    public string RemindText;

    /// <summary>
    /// Narrows the target in two ways, by side and by kind of unit; both enums start with
    /// AllTarget, so unset values don't narrow it.
    /// </summary>
    public sealed class ClassReleaseTarget
    {
        public ZqTargetType SkillTarget;
        public ZqRelationType TargetRelation;
    }
}

/// <summary>
/// None is last, with 39, and the default 0 is Normal, so test for None by name and not for 0. The
/// numbers don't follow the names either: SkillTwo is 2, but 3 is Ultimate and SkillThree is 9.
/// </summary>
public enum ZqSkillSlotType
{
    Normal, SkillOne, SkillTwo, Ultimate, Innate, Public, NormalTwo, NormalThree, NormalFour, SkillThree, SkillFour, SkillFive, SkillSix, SkillSeven,
    SkillEight, SkillNine, SkillTen, Passive, BuffSkill, JJCSkillone, JJCSkillTWO, JJCSkillThree, JJCSkillFour, JJCSkillFive, JJCSkillSix, JJCSkillSeven,
    JJCSkillEight, JJCSkillNine, JJCSkillTen, JJCSkillEleven, JJCSkillTwelve, JJCSkillThirteen, JJCSkillFourteen, JJCSkillFifteen, JJCSkillSixteen,
    JJCSkillSeventeen, JJCSkillEighteen, JJCSkillNineteen, JJCSkillTwenty, None,
}

public enum ZqSkillAttackType
{
    Normel, Line, FanRange, Single, Area, Special, Queue, QueueView, Purify,
}

public enum ZqBattleDamgeType
{
    PhysicalDamage, MagicDamage, Cure,
}

public enum ZqRecoveryType
{
    None, Effect, Buff, Bullet, All,
}

public enum ZqProgressType
{
    None, Positive, Negative,
}

/// <summary>
/// Numbered unlike ZqCamp, where Friend is 0 and Enemy 1; here Enemy is 1 and Friend 2, so a cast
/// between them gives the wrong side.
/// </summary>
public enum ZqTargetType
{
    AllTarget, Enemy, Friend, Neutrality,
}

public enum ZqRelationType
{
    AllTarget, Npc, Player, Master, Summon,
}

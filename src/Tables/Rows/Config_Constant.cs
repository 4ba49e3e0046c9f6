/*
 * Holds tuning values by row, as a number in Value or as text in StrValue. The enum beside the
 * table gives names to some of the ids, so that code can ask for a constant without writing its
 * number.
 */
namespace Oxnyl.Client;

/// <summary>Numbers that tune the game. Their ids end in 034; see <see cref="ZqConstantType"/>.</summary>
[Table(239)]
public sealed class Config_Constant : ConfigRow<Config_Constant>
{
    /// <summary>
    /// Stands beside the inherited UID, and it is UID by which the table finds a row.
    /// </summary>
    public int ID;
    public string Key, Des;
    public float Value;
    public string StrValue;
}

/// <summary>
/// Each value is a row's id, not a position: 46034 is 46 × 1000 + 34. The numbers have gaps, such
/// as from 14034 to 17034, so a new member needs its value written out; without one it would get
/// the previous value plus 1, which no longer ends in 034.
/// </summary>
public enum ZqConstantType
{
    DamageCoefficient = 1034,
    CriticalCoefficient = 2034,
    HitCoefficient = 3034,
    MaxCriticalScore = 4034,
    MaxCriticalHitMultiple = 5034,
    CriticalDamageCoefficient = 6034,
    CureCoefficient = 7034,
    CureCriticalScore = 8034,
    CriticalCureMultiple = 9034,
    MaxTakeOffWar = 10034,
    ParabolaBallisticAngle = 11034,
    BreakAutomaticTime = 12034,
    MaxChaseEnemyRange = 13034,
    MaxSearchEnemyRange = 14034,
    DropRadius = 17034,
    DropSpeed = 18034,
    BagMaxCapacity = 19034,
    FightStandbyTime = 30034,
    NpcNameH = 31034,
    StopAstar = 32034,
    PullBackSpeed = 35034,
    HideReleaseTime = 38034,
    ExpressionQueueCapacity = 46034,
    PickUpDistance = 47034,
    AutoPickDelayTime = 48034,
    SelectNpcEffect = 108034,
    SkillPublicEnd = 109034,
    NpcAutoReturn = 110034,
    GodField = 111034,
    PeopleField = 112034,
    MagicField = 113034,
    Monster_Level_Different = 151034,
    PassiveOfPastorDistance = 155034,
    SkillLockInterval = 156034,
    NormalSpeed = 159034,
    ReviveTime = 160034,
    FishingBallisticSpeed = 162034,
    FishingShowAwardMinMul = 239034,
}

/*
 * Holds the base numbers that Config_MonsterAttrGroup reaches through AttrId and Config_UnitsBasis
 * through RoleId.
 */
namespace Oxnyl.Client;

/// <summary>Attributes of characters and monsters.</summary>
[Table(17, "Config_Roles_Monster")]
public sealed class Config_Roles : ConfigRow<Config_Roles>
{
    public int ID;
    public ZqOccupationType CareerName;
    public string CareerDesc;
    public ZqSpeciesType AttackType, DefenceType;
    /// <summary>
    /// HP, MP, attack and defence have an Init and a Grow value each; from HitRateInit on there is
    /// no Grow partner.
    /// </summary>
    public int
        HPInit, HPGrow, MPInit, MPGrow, AttackMinInit, AttackMinGrow, AttackMaxInit, AttackMaxGrow, PhyDefenceInit, PhyDefenceGrowa, MagDefenceInit,
        MagDefenceGrow, HitRateInit, PhyDodgeInit, MagDodgeInit, CriticalInit, PhyResistCritical, MagResistCritical, CriticalMultiInit,
        PhyResistCriMultiple, MagResistCriMultiple, KoRate, KOInit, HpReply, MpReply, MoveSpeedInit, RunSpeedInit, RotateSpeed;
}

public enum ZqOccupationType
{
    None, Monster, Paladin, Master, Archer, Cure, Warrior, Assassin,
}

/// <summary>
/// Not interchangeable with MonsterType: Boss is 2 here and 3 there.
/// </summary>
public enum ZqSpeciesType
{
    Role, Monster, Boss, Npc, EliteMonster, Special, Mount,
}

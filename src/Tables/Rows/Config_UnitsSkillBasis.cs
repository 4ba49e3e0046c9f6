namespace Oxnyl.Client;

/// <summary>The levels of the skills. Units hold and cast skills by these ids.</summary>
[Table(147)]
public sealed class Config_UnitsSkillBasis : ConfigRow<Config_UnitsSkillBasis>
{
    public int ID;
    public string SkillName;
    [IdOf<Config_UnitsSkill>] public int SkillId;
    public int NextSkillUid, BulletId, Group, StudyLv, SkillLv, SkillRange, SkillDamage, DamageCoefficient;

    /// <summary>Gold for one cast.</summary>
    public int SkillConsume;
    public ClassItemConsume ItemConsume;

    /// <summary>Milliseconds until it can be cast again.</summary>
    public int SkillCd;
    [IdOf<Config_Buff>] public int[] Buff;
    public ClassUpgradeCost UpgradeCost;
    public int CreateHostility, HostilityTarget;
    public ClassAoeRange AoeRange;
    public string SkillEffect, SkillDes;
    public int FightValue;

    public sealed class ClassItemConsume
    {
        public int GemConsume;
        [IdOf<Config_Props>] public int ItemId;
        public int ItemCount;
    }

    public sealed class ClassUpgradeCost
    {
        public int UpgradeCostGold, UpGradeCostExp, UpgradeCostItem, UpGradeCostItemNum;
    }

    public sealed class ClassAoeRange
    {
        public float Radii, Angle, Length, Breadth;
    }
}

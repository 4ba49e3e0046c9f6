/*
 * Puts the needs of several kinds of level side by side in one row, life skills asking gold as
 * well.
 */
namespace Oxnyl.Client;

/// <summary>Experience needed for each level.</summary>
[Table(59)]
public sealed class Config_Exp : ConfigRow<Config_Exp>
{
    public int
        Id, NowLevel, RoleLevelUpNeedExp, LifeSkillLevelUpNeedExp, LifeSkillLevelUpNeedGold, CircleLevelExp, GladiatorLevelExp, ArenaLevelExp,
        ItemLevelExp;
}

namespace Oxnyl.Client;

/// <summary>The elements that guard a player. Each level adds to one of his attributes; waking one up doubles that.</summary>
[Table(4)]
public sealed class Config_Element : ConfigRow<Config_Element>
{
    public string Name, SkillName;
    [PathOf(PathKind.Picture)] public string ImagePath;

    /// <summary>1 life, 2 attack, 3 defence, 4 critical; a point is ten of life, or one of the others.</summary>
    public int Attribute, PointsALevel;

    public int NeedLevel, UnlockGold, WakeUpGems, Skill;
    [IdOf<Config_Props>] public int Food;
    public int FoodExp;

    /// <summary>From each level to the next.</summary>
    public int[] LevelExp;
}

namespace Oxnyl.Client;

/// <summary>Fish and monsters. Times are in milliseconds.</summary>
[Table(58)]
public sealed class Config_MonsterBasis : ConfigRow<Config_MonsterBasis>
{
    public int ID;

    /// <summary>Names a group of <see cref="Config_MonsterAttrGroup"/>.</summary>
    public int AttrGroupId;
    public string MonsterName;
    public bool IsNameShow, IsLevelShow;
    public string MonsterDesc;
    public int MonsterLv;

    /// <summary>What it pays, as multiples of the bet.</summary>
    public int MinMultiple, MaxMultiple;
    [PathOf(PathKind.Template)] public string MonsterModle;
    [PathOf(PathKind.Picture)] public string MonsterIcon;

    /// <summary>Above 0 the monster is announced before it appears.</summary>
    public int BossImage;
    public int AIPath, BloodCount;
    public ZqCamp Camp;
    public float SearchEnemyRang, ChaseEnemyRang;
    public int SeachSector;
    [IdOf<Config_Expression>] public int DieExpression;
    public bool IsShadow;

    /// <summary>From death until the unit is used again, and until it begins to dissolve.</summary>
    public int DeadTime, DissolveTime;
    public float DissolveSpeed;

    /// <summary>A new monster stays hidden for this long.</summary>
    public int InvisibleTime;
    public int InteractId, InteractMapId, DropExp, TalkId;
    [IdOf<Config_UnitsSkillBasis>] public int[] AllSkillID;
    public ClassSkills Skills;
    public int Radius;
    [IdOf<Config_Effect>] public int Title;

    /// <summary>The item as which the win is shown.</summary>
    [IdOf<Config_Props>] public int DropGold;
    public bool CanRun;

    /// <summary>Music for as long as the monster is there.</summary>
    [IdOf<Config_Sound>] public int CarryBgm;
    public DeadKind DeadKind;
    public MonsterType FishType;

    /// <summary>Height above the ground: the higher of two fish covers the other.</summary>
    public float Depth;
    public BonusBossGrade BonusBossGrade;
    [IdOf<Config_Effect>] public int DieEffect;
    public bool AdminEnable;

    public sealed class ClassSkills
    {
        public ClassSkillBoil[] SkillBoil;

        public sealed class ClassSkillBoil
        {
            [IdOf<Config_UnitsSkillBasis>] public int SkillId;
            public int InitialBoil, BoilAdd, BoilMin, BoilMax;
        }
    }
}

public enum ZqCamp
{
    Friend, Enemy, Neutral, Peace, JJCCamp1, JJCCamp2, JJCCamp3, JJCCamp4, JJCCamp5, JJCCamp6, JJCCamp7, JJCCamp8, JJCCamp9, JJCCamp10, Chaos,
}

public enum DeadKind
{
    Normal, Thunder, Lightning, BlackHole, CouponSmall, CouponMedium, CouponLarge,
}

public enum MonsterType
{
    Normal, EliteMonster, Special, Boss,
}

public enum BonusBossGrade
{
    Normal, C, B, A,
}

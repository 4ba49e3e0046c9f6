/*
 * Gathers what a playable character needs: its look, attributes and skills. Attributes come from
 * Config_Roles through RoleId. Skills take two steps: SkillId here names a level in
 * Config_UnitsSkillBasis, and that row's own SkillId leads to Config_UnitsSkill.
 */
namespace Oxnyl.Client;

/// <summary>The characters to choose from; the id is the role type of the player's role.</summary>
[Table(2)]
public sealed class Config_UnitsBasis : ConfigRow<Config_UnitsBasis>
{
    public int ID;
    public string CareerName, RoleDesc;
    [IdOf<Config_Roles>] public int RoleId;
    [PathOf(PathKind.Picture)] public string PlayerIcon;
    public string RoleAttack;
    public int VipLv;

    /// <summary>The highest bet.</summary>
    public int Multiple;
    public ClassBattlePrefab BattlePrefab;
    public ClassSkills Skills;
    [IdOf<Config_Expression>] public int RunExpression;
    public float SearchEnemyRang, ChaseEnemyRang;
    public int AIPath;
    public ClassTalkShowPoint TalkShowPoint;
    public int Radius;

    public sealed class ClassBattlePrefab
    {
        [PathOf(PathKind.Template)] public string Path, LodPath;
        [IdOf<Config_Expression>] public int ShowActionSound;
    }

    /// <summary>
    /// Shares its name with the class in Config_MonsterBasis but is another type: this one holds a
    /// button and AutoGet, that one the boil numbers.
    /// </summary>
    public sealed class ClassSkills
    {
        public ClassSkillBoil[] SkillBoil;

        public sealed class ClassSkillBoil
        {
            [IdOf<Config_UnitsSkillBasis>] public int SkillId;
            public ZqSkillBtnType BtnType;
            public bool AutoGet;
        }
    }

    public sealed class ClassTalkShowPoint
    {
        public float X, Y, Z;
    }
}

/// <summary>
/// NoBtn is 0, so a skill without a set button reads as having none.
/// </summary>
public enum ZqSkillBtnType
{
    NoBtn, BtnAtk, BtnA, BtnB, BtnC, BtnUlt, BtnPas, ArenaA, ArenaB, ArenaC, ArenaD, ArenaBottle, Violent, Treatment, Purify, Invincible, Discipline,
    ControlTarget, LockTarget,
}

namespace Oxnyl.Client;

/// <summary>Assets and rows that the game itself asks for.</summary>
public static class ZqResPath
{
    public const string NamePath = "UI/Battle/NpcName";
    public const string RoleNamePath = "UI/Battle/RoleName/RoleName";
    public const string DefaultHead = "UI/Icon/HeadIcon/defaultHead";
    public const string Share_Icon = "Fighting/share_icon";
    public const string App_Icon = "Fighting/app_icon";

    // Reserved: the game has no assets at these paths, and nothing loads them.
    public const string SelectManorPath = "Fx/ManorPreView";
    public const string NpcShadowPrefabPath = "Fx/NPCShadow";
    public const string SelectUnitPath = "Fx/SelectPreView";
    public const string FollowPointPath = "Fighting/FollowPoint";
    public const string SelectGreenPath = "Fx/SelectPreViewGreen";
    public const string ShadowPath = "Fighting/Prefabs/ProjectorShadow";
    public const string SkillCdEffect = "Effects/UI_effect/effect_skillcd";
    public const string NormalEffect = "Effects/UI_effect/effect_button01";
    public const string SkillMagicSprite = "UI/Main/main_battle/CommonImage/Lack-of-magic";
    public const string SkillRedrockbg = "UI/Image/redrockbg";
    public const string SkillPreViewPath = "Fx/SkillPreView";
    public const string EditorWarningPath = "Fx/Warning";
    public const string ShaderVariant = "Shader/ShaderVariants/ZqShaderVariants";

    /// <summary>A sound; what follows are effects.</summary>
    public const int LoginAudio = 7002017;

    public const int FishingBullet = 8001016;
    public const int FishingHit = 8002016;
    public const int FishingDrop = 8003016;
    public const int FishingNewDrop = 8004016;
    public const int FishingSingleGold = 8005016;
    public const int FishingSingleGoods = 9006016;
    public const int GlobalDropEffect = 6008016;
    public const int LightningEffect = 7040016;
    public const int BlackHoleEffect = 7041016;
    public const int SummonEffect = 9011016;
    public const int PorpUp = 7051016;
    public const int FishingRageEff = 9010016;

    /// <summary>Data of the scripts.</summary>
    public const int InitialVipLevel = 10010300;

    public const int CurrentVipLevel = 10010301;
}

using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>What animators are told.</summary>
public static class ZqAnimParams
{
    public const string Param_Run = "Run";
    public const string Param_Attack = "Attack";
    public const string Param_AttackEvo = "AttackEvo";
    public const string Param_AttackPose = "AttackPose";
    public const string Param_AttackTower = "AttackTower";
    public const string Param_AttackTowerPose = "AttackTowerPose";
    public const string Param_Defend = "Defend";
    public const string Param_Hurt = "Hurt";
    public const string Param_HurtType = "HurtType";
    public const string Param_Skill = "Skill";
    public const string Param_BreakAction = "BreakAction";
    public const string Param_BackAway = "BackAway";
    public const string Param_Die = "Die";
    public const string Param_Roll = "Roll";
    public const string Param_Dizzy = "Dizzy";
    public const string Param_QTE = "QTE";
    public const string Param_QTE_Enter = "QTE_Enter";
    public const string Param_QTE_Success = "QTE_Success";
    public const string Param_LookAt = "LookAt";
}

/// <summary>What the states of animators are tagged with.</summary>
public static class ZqAnimTags
{
    public const string Tag_LookAt = "LookAt";
    public const string Tag_Idle = "Idle";
    public const string Tag_Run = "Run";
    public const string Tag_Attack = "Attack";
    public const string Tag_Attack_Back = "Attack_Back";
    public const string Tag_AttackTower = "AttackTower";
    public const string Tag_AttackTower_Back = "AttackTower_Back";
    public const string Tag_Defend = "Defend";
    public const string Tag_Defend_Back = "Defend_Back";
    public const string Tag_Skill = "Skill";
    public const string Tag_Skill_Back = "Skill_Back";
    public const string Tag_BackAway = "BackAway";
    public const string Tag_Die = "Die";
    public const string Tag_Hurt = "Hurt";
    public const string Tag_Roll = "Roll";
    public const string Tag_Dizzy = "Dizzy";
    public const string Tag_QTE_Pre = "QTE_Pre";
    public const string Tag_QTE_Cancel = "QTE_Cancel";
    public const string Tag_QTE = "QTE";
    public const string Tag_QTE_Success = "QTE_Success";
    public const string Tag_QTE_Failed = "QTE_Failed";
}

/// <summary>Names as the numbers that animators use.</summary>
public static class ZqAnimParamID
{
    public static readonly int LookAt = Animator.ToHash(ZqAnimParams.Param_LookAt);
}

using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Stands on a model, and leads from there to the skills of its unit.</summary>
public sealed class NylBattleMgr : Component
{
    /// <summary>Looked up each time: the model outlives its unit.</summary>
    public NylSkillMgr? SkillMgr => Object.GetComponentAbove<NylUnit>()?.GetCustomComponent<NylSkillMgr>();

    /// <summary>The normal attack.</summary>
    public NylSkillEmpty? Empty => SkillMgr?.GetSkillEmpty(ZqSkillSlotType.Normal);

    /// <summary>Kept for animations that call it: the skills chain themselves.</summary>
    [ForOthers]
    public void OnComboSkill() { }
}

using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The player's skills.</summary>
public sealed class BasisSkillMgr
{
    readonly Map<int, BasisSkillInfo> m_Skills = new();
    readonly List<List<int>> m_ArenaSkillChoices = [];

    /// <summary>The learned skills by their id.</summary>
    public Map<int, BasisSkillInfo> Skills => m_Skills;

    /// <summary>The skill ids of each choice that the arena offers.</summary>
    public List<List<int>> ArenaSkillChoices => m_ArenaSkillChoices;

    public void InitSkill(CC_SkillAllSyncToClientSync msg)
    {
        Reset();
        foreach (var skill in msg.Skills)
            m_Skills[skill.SkillId] = new(skill.SkillId, skill.SkillBtnType, skill.SkillLevel, skill.SkillIndex);
    }

    public void Reset()
    {
        m_Skills.Clear();
        m_ArenaSkillChoices.Clear();
    }
}

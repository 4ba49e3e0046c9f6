using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The player's life skills.</summary>
public sealed class LifeSkillInfoMgr
{
    readonly Map<int, LifeSkillInfo> m_LifeSkillDict = new();

    /// <summary>The life skills by their type.</summary>
    public Map<int, LifeSkillInfo> LifeSkillDict => m_LifeSkillDict;

    /// <summary>Those that the message does not name stay as they are.</summary>
    public void UpdateLifeSkillInfo(CC_PlayerLifeSkillSync msg)
    {
        foreach (var record in msg.Lifeskilldata)
        {
            if (m_LifeSkillDict.TryGetValue(record.Type, out var skill))
                (skill.Level, skill.Exp) = (record.Level, record.Exp);
            else
                m_LifeSkillDict[record.Type] = new(record.Level, record.Exp);
        }
    }

    public void Reset() => m_LifeSkillDict.Clear();
}

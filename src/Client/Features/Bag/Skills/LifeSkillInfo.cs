namespace ZqNetWork;

/// <summary>How far the player has come in a craft.</summary>
public sealed class LifeSkillInfo(int level, int exp)
{
    int m_Level = level, m_Exp = exp;

    public int Level { get => m_Level; set => m_Level = value; }

    public int Exp { get => m_Exp; set => m_Exp = value; }
}

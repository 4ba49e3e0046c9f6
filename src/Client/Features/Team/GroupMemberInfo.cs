namespace ZqNetWork;

/// <summary>What a gold group knows of a member.</summary>
public sealed class GroupMemberInfo
{
    /// <summary>His share of the group's income, in percent.</summary>
    public int m_IncomeRatio;
    public readonly List<int> m_BossProcess = [];

    public int IncomeRatio { get => m_IncomeRatio; set => m_IncomeRatio = value; }

    public List<int> BossProcess => m_BossProcess;
}

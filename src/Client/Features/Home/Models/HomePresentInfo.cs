using Oxnyl.Client;

namespace ZqNetWork;

/// <summary>All that one role has given to a home.</summary>
public sealed class HomePresentInfo(SimpleHomeRoleInfo giver)
{
    public readonly SimpleHomeRoleInfo m_RoleData = new(giver.RoleGuid, giver.RoleName, giver.Level, giver.HeroId);

    /// <summary>Counts by item id.</summary>
    public readonly Map<int, int> m_PresentDict = new();

    public Map<int, int> PresentDict => m_PresentDict;
}

/*
 * Holds the streets of one community, which HomeCommunityMgr fills and searches.
 */
using Oxnyl.Client;

namespace ZqNetWork;

public sealed class HomeCommunityInfo
{
    /// <summary>By street number.</summary>
    public readonly Map<int, HomeStreetInfo> m_CommunityData = new();
    /// <summary>
    /// Repeats the key under which HomeCommunityMgr stores this community.
    /// </summary>
    public int m_CommunityNumber;

    public int CommunityNumber { get => m_CommunityNumber; set => m_CommunityNumber = value; }

    public Map<int, HomeStreetInfo> CommunityData => m_CommunityData;
}

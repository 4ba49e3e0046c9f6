/*
 * Keeps the public facts about a player's team: its guid, captain, kind, members and their
 * choices. ConvertFromPb replaces everything at once, and Reset returns to the state without a
 * team.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>What everyone in the room knows of a player's team.</summary>
public sealed class SimpleTeamInfo
{
    /// <summary>0 without a team.</summary>
    public long m_TeamGuid;
    public long m_CaptainGuid;
    public bool m_IsGroup, m_IsDice;
    public readonly List<long> m_TeamMates = [];

    /// <summary>Whom each member has chosen.</summary>
    public readonly Map<long, long> m_SoulMates = new();

    [ForOthers]
    public List<long> TeamMates => m_TeamMates;

    public Map<long, long> SoulMates => m_SoulMates;

    public void Reset()
    {
        m_TeamGuid = m_CaptainGuid = 0;
        m_IsGroup = m_IsDice = false;
        m_TeamMates.Clear();
        m_SoulMates.Clear();
    }

    internal void ConvertFromPb(PbTeamForPlayerInfo? info)
    {
        // No record means no news, so the old values stay.
        if (info == null)
            return;
        // Needed before filling, since AddRange appends and old choices would otherwise survive.
        // The collections are emptied, not exchanged, so references to them stay valid.
        Reset();
        (m_TeamGuid, m_CaptainGuid, m_IsGroup, m_IsDice) = (info.Guid, info.CaptainGuid, info.IsGroup, info.IsDice);
        m_TeamMates.AddRange(info.TeamMates);
        foreach (var pair in info.SoulMates)
            m_SoulMates[pair.Sponsor] = pair.Reciver;
    }
}

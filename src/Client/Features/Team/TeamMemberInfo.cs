/*
 * Holds one member of the player's team, with his whereabouts, state, clothes and group data.
 * TeamInfo creates it with ConvertFromPbInfo and later calls UpdateFromPbInfo on the same object.
 * An update replaces everything except the group data, which changes only when the record brings
 * some.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>A member of the player's own team.</summary>
public sealed class TeamMemberInfo
{
    public long m_Guid;
    public string m_NickName = "";
    /// <summary>
    /// Scene and room are -1 until a record has filled them, so a fresh object is in no known
    /// place.
    /// </summary>
    public int m_HeroId, m_Level = 1, m_FightScore, m_CurSceneId = -1, m_CurRoomId = -1;

    /// <summary>His place in the team.</summary>
    public int m_Site;
    public bool m_IsFollwing, m_IsOnline, m_IsPrepared;
    public readonly GroupMemberInfo m_GroupMemberData = new();

    /// <summary>What he wears, by part of the body.</summary>
    public readonly Map<int, int> m_OnDressFashion = new();

    public long Guid { get => m_Guid; set => m_Guid = value; }

    public string Nickname { get => m_NickName; set => m_NickName = value; }

    public int HeroId { get => m_HeroId; set => m_HeroId = value; }

    public int Level { get => m_Level; set => m_Level = value; }

    public int FightScore { get => m_FightScore; set => m_FightScore = value; }

    public int CurSceneId { get => m_CurSceneId; set => m_CurSceneId = value; }

    public int CurRoomId { get => m_CurRoomId; set => m_CurRoomId = value; }

    public int Site { get => m_Site; set => m_Site = value; }

    public bool IsFollowing { get => m_IsFollwing; set => m_IsFollwing = value; }

    public bool IsOnline { get => m_IsOnline; set => m_IsOnline = value; }

    public bool IsPrepared { get => m_IsPrepared; set => m_IsPrepared = value; }

    [ForOthers]
    public Map<int, int> OnDressFashion => m_OnDressFashion;

    public static TeamMemberInfo? ConvertFromPbInfo(PbTeamMemberInfo? info)
    {
        if (info == null)
            return null;
        var member = new TeamMemberInfo();
        member.UpdateFromPbInfo(info);
        return member;
    }

    /// <summary>
    /// Overwrites the guid without comparing it; TeamInfo.AddOrUpdateMember has already found the
    /// right object by its key.
    /// </summary>
    public void UpdateFromPbInfo(PbTeamMemberInfo? info)
    {
        if (info == null)
            return;
        (Guid, Nickname, HeroId, Level, FightScore) = (info.MemberGuid, info.Nickname, info.HeroId, info.Level, info.FightScore);
        (CurSceneId, CurRoomId, Site) = (info.CurSceneId, info.CurRoomId, info.Site);
        (IsFollowing, IsOnline, IsPrepared) = (info.IsFollowing, info.IsOnline, info.IsPrepared);
        // Absent group data means unchanged, not empty: an income ratio of 20 stays 20 when the
        // next record has none.
        if (info.GroupMemberData is { } group)
        {
            m_GroupMemberData.IncomeRatio = group.IncomeRatio;
            m_GroupMemberData.BossProcess.Clear();
            m_GroupMemberData.BossProcess.AddRange(group.BossProcess);
        }
        // Unlike the group data, clothes are replaced each time: a record without any leaves the
        // member with none. If a part appears twice, the later dress holds.
        m_OnDressFashion.Clear();
        foreach (var dress in info.DressOnroleData)
            m_OnDressFashion[dress.PartType] = dress.DressId;
    }
}

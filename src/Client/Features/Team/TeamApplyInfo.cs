/*
 * Holds one application to the team, copied from the server's record. ConvertFromPbInfo makes a
 * new object and fills it through UpdateFromPbInfo, so a new field needs to be copied only there.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Someone who asks to join the player's team.</summary>
public sealed class TeamApplyInfo
{
    public long m_Guid;
    public string m_NickName = "";
    public int m_HeroId, m_Level = 1, m_FightScore;
    public bool m_WantLord;

    public long Guid { get => m_Guid; set => m_Guid = value; }

    public string NickName { get => m_NickName; set => m_NickName = value; }

    public int HeroId { get => m_HeroId; set => m_HeroId = value; }

    public int Level { get => m_Level; set => m_Level = value; }

    public int FightScore { get => m_FightScore; set => m_FightScore = value; }

    public bool WantLord { get => m_WantLord; set => m_WantLord = value; }

    public static TeamApplyInfo? ConvertFromPbInfo(PbTeamApplyInfo? info)
    {
        if (info == null)
            return null;
        var apply = new TeamApplyInfo();
        apply.UpdateFromPbInfo(info);
        return apply;
    }

    /// <summary>
    /// Overwrites every field, the guid included, and does not compare guids. The caller must pick
    /// the matching object, as TeamInfo.AddOrUpdateApply does by its key. Null leaves all as it
    /// was.
    /// </summary>
    public void UpdateFromPbInfo(PbTeamApplyInfo? info)
    {
        if (info == null)
            return;
        (Guid, NickName, HeroId) = (info.MemberGuid, info.Nickname, info.HeroId);
        (Level, FightScore, WantLord) = (info.Level, info.FightScore, info.WantLord);
    }
}

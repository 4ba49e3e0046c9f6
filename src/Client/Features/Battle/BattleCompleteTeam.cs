/*
 * Holds one team's finish of a scene, copied from its message, with the members keyed by guid.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Those who finished a scene together.</summary>
public sealed class BattleCompleteTeam
{
    public long CaptainGuid { get; set; }

    public int SceneId { get; set; }

    public Dictionary<long, BattleCompletePlayer> Members { get; } = [];

    public double FinishTime { get; set; }

    /// <summary>
    /// Adds to Members without clearing it, so Gate calls this on a new team for each record.
    /// </summary>
    public void ConvertFromPb(PbBattleCompleteTeamInfo record)
    {
        (CaptainGuid, SceneId, FinishTime) = (record.CaptainGuid, record.SceneId, record.FinishTime);
        foreach (var member in record.Members)
            (Members[member.Guid] = new BattleCompletePlayer()).ConvertFromPb(member);
    }
}

using Q7GameMessage;

namespace ZqNetWork;

/// <summary>A team that the player has left.</summary>
public sealed class RecentTeamData
{
    public int TargetId;
    public double LeaveTime;

    /// <summary>By the guids of their talks.</summary>
    public readonly List<long> RecentMembers = [];

    public void ConvertFromPb(PbRecentTeamData record)
    {
        (TargetId, LeaveTime) = (record.TargetId, record.LeaveTime);
        RecentMembers.AddRange(record.RecentMembers);
    }
}

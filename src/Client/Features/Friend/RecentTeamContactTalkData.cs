namespace ZqNetWork;

/// <summary>Recent team mates, and the teams that the player was in with them.</summary>
public sealed class RecentTeamContactTalkData : BaseContactTalkData
{
    public readonly List<RecentTeamData> RecentTeams = [];

    public override void Reset()
    {
        base.Reset();
        RecentTeams.Clear();
    }
}

namespace ZqNetWork;

/// <summary>The player's contacts: six sets that share their talks.</summary>
public sealed class FriendManager
{
    public readonly BaseContactTalkData Friends = new();
    public readonly BaseContactTalkData FriendApplys = new();
    public readonly BaseContactTalkData GroupContacts = new();
    public readonly BaseContactTalkData RecentContacts = new();
    public readonly BaseContactTalkData Blacks = new();
    public readonly RecentTeamContactTalkData RecentTeams = new();

    /// <summary>The server's count of changes; 0 until it has sent any.</summary>
    public double Version;

    /// <summary>Counts the news from the servers. Some of it raises no event, and none has to bring another version.</summary>
    public int News;

    public FriendManager() => Sets = [Friends, FriendApplys, GroupContacts, RecentContacts, RecentTeams, Blacks];

    internal BaseContactTalkData[] Sets { get; }

    public ContactTalk? GetContactTalk(long talkGuid)
    {
        foreach (var set in Sets)
        {
            if (set.GetContactTalk(talkGuid) is { } talk)
                return talk;
        }
        return null;
    }

    public void Reset()
    {
        foreach (var set in Sets)
            set.Reset();
        Version = 0;
    }
}

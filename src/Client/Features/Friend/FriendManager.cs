using Oxnyl.Engine;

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

    /// <summary>The servers have told of contacts: some of their messages raise no event.</summary>
    public static Signal Changed { get; } = new();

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

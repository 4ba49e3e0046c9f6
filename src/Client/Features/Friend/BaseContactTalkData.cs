/*
 * Maps talk guids to shared talks and counts each holding in the talk's RefCount, so change Talks
 * only through AddTalk and RemoveTalk.
 */
using Oxnyl.Client;

namespace ZqNetWork;

/// <summary>A set of contacts. A talk lives as long as any set holds it.</summary>
public class BaseContactTalkData
{
    public readonly Map<long, ContactTalk> Talks = new();

    public void AddTalk(ContactTalk? talk)
    {
        // A repeated add must not count twice, as one removal undoes it.
        if (talk == null || ContainsTalk(talk.TalkGuid))
            return;
        Talks[talk.TalkGuid] = talk;
        talk.RefCount++;
    }

    public void RemoveTalk(long talkGuid)
    {
        if (GetContactTalk(talkGuid) is not { } talk)
            return;
        Talks.Remove(talkGuid);
        talk.RefCount--;
        talk.ReleaseIfUnheld();
    }

    public ContactTalk? GetContactTalk(long talkGuid) => Talks.TryGetValue(talkGuid, out var talk) ? talk : null;

    public bool ContainsTalk(long talkGuid) => Talks.ContainsKey(talkGuid);

    public virtual void Reset()
    {
        // The keys are copied because RemoveTalk changes the map during the loop.
        foreach (long talkGuid in Talks.Keys.ToArray())
            RemoveTalk(talkGuid);
    }
}

using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>What fish say to the player: in passing, when he hits them, and when he has caught them. One line of each kind at a time.</summary>
public sealed partial class NylFishingGunAgent
{
    /// <summary>Seconds from a line's start time to its end, and the least between two lines in passing.</summary>
    const int LineTime = 5, ChatInterval = 10;

    readonly Dictionary<TalkType, FishChatData> ChatMap = [];
    readonly Queue<FishChatData> ChatComplete = [];

    bool ActiveChat;
    double mChatTimeLastCast;

    /// <summary>A unit has come. If it can talk and nobody does, it begins.</summary>
    public void OnGenerateAgent(NylUnit? unit)
    {
        if (ActiveChat || Own == null || !unit.Exists() || unit.IsPlayer || SilentChatOf(unit) is not { } chat)
            return;
        ActiveChat = true;
        if (!Oneself || ChatMap.ContainsKey(TalkType.Normal))
            return;
        mChatTimeLastCast = Now;
        // It has yet to swim into sight, so its line stays twice as long.
        StartLine(unit, TalkType.Normal, Now + LineTime);
        chat.OnPlayNormal();
    }

    static NylAutoChatMgr? SilentChatOf(NylUnit fish) => fish.GetCustomComponent<NylAutoChatMgr>() is { Chatting: false } chat ? chat : null;

    NylUnit? SpeakerOf(TalkType type) => ChatMap.GetValueOrDefault(type).Agent;

    void StartLine(NylUnit fish, TalkType type, double time) => ChatMap[type] = new FishChatData(fish, fish.Life, time, type);

    void OnHitChat(NylUnit fish)
    {
        if (!Oneself || ChatMap.ContainsKey(TalkType.BeHit) || SpeakerOf(TalkType.Normal) == fish || SilentChatOf(fish) is not { } chat)
            return;
        StartLine(fish, TalkType.BeHit, Now);
        chat.OnPlayBeHit();
    }

    void OnDeathChat(NylUnit fish)
    {
        if (!Oneself || ChatMap.ContainsKey(TalkType.Death))
            return;
        StartLine(fish, TalkType.Death, Now - (LineTime - 1));
        fish.GetCustomComponent<NylAutoChatMgr>()?.OnPlayDeath();
    }

    void OnUpdateChat()
    {
        if (!Oneself)
            return;
        foreach (var (_, line) in ChatMap)
        {
            if (Now - line.StartTime >= LineTime)
                ChatComplete.Enqueue(line);
        }
        NylUnit? lastSpeaker = null;
        while (ChatComplete.TryDequeue(out var line))
        {
            ChatMap.Remove(line.ChatType);
            if (line.Agent.Lasts(line.Life))
                line.Agent.GetCustomComponent<NylAutoChatMgr>()?.OnHideChat();
            if (line.ChatType == TalkType.Normal)
                lastSpeaker = line.Agent;
        }
        if (lastSpeaker != null && Now - mChatTimeLastCast > ChatInterval)
            PassTheWord(lastSpeaker);
    }

    void PassTheWord(NylUnit lastSpeaker)
    {
        mChatTimeLastCast = Now;
        using var candidates = TempList<NylUnit>.Alloc();
        foreach (var (fish, agent) in FishAgentMap)
        {
            if (fish.IsAlive && FishingShooting.Sight.Shows(agent.Point, 0.2f) && SilentChatOf(fish) != null
                && fish != lastSpeaker && fish != SpeakerOf(TalkType.Death) && fish != SpeakerOf(TalkType.BeHit))
                candidates.Add(fish);
        }
        if (candidates.Count == 0)
        {
            ActiveChat = false;
            return;
        }
        var speaker = candidates[Random.Shared.Next(candidates.Count)];
        StartLine(speaker, TalkType.Normal, Now);
        SilentChatOf(speaker)!.OnPlayNormal();
    }

    /// <param name="Life">By its end the unit may be another fish.</param>
    readonly record struct FishChatData(NylUnit Agent, int Life, double StartTime, TalkType ChatType);
}

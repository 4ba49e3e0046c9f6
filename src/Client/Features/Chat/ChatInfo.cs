using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The lines that the scripts have put aside. Clearing it is their only way back into the pool.</summary>
public sealed class ChatInfo
{
    /// <summary>Owns the lines; the lists of the channels only name them.</summary>
    public readonly List<ChatMsgInfo?> AllChatCache = [];

    public readonly Map<ZqChatChannelType, List<ChatMsgInfo>> ChatCache = new();

    /// <summary>Tells the scripts whether to put lines here.</summary>
    public bool AddMsgToCache = true;

    public ChatInfo()
    {
        for (var channel = ZqChatChannelType.System; channel < ZqChatChannelType.Max; channel++)
            ChatCache[channel] = [];
    }

    public void Reset() => ClearChatMsgChche();

    public void ClearChatMsgChche()
    {
        foreach (var (_, lines) in ChatCache)
            lines.Clear();
        foreach (var line in AllChatCache)
        {
            line?.Reset();
            ChatMsgInfoPool.Instance.RecyleData(line);
        }
        AllChatCache.Clear();
    }
}

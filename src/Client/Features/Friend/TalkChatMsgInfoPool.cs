/*
 * Shares one pool of chat messages through a single instance.
 */
namespace ZqNetWork;

public sealed class TalkChatMsgInfoPool : BaseDataPool<TalkChatMsgInfo>
{
    TalkChatMsgInfoPool() { }

    public static TalkChatMsgInfoPool Instance { get; } = new();
}

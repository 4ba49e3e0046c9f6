/*
 * Lends lines to HandleChat and takes them back from ChatInfo.
 */
namespace ZqNetWork;

public sealed class ChatMsgInfoPool : BaseDataPool<ChatMsgInfo>
{
    ChatMsgInfoPool() { }

    public static ChatMsgInfoPool Instance { get; } = new();
}

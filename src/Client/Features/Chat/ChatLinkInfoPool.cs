/*
 * Keeps a sub-pool for each kind of link, registered in Init with the factory that makes it.
 * ChatLinkManager draws by the kind in a record, and ChatContent gives back under the kind a link
 * had before its reset.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The free links, by kind.</summary>
public sealed class ChatLinkInfoPool : BaseDataPool<BaseChatLinkInfo>
{
    ChatLinkInfoPool() { }

    public static ChatLinkInfoPool Instance { get; } = new();

    public override void Init(int maxCount)
    {
        base.Init(maxCount);
        RegisterSubDataPool((int)ZqChatLinkType.Item, maxCount, () => new ItemChatLinkInfo());
        RegisterSubDataPool((int)ZqChatLinkType.TeamInvite, maxCount, () => new TeamInviteChatLinkInfo());
        RegisterSubDataPool((int)ZqChatLinkType.Tips, maxCount, () => new BaseChatLinkInfo());
        RegisterSubDataPool((int)ZqChatLinkType.GroupChatInvite, maxCount, () => new GroupChatInviteChatLinkInfo());
        RegisterSubDataPool((int)ZqChatLinkType.Voice, maxCount, () => new VoiceChatLinkInfo());
    }
}

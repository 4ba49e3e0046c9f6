/*
 * Ties four talk types to the class that each must yield, so callers choose the class by the type
 * they pass to NewData.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The free talks, by type.</summary>
public sealed class ContactTalkPool : BaseDataPool<ContactTalk>
{
    ContactTalkPool() { }

    public static ContactTalkPool Instance { get; } = new();

    public override void Init(int maxCount)
    {
        base.Init(maxCount);
        foreach (var type in (ZqTalkType[])[ZqTalkType.Friend, ZqTalkType.Stranger, ZqTalkType.Black])
            RegisterSubDataPool((int)type, maxCount, () => new ContactTalk());
        // HandleGetFriendData casts what this yields to GroupContactTalk.
        RegisterSubDataPool((int)ZqTalkType.GroupChat, maxCount, () => new GroupContactTalk());
    }
}

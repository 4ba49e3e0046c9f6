/*
 * Holds the guids of a talk and its inviter, and packs them with the common link fields into bytes
 * that FromPbByteArray can read back.
 */
using Google.Protobuf;
using Oxnyl.Protocol;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>An invitation into a group talk.</summary>
public sealed class GroupChatInviteChatLinkInfo : BaseChatLinkInfo
{
    public long TalkGuid;
    public long InviterGuid;

    public GroupChatInviteChatLinkInfo() => ChatLinkType = ZqChatLinkType.GroupChatInvite;

    public override byte[] ToPbByteArray() => new PbGroupChatInviteChatLinkInfo
    {
        ChatLinkType = (int)ChatLinkType,
        InviterGuid = InviterGuid,
        TalkGuid = TalkGuid,
        Name = Name,
        Index = Index,
    }.ToByteArray();

    public override void FromPbByteArray(byte[]? bytes)
    {
        // Set even when there are no bytes, because Reset leaves a pooled link marked as a tip.
        ChatLinkType = ZqChatLinkType.GroupChatInvite;
        if (bytes is not { Length: > 0 })
            return;
        var record = Received<PbGroupChatInviteChatLinkInfo>.Parse(bytes);
        (InviterGuid, TalkGuid) = (record.InviterGuid, record.TalkGuid);
        (Name, Index) = (record.Name, record.Index);
    }

    public override void Reset()
    {
        // Changes the kind to Tips, so whoever recycles the link must note its kind first.
        base.Reset();
        InviterGuid = TalkGuid = 0;
    }
}

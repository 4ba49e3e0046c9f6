/*
 * Names an item by owner, guid and id, and converts these to and from the bytes of a link record.
 */
using Google.Protobuf;
using Oxnyl.Protocol;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>An item that a player shows to others.</summary>
public sealed class ItemChatLinkInfo : BaseChatLinkInfo
{
    public long OwnerGuid;
    public long ItemGuid;
    public int ItemId;

    public ItemChatLinkInfo() => ChatLinkType = ZqChatLinkType.Item;

    public override byte[] ToPbByteArray() => new PbItemChatLinkInfo
    {
        ChatLinkType = (int)ChatLinkType,
        OwnerGuid = OwnerGuid,
        ItemGuid = ItemGuid,
        ItemId = ItemId,
        Name = Name,
        Index = Index,
    }.ToByteArray();

    public override void FromPbByteArray(byte[]? bytes)
    {
        ChatLinkType = ZqChatLinkType.Item;
        if (bytes is not { Length: > 0 })
            return;
        // Parsing comes before the assignments, so if it throws, only the kind has been touched.
        var record = Received<PbItemChatLinkInfo>.Parse(bytes);
        (OwnerGuid, ItemGuid, ItemId) = (record.OwnerGuid, record.ItemGuid, record.ItemId);
        (Name, Index) = (record.Name, record.Index);
    }

    public override void Reset()
    {
        base.Reset();
        // The int stands last because its zero widens to long, while a long would not convert
        // back.
        OwnerGuid = ItemGuid = ItemId = 0;
    }
}

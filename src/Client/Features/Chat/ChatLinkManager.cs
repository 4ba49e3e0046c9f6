using System.Diagnostics.CodeAnalysis;
using Google.Protobuf;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Between links and their records on the wire.</summary>
public static class ChatLinkManager
{
    /// <summary>The link stays the caller's.</summary>
    [return: NotNullIfNotNull(nameof(link))]
    public static PbChatLinkInfo? ConvertChatLinkInfoToPb(BaseChatLinkInfo? link) =>
        link == null ? null : new() { ChatLinkType = (int)link.ChatLinkType, LinkData = ByteString.CopyFrom(link.ToPbByteArray()) };

    /// <summary>A link from the pool.</summary>
    [return: NotNullIfNotNull(nameof(record))]
    public static BaseChatLinkInfo? ConvertChatLinkInfoFromPb(PbChatLinkInfo? record)
    {
        if (record == null)
            return null;
        var link = ChatLinkInfoPool.Instance.NewData(record.ChatLinkType);
        link.ChatLinkType = (ZqChatLinkType)record.ChatLinkType;
        try
        {
            link.FromPbByteArray(record.LinkData.ToByteArray());
        }
        catch (InvalidProtocolBufferException)
        {
            // The bytes are another player's: they spoil his link, not all the talks that came with it.
            Dbg.LogWarn($"A chat link of kind {record.ChatLinkType} cannot be read");
        }
        return link;
    }

    /// <summary>A line as it is sent.</summary>
    internal static PbChatContentInfo BuildContent(string text, List<BaseChatLinkInfo?>? links)
    {
        var content = new PbChatContentInfo { Text = text };
        foreach (var link in links ?? [])
        {
            if (link != null)
                content.Links.Add(ConvertChatLinkInfoToPb(link));
        }
        return content;
    }
}

using Q7GameMessage;

namespace ZqNetWork;

/// <summary>A link in a chat line. By itself it is a tip, which carries nothing but its kind.</summary>
public class BaseChatLinkInfo
{
    public ZqChatLinkType ChatLinkType;
    public string Name = "";

    /// <summary>For the scripts to tell the links of a line apart.</summary>
    public int Index;

    public virtual byte[] ToPbByteArray() => [];

    public virtual void FromPbByteArray(byte[]? bytes) { }

    public virtual void Reset() => (ChatLinkType, Index, Name) = (ZqChatLinkType.Tips, 0, "");
}

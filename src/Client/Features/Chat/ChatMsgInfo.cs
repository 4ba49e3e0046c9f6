/*
 * Carries a received line from Gate's HandleChat to the listeners; ChatInfo resets it before
 * recycling.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>A line that came through a chat channel.</summary>
public sealed class ChatMsgInfo
{
    public long Sender;
    public string SenderName = "";
    public int SenderHeroId;
    public long Recver;
    public ZqChatChannelType ChannelType;
    public double SendTime;
    public readonly ChatContent Content = new();
    public int Index;
    public int CopyId;
    public ZqChatTipType TipsType;

    public void Reset()
    {
        Sender = Recver = SenderHeroId = Index = CopyId = 0;
        (SenderName, ChannelType, SendTime, TipsType) = ("", ZqChatChannelType.System, 0, ZqChatTipType.None);
        // Content lives as long as the line, so it is emptied in place, which also sends its links
        // back to their pool.
        Content.Reset();
    }
}

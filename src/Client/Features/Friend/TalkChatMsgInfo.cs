/*
 * Carries one chat message between the server's record and a talk's lists; From draws it from the
 * pool, and ContactTalk resets and returns it.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>A message of a talk.</summary>
public sealed class TalkChatMsgInfo
{
    public int MsgIndex;
    public long Sender;
    public double SendTime;
    /// <summary>
    /// Stays with the message through reuse, so Reset has to clear it in place.
    /// </summary>
    public readonly ChatContent Content = new();

    public void ConvertFromPb(PbTalkChatMsgInfo? record)
    {
        if (record == null)
            return;
        (MsgIndex, Sender, SendTime) = (record.MsgIndex, record.Sender, record.SendTime);
        Content.ConvertFromPb(record.Content);
    }

    public void Reset()
    {
        (MsgIndex, Sender, SendTime) = (0, 0, 0);
        Content.Reset();
    }

    /// <summary>One from the pool, filled.</summary>
    internal static TalkChatMsgInfo From(PbTalkChatMsgInfo? record)
    {
        var message = TalkChatMsgInfoPool.Instance.NewData();
        message.ConvertFromPb(record);
        return message;
    }
}

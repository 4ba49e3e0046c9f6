/*
 * Stores the four group properties that the base class discards, so that a push applied through
 * ContactTalk reaches them by virtual call. It is filled from a group record or a talk push, and
 * reset before it is pooled.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>A talk of several players, with a name and a captain.</summary>
public sealed class GroupContactTalk : ContactTalk
{
    public string m_TalkName = "";
    public long m_CaptainGuid;
    public bool m_AllowMemberInvite;
    public bool m_ChatMsgRemind = true;

    public override string TalkName { get => m_TalkName; set => m_TalkName = value; }

    public override long CaptainGuid { get => m_CaptainGuid; set => m_CaptainGuid = value; }

    public override bool AllowMemberInvite { get => m_AllowMemberInvite; set => m_AllowMemberInvite = value; }

    public override bool ChatMsgRemind { get => m_ChatMsgRemind; set => m_ChatMsgRemind = value; }

    public void ConvertFromPb(PbGroupContactTalk? record)
    {
        if (record == null)
            return;
        (TalkGuid, TalkType, TotalMsgIndex, ReadMsgIndex) = (record.TalkGuid, (ZqTalkType)record.TalkType, record.TotalMsgIndex, record.ReadMsgIndex);
        (TalkName, CaptainGuid, AllowMemberInvite, ChatMsgRemind) = (record.TalkName, record.CaptainGuid, record.AllowMemberInvite, record.ChatMsgRemind);
        LastTalkTime = record.LastTalkTime;
        // Messages are appended without a check for duplicates, so the talk must be empty, as
        // Reset leaves it.
        Add(record.Members, record.MsgHistory, record.MsgUnread);
    }

    public override void Reset()
    {
        // The base clears the shared state, members and messages; reminders then go back to on.
        base.Reset();
        (TalkName, CaptainGuid, AllowMemberInvite, ChatMsgRemind) = ("", 0, false, true);
    }
}

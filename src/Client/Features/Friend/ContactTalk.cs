using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>A talk with one other player. The sets of contacts share it; it owns its members and its messages.</summary>
public class ContactTalk
{
    public long m_TalkGuid;
    public ZqTalkType m_TalkType;
    public int m_TotalMsgIndex;
    public int m_ReadMsgIndex;
    public double m_LastTalkTime;
    public int m_Favr;
    public int m_RefCount;
    public readonly Map<long, ContactPerson> m_Members = new();

    /// <summary>In the order of arrival. They stay here when they have been read: the two indices tell how many have not.</summary>
    public readonly List<TalkChatMsgInfo> m_UnreadMsg = [];

    /// <summary>Oldest first.</summary>
    public readonly List<TalkChatMsgInfo> m_MsgHistory = new(50);

    public long TalkGuid { get => m_TalkGuid; set => m_TalkGuid = value; }

    public ZqTalkType TalkType { get => m_TalkType; set => m_TalkType = value; }

    public int TotalMsgIndex { get => m_TotalMsgIndex; set => m_TotalMsgIndex = value; }

    public int ReadMsgIndex { get => m_ReadMsgIndex; set => m_ReadMsgIndex = value; }

    public double LastTalkTime { get => m_LastTalkTime; set => m_LastTalkTime = value; }

    public int Favr { get => m_Favr; set => m_Favr = value; }

    /// <summary>How many sets hold it.</summary>
    public int RefCount { get => m_RefCount; set => m_RefCount = Math.Max(0, value); }

    public Map<long, ContactPerson> Members => m_Members;

    public List<TalkChatMsgInfo> UnreadMsg => m_UnreadMsg;

    public List<TalkChatMsgInfo> MsgHistory => m_MsgHistory;

    // Only a group keeps these four.
    public virtual string TalkName { get => ""; set { } }

    public virtual long CaptainGuid { get => 0; set { } }

    public virtual bool AllowMemberInvite { get => false; set { } }

    public virtual bool ChatMsgRemind { get => true; set { } }

    public void ConvertFromPb(PbContactTalk? record)
    {
        if (record == null)
            return;
        (TalkGuid, TalkType, TotalMsgIndex, ReadMsgIndex) = (record.TalkGuid, (ZqTalkType)record.TalkType, record.TotalMsgIndex, record.ReadMsgIndex);
        (Favr, LastTalkTime) = (record.Favr, record.LastTalkTime);
        Add(record.Members, record.MsgHistory, record.MsgUnread);
    }

    public void ConvertFromContactTalkSync(PbContactTalkSync? record)
    {
        if (record == null)
            return;
        TakeState(record);
        Add(record.Members, [], record.MsgUnread);
    }

    [ForOthers]
    public bool MsgUnreadContains(int index) => m_UnreadMsg.Exists(message => message.MsgIndex == index);

    [ForOthers]
    public bool MsgHistoryContains(int index) => m_MsgHistory.Exists(message => message.MsgIndex == index);

    /// <summary>Where the messages that are here begin.</summary>
    public int GetMinMsgIndex() => (m_MsgHistory.FirstOrDefault() ?? m_UnreadMsg.FirstOrDefault())?.MsgIndex ?? 0;

    public void ClearContactPerson()
    {
        foreach (var (_, member) in m_Members)
        {
            member.Reset();
            ContactPersonPool.Instance.RecyleData(member);
        }
        m_Members.Clear();
    }

    public void ClearUnReadMsg() => Clear(m_UnreadMsg);

    public void ClearHistoryMsg() => Clear(m_MsgHistory);

    public virtual void Reset()
    {
        (TalkGuid, TalkType, TotalMsgIndex, ReadMsgIndex, LastTalkTime, Favr, RefCount) = (0, ZqTalkType.Stranger, 0, 0, 0, 0, 0);
        ClearContactPerson();
        ClearUnReadMsg();
        ClearHistoryMsg();
    }

    /// <summary>The messages among these that are not here yet.</summary>
    internal List<TalkChatMsgInfo> NewOf(IEnumerable<PbTalkChatMsgInfo> records)
    {
        HashSet<int> held = [.. m_UnreadMsg.Concat(m_MsgHistory).Select(message => message.MsgIndex)];
        return [.. records.Where(record => held.Add(record.MsgIndex)).Select(TalkChatMsgInfo.From)];
    }

    /// <summary>Takes the news of a push: the members are replaced, the messages added to.</summary>
    internal void Update(PbContactTalkSync record)
    {
        TakeState(record);
        ClearContactPerson();
        Add(record.Members, [], []);
        m_UnreadMsg.AddRange(NewOf(record.MsgUnread));
    }

    /// <summary>Back to the pool, unless a set holds it.</summary>
    internal void ReleaseIfUnheld()
    {
        if (RefCount > 0)
            return;
        // A push may have changed the type, but not the class: a pool must give out what its type promises.
        var kind = this is GroupContactTalk ? ZqTalkType.GroupChat : TalkType == ZqTalkType.GroupChat ? ZqTalkType.Stranger : TalkType;
        Reset();
        ContactTalkPool.Instance.RecyleData((int)kind, this);
    }

    private protected void Add(IEnumerable<PbContactPerson> members, IEnumerable<PbTalkChatMsgInfo> history, IEnumerable<PbTalkChatMsgInfo> unread)
    {
        foreach (var record in members)
        {
            if (!m_Members.TryGetValue(record.Guid, out var member))
                m_Members[record.Guid] = member = ContactPersonPool.Instance.NewData();
            member.ConvertFromPb(record);
        }
        foreach (var record in history)
            m_MsgHistory.Add(TalkChatMsgInfo.From(record));
        foreach (var record in unread)
            m_UnreadMsg.Add(TalkChatMsgInfo.From(record));
    }

    static void Clear(List<TalkChatMsgInfo> messages)
    {
        foreach (var message in messages)
        {
            message.Reset();
            TalkChatMsgInfoPool.Instance.RecyleData(message);
        }
        messages.Clear();
    }

    void TakeState(PbContactTalkSync record)
    {
        (TalkGuid, TalkType, TotalMsgIndex, ReadMsgIndex) = (record.TalkGuid, (ZqTalkType)record.TalkType, record.TotalMsgIndex, record.ReadMsgIndex);
        (TalkName, CaptainGuid, AllowMemberInvite, ChatMsgRemind) = (record.TalkName, record.CaptainGuid, record.AllowMemberInvite, record.ChatMsgRemind);
        (Favr, LastTalkTime) = (record.Favr, record.LastTalkTime);
    }
}

using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>What two players, or a group, have written to each other.</summary>
sealed class Talk(long guid)
{
    const int MostKept = 500;

    readonly List<PbTalkChatMsgInfo> _messages = [];

    public long Guid { get; } = guid;

    /// <summary>Each member's side of it, in the order of joining.</summary>
    public List<Contact> Members { get; } = [];

    /// <summary>Only a group has one.</summary>
    public Role? Captain { get; set; }

    public string Name { get; init; } = "";

    public bool AllowsInvites { get; set; }

    /// <summary>Who may join, and who has asked him to.</summary>
    public HashSet<(Role Guest, long Inviter)> Invited { get; } = [];

    /// <summary>The index of the last message; they count from 1.</summary>
    public int Total { get; private set; }

    public IReadOnlyList<PbTalkChatMsgInfo> Messages => _messages;

    public Contact Join(Role role)
    {
        var contact = new Contact(role, this) { Read = Total };
        Members.Add(contact);
        return role.Of<ContactBook>().Talks[Guid] = contact;
    }

    public void Leave(Contact contact)
    {
        Members.Remove(contact);
        contact.Role.Of<ContactBook>().Talks.Remove(Guid);
    }

    public PbTalkChatMsgInfo Add(Role sender, PbChatContentInfo content, long time)
    {
        if (_messages.Count == MostKept)
            _messages.RemoveAt(0);
        _messages.Add(new PbTalkChatMsgInfo { MsgIndex = ++Total, Sender = sender.Guid, SendTime = time, Content = content });
        return _messages[^1];
    }
}

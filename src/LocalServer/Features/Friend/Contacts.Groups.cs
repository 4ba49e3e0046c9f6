/*
 * Builds groups, invites to them, and lets members in and out. A group is a Talk with a captain,
 * and each member holds his own Contact on it. Invite posts a link in the talk of the two and
 * notes the pair of guest and inviter in Talk.Invited; Accept lets in only a guest whose pair is
 * noted there. Captains' changes pass through AsCaptain, which checks the right and then shows the
 * result to the members. As elsewhere in Contacts, null means success and a SocialError is the
 * refusal.
 */
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Group talks. An invitation is a message with a link, in the talk of the two.</summary>
public partial class Contacts
{
    const int MostInGroup = 20, MostGroups = 20;

    /// <summary>
    /// Also refuses a talk of two, whose captain is null and so equals no role.
    /// </summary>
    static Enum? AsCaptain(Role role, long talkGuid, Action<Talk> change) => In(role, talkGuid, contact =>
    {
        if (contact.Talk.Captain != role)
            return SocialError.OnlyCaptain;
        // Copied before the change, because ending the group empties Talk.Members, and those
        // removed must still be shown that it is gone.
        List<Contact> members = [.. contact.Talk.Members];
        change(contact.Talk);
        members.ForEach(member => member.Show());
        return null;
    });

    static Enum? Exit(Contact contact)
    {
        if (!contact.IsGroup)
            return SocialError.NoSuchTalk;
        var talk = contact.Talk;
        // He leaves before a captain is chosen, or Members[0] could be the one going. The next
        // captain is the member who joined earliest of those left.
        talk.Leave(contact);
        // His open invitations end with his membership, and would not come back to life if he
        // joined again.
        talk.Invited.RemoveWhere(invitation => invitation.Inviter == contact.Role.Guid);
        if (talk.Captain == contact.Role && talk.Members.Count > 0)
            talk.Captain = talk.Members[0].Role;
        // No longer among the members, he gets the removal; the others then get the new member
        // list and captain.
        contact.Show();
        talk.Members.ForEach(member => member.Show());
        return null;
    }

    /// <summary>
    /// Checked before joining: with 19 groups there is room for one more, with 20 there is none.
    /// </summary>
    static bool HasRoomForGroup(Role role) => role.Of<ContactBook>().Talks.Values.Count(contact => contact.IsGroup) < MostGroups;

    void RegisterGroups()
    {
        Base.OnUnanswered<CB_BuildGroupTalkReq>(MsgId.CbBuildGroupTalk, (role, m) => Build(role, PlayerText.Clean(m.TalkName, PlayerText.Name)));
        Base.OnUnanswered<CB_GroupTalkInviteReq>(MsgId.CbGroupTalkInvite, (role, m) =>
            In(role, m.TalkGuid, group => With(role, m.RecvGuid, guest => Invite(group, guest))));
        Base.OnUnanswered<CB_AcceptGroupTalkReq>(MsgId.CbAcceptGroupTalkInvite, (role, m) => Accept(role, m.InviterGuid, m.TalkGuid));
        Base.OnUnanswered<CB_DestoryGroupTalkReq>(MsgId.CbDestoryGroupTalk, (role, m) =>
            AsCaptain(role, m.TalkGuid, talk => talk.Members.ToList().ForEach(talk.Leave)));
        Base.OnUnanswered<CB_ExitGroupTalkReq>(MsgId.CbExitGroupTalk, (role, m) => In(role, m.TalkGuid, Exit));
        Base.OnUnanswered<CB_GroupTalkChatMsgRemindSetReq>(MsgId.CbGroupTalkChatMsgRemindSet, (role, m) =>
            In(role, m.TalkGuid, contact => Change(contact, () => contact.Reminds = m.Remind)));
        Base.OnUnanswered<CB_GroupAllowMemberInviteSetReq>(MsgId.CbGroupTalkAllowMemberInviteSet, (role, m) =>
            AsCaptain(role, m.TalkGuid, talk => talk.AllowsInvites = m.Allow));
    }

    Enum? Build(Role role, string name)
    {
        if (name == "")
            return SocialError.NoName;
        if (!HasRoomForGroup(role))
            return SocialError.TooManyGroups;
        // The captain is set before Join and Show, since it is what makes the talk a group and so
        // keeps it listed.
        new Talk(World.NewGuid()) { Name = name, Captain = role }.Join(role).Show();
        return null;
    }

    Enum? Invite(Contact group, Contact withGuest)
    {
        // Two talks meet here: the group itself, and the inviter's side of his talk with the
        // guest, whose other side names the guest.
        var (talk, inviter, guest) = (group.Talk, group.Role, withGuest.Other.Role);
        if (talk.Captain != inviter && !talk.AllowsInvites)
            return SocialError.OnlyCaptain;
        if (talk.Members.Exists(member => member.Role == guest))
            return SocialError.AlreadyInTalk;
        var link = ChatLinks.Link(ZqChatLinkType.GroupChatInvite, new PbGroupChatInviteChatLinkInfo
        {
            ChatLinkType = (int)ZqChatLinkType.GroupChatInvite,
            InviterGuid = inviter.Guid,
            TalkGuid = talk.Guid,
            Name = talk.Name,
        });
        // The invitation is noted only after the message got through, so one refused by a black
        // list gives no right to join.
        if (Post(withGuest, new() { Text = $"Come and join [{talk.Name}]", Links = { link } }) is { } refusal)
            return refusal;
        talk.Invited.Add((guest, inviter.Guid));
        Tip(inviter, "Your invitation has been sent.");
        Inhabitants.Later(World, guest, () => Accept(guest, inviter.Guid, talk.Guid));
        return null;
    }

    Enum? Accept(Role guest, long inviterGuid, long talkGuid)
    {
        if (guest.Of<ContactBook>().Talks.ContainsKey(talkGuid))
            return SocialError.AlreadyInTalk;
        // The talk is looked up in the inviter's book, so the invitation counts only while he is
        // still a member.
        if (Roles.Find(inviterGuid)?.Of<ContactBook>().Talks.GetValueOrDefault(talkGuid)?.Talk is not { } talk || !talk.Invited.Contains((guest, inviterGuid)))
            return SocialError.NotInvited;
        // The limit is tested on joining and not on inviting, so more may be invited than find a
        // place.
        if (talk.Members.Count >= MostInGroup)
            return SocialError.TalkFull;
        if (!HasRoomForGroup(guest))
            return SocialError.TooManyGroups;
        // Invitations from other members go too: once he leaves, he needs a new one.
        talk.Invited.RemoveWhere(invitation => invitation.Guest == guest);
        talk.Join(guest);
        talk.Members.ForEach(member => member.Show());
        Tip(guest, "You have joined the group.");
        return null;
    }
}

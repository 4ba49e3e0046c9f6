/*
 * Keeps friendships, black lists and messages as flags and reading marks on Contact objects, one
 * for each member of a talk. A request reaches its Contact through With, by the other player's
 * guid, creating the talk if there is none, or through In, by the guid of a talk he belongs to.
 * The action then returns null for success or a SocialError. Change alters a side and shows it to
 * its client, so state and screen move together. Messages pass through Post, whether players,
 * invitations or Inhabitants cause them.
 */
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Friends, black lists and the talks between players. These requests have no replies: a refusal goes as the common error.</summary>
public sealed partial class Contacts : Feature
{
    const int MostRecentTeams = 5;

    public Contacts(GameWorld world)
        : base(world)
    {
        Base.On<CB_GetFriendDataReq>(MsgId.CbGetFriendData, (call, _) => call.Role.Tell(MsgId.CbFriendDataSync, call.Role.Of<ContactBook>().Describe()));
        Base.On<CB_GetTalkMsgHistoryReq>(MsgId.CbGetTalkMsgHistory, ShowHistory);
        Base.On<CB_ChatWithStangerReq>(MsgId.CbChatWithStanger, (call, m) =>
            call.Reply(new BC_ChatWithStangerResp { Ret = With(call.Role, m.TargetGuid, OpenTalk).Ret(), TargetGuid = m.TargetGuid }));
        Base.OnUnanswered<CB_AddFriendReq>(MsgId.CbAddFriend, (role, m) => With(role, m.Guid, AddFriend));
        Base.OnUnanswered<CB_RemoveFriendReq>(MsgId.CbRemoveFriend, (role, m) => With(role, m.Guid, Part));
        Base.OnUnanswered<CB_AddBlackReq>(MsgId.CbAddBlack, (role, m) => With(role, m.Guid, Shun));
        Base.OnUnanswered<CB_RemoveBlack>(MsgId.CbRemoveBlack, (role, m) => With(role, m.Guid, contact => Change(contact, () => contact.IsBlack = false)));
        // The guid may be that of a player or of a talk: a player is looked for first, and
        // otherwise it is taken as a talk's.
        Base.OnUnanswered<CB_RemoveFromRecent>(MsgId.CbRemoveRecent, (role, m) =>
            Roles.Find(m.Guid) != null ? With(role, m.Guid, Forget) : In(role, m.Guid, Forget));
        Base.OnUnanswered<CB_ContactTalkReadMsgReq>(MsgId.CbContactTalkReadMsg, (role, m) =>
            In(role, m.TalkGuid, contact => MarkRead(contact, m.ReadMsgIndex)));
        Base.OnUnanswered<CB_ContactChatReq>(MsgId.CbContactChatReq, (role, m) => In(role, m.TalkGuid, contact => Write(contact, m.Content)));
        Base.On<NoneReq>(MsgId.CbClearFriendApply, (call, _) => ClearApplications(call.Role));
        RegisterGroups();
        // Both events run the same method, because what it sends carries IsOnline as it stands
        // then.
        Roles.LoggedIn += ShowPresence;
        Roles.LoggedOut += ShowPresence;
    }

    public static bool AreFriends(Role one, Role other) => Find(one, other)?.IsFriend == true;

    /// <summary>Whether the one has the other on his black list.</summary>
    public static bool Shuns(Role one, Role other) => Find(one, other)?.IsBlack == true;

    /// <summary>Keeps the mates of a team that the role has left among his contacts.</summary>
    internal void RememberTeam(Role role, int targetId, IEnumerable<Role> mates)
    {
        // The role himself may be among the mates and is left out. Between makes a talk with those
        // he has never dealt with, since teams are remembered by the guids of talks.
        List<Contact> changed = [.. mates.Where(mate => mate != role).Select(mate => Between(role, mate))];
        if (changed.Count == 0)
            return;
        var book = role.Of<ContactBook>();
        book.Teams.Add(new PbRecentTeamData { TargetId = targetId, LeaveTime = Clock.Seconds, RecentMembers = { changed.Select(mate => mate.Talk.Guid) } });
        if (book.Teams.Count > MostRecentTeams)
        {
            // The contacts of the oldest team are gathered before it is dropped and shown after. A
            // sixth team pushes out the first, and mates listed for that alone then vanish from
            // the client.
            changed.AddRange(book.Teams[0].RecentMembers.Select(guid => book.Talks[guid]));
            book.Teams.RemoveAt(0);
        }
        changed.ForEach(contact => contact.Show());
        role.Tell(MsgId.CbRecentTeamSync, new BC_RecentTeamSync { RecentTeams = { book.Teams }, Version = ++book.Version });
    }

    /// <summary>
    /// Only looks, and gives null for strangers; Between is the one that creates.
    /// </summary>
    static Contact? Find(Role one, Role other) => one.Find<ContactBook>()?.With.GetValueOrDefault(other);

    /// <summary>Does something in a talk, for its members only.</summary>
    static Enum? In(Role role, long talkGuid, Func<Contact, Enum?> act) =>
        role.Of<ContactBook>().Talks.TryGetValue(talkGuid, out var contact) ? act(contact) : SocialError.NoSuchTalk;

    /// <summary>
    /// Returns null in every case, so it can stand as the last step of an action.
    /// </summary>
    static Enum? Change(Contact contact, Action change)
    {
        change();
        contact.Show();
        return null;
    }

    /// <summary>
    /// Null lets the action go on. His own black list is named before the other's, and groups have
    /// no barrier: there Post passes over single members instead.
    /// </summary>
    static Enum? Barrier(Contact contact) =>
        contact.IsGroup ? null : contact.IsBlack ? SocialError.OnBlackList : contact.Other.IsBlack ? SocialError.NotHeard : null;

    static Enum? OpenTalk(Contact contact) => Barrier(contact) ?? Change(contact, () => contact.IsRecent = true);

    /// <summary>
    /// Read moves to the end, so old messages do not count as unread when the talk comes back. A
    /// friend's talk stays listed all the same.
    /// </summary>
    static Enum? Forget(Contact contact) => Change(contact, () => (contact.IsRecent, contact.Read) = (false, contact.Talk.Total));

    /// <summary>
    /// The mark never goes back nor past the last message. With Read at 5 and Total at 9, an index
    /// of 3 gives 5, 7 gives 7, and 12 gives 9.
    /// </summary>
    static Enum? MarkRead(Contact contact, int index) => Change(contact, () => contact.Read = Math.Clamp(index, contact.Read, contact.Talk.Total));

    /// <summary>Ends a friendship for both, or turns an application down.</summary>
    static Enum? Part(Contact contact)
    {
        foreach (var side in contact.Talk.Members)
            Change(side, () => side.IsFriend = side.Applies = false);
        return null;
    }

    /// <summary>
    /// The flags are set without a Show of their own: Part ends any friendship and shows both
    /// sides, with these changes included.
    /// </summary>
    static Enum? Shun(Contact contact)
    {
        (contact.IsBlack, contact.IsRecent, contact.Read) = (true, false, contact.Talk.Total);
        Tip(contact.Role, "This player is on your black list now.");
        return Part(contact);
    }

    static void ClearApplications(Role role)
    {
        // Applications stand only in talks of two, so With is enough. Flags change during the
        // walk, but no entry is added or removed, which would break it.
        foreach (var contact in role.Of<ContactBook>().With.Values.Where(contact => contact.Applies))
            Change(contact, () => contact.Applies = false);
    }

    static void ShowPresence(Role role)
    {
        foreach (var other in role.Of<ContactBook>().Talks.Values.SelectMany(contact => contact.Talk.Members))
        {
            // Those who do not list the talk are passed over, as Show would send them a removal
            // for it.
            if (other.Role != role && other.IsListed)
                other.Show();
        }
    }

    static void ShowHistory(Call call, CB_GetTalkMsgHistoryReq request)
    {
        var reply = new BC_GetTalkMsgHistoryResp { TalkGuid = request.TalkGuid };
        // The index is exclusive, and zero or less asks for the newest. An index of 41 gives
        // messages 40 down to 21, newest first, if none are shunned.
        int below = request.ClientHistoryIndex > 0 ? request.ClientHistoryIndex : int.MaxValue;
        if (call.Role.Of<ContactBook>().Talks.TryGetValue(request.TalkGuid, out var contact))
            reply.MsgHistory.AddRange(contact.Heard.Where(message => message.MsgIndex < below).Reverse().Take(Contact.Page));
        else
            reply.Ret = SocialError.NoSuchTalk.Ret();
        call.Reply(reply);
    }

    static void Tip(Role role, string text) => role.Push(MsgId.CbcCommonTips, new PbCommonTips { Content = text });

    /// <summary>Does something between the role and another one.</summary>
    Enum? With(Role role, long otherGuid, Func<Contact, Enum?> act) =>
        Roles.Find(otherGuid) is not { } other ? SocialError.NoSuchPlayer : other == role ? SocialError.Oneself : act(Between(role, other));

    /// <summary>
    /// Both books get their entry at once; otherwise the other side would later start a second
    /// talk. Nothing is shown yet, as a new contact has no flag that lists it.
    /// </summary>
    Contact Between(Role one, Role other)
    {
        if (Find(one, other) is { } known)
            return known;
        var talk = new Talk(World.NewGuid());
        other.Of<ContactBook>().With[one] = talk.Join(other);
        return one.Of<ContactBook>().With[other] = talk.Join(one);
    }

    /// <summary>It takes both: the first applies, the second accepts.</summary>
    Enum? AddFriend(Contact contact)
    {
        if ((Barrier(contact) ?? (contact.IsFriend ? SocialError.AlreadyFriends : null)) is { } refusal)
            return refusal;
        // Applies stands on the side of the one who was asked. If it is set here, the other has
        // applied before, and this request is the consent.
        if (contact.Applies)
        {
            foreach (var side in contact.Talk.Members)
            {
                Change(side, () => (side.IsFriend, side.Applies) = (true, false));
                Tip(side.Role, "You have a new friend.");
            }
            return null;
        }
        var other = contact.Other;
        Change(other, () => other.Applies = true);
        Tip(contact.Role, "Your request has been sent.");
        // Applies is looked at again when the action runs, since the request may have been turned
        // down or accepted by then. If it still stands, the call from the other side accepts it.
        Inhabitants.Later(World, other.Role, () => _ = other.Applies ? AddFriend(other) : null);
        return null;
    }

    Enum? Write(Contact writer, PbChatContentInfo? said)
    {
        if (World.Feature<ChatLinks>().Vouch(writer.Role, said) is not { } content)
            return SocialError.NothingSaid;
        if (Post(writer, content) is { } refusal)
            return refusal;
        // The answer goes through Post and not through Write, so it does not call forth another
        // answer.
        if (!writer.IsGroup)
            Inhabitants.Later(World, writer.Other.Role, () => Post(writer.Other, new() { Text = Inhabitants.Answer(World) }));
        return null;
    }

    Enum? Post(Contact writer, PbChatContentInfo content)
    {
        if (Barrier(writer) is { } refusal)
            return refusal;
        var members = writer.Talk.Members;
        // The writer is a hearer too. In a talk of two nobody is left out, because Barrier has
        // already refused if either shuns the other.
        var hearers = members.FindAll(member => !Shuns(member.Role, writer.Role));
        // A client drops the message of a talk that it does not hold.
        foreach (var member in hearers.Where(member => !member.IsRecent))
            Change(member, () => member.IsRecent = true);
        // Added only after the talk was shown above, so that the message does not also arrive
        // among the unread ones there.
        var message = writer.Talk.Add(writer.Role, content, Clock.Seconds);
        // Who shuns the writer gets no message, yet Total has grown. If he had read up to 7 and
        // this is 8, his mark moves to 8, so nothing seems unread; if he stood at 5, it stays, to
        // keep 6 and 7 unread.
        foreach (var member in members.Except(hearers).Where(member => member.Read == message.MsgIndex - 1))
            MarkRead(member, message.MsgIndex);
        // Writing counts as having read all that came before.
        MarkRead(writer, message.MsgIndex);
        hearers.ForEach(member => member.Show(message));
        return null;
    }
}

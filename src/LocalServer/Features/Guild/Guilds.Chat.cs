/*
 * Carries lines between two members of one guild and keeps them for later reading. Write adds a
 * line to the list that both roles share, then pushes it to a reader who is online or counts it as
 * missed. At login BringMissed sends as many of the last lines as were counted, and Pull serves
 * older ones page by page.
 */
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>What one member writes to another.</summary>
public partial class Guilds
{
    const int MostLines = 500;

    /// <summary>
    /// A new list goes into both roles' dictionaries, so looking on one side is enough and a line
    /// added for one is there for the other.
    /// </summary>
    static List<PbGuildChatMsg> Lines(Role one, Role other)
    {
        if (!one.Of<Membership>().Chats.TryGetValue(other, out var lines))
            one.Of<Membership>().Chats[other] = other.Of<Membership>().Chats[one] = lines = [];
        return lines;
    }

    /// <summary>
    /// The search covers just the caller's own guild, so a role outside it gives NoMember.
    /// </summary>
    static int WithMate(Call call, long guid, Func<Role, Enum?> act) => AsMember(call, (guild, role) =>
        guild.Members.FirstOrDefault(member => member.Guid == guid) is not { } mate ? SocialError.NoMember : mate == role ? SocialError.Oneself : act(mate));

    /// <summary>The last lines, or those before one; oldest first.</summary>
    static void Pull(Call call, CB_GuildChatPullReq request)
    {
        var reply = new CB_GuildChatPullResp { TargetGuid = request.TargetGuid };
        reply.Ret = WithMate(call, request.TargetGuid, mate =>
        {
            (reply.TargetNick, reply.TargetHeadImgUrl) = (mate.Name, mate.Photo);
            reply.Msgs.AddRange(Lines(call.Role, mate).Where(line => request.LastMsgIndex <= 0 || line.Index < request.LastMsgIndex)
                .TakeLast(Math.Min(request.Count, MostOnPage)));
            return null;
        });
        call.Reply(reply);
    }

    static void Bring(Role writer, Role reader, int count) => reader.Tell(MsgId.CbGuildChatPush, new CB_GuildChatPush
    {
        SourceGuid = writer.Guid,
        SourceNick = writer.Name,
        SourceHeadImgUrl = writer.Photo,
        Msgs = { Lines(writer, reader).TakeLast(count) },
    });

    /// <summary>Who is no mate any more cannot be read.</summary>
    static void BringMissed(Role reader)
    {
        var missed = reader.Of<Membership>().Missed;
        foreach (var writer in (Guild.Of(reader)?.Members ?? []).Where(missed.ContainsKey))
            Bring(writer, reader, Math.Min(missed[writer], MostOnPage));
        // Counts from writers who have left the guild are dropped here too, though their lines
        // stay in Chats.
        missed.Clear();
    }

    void RegisterChat()
    {
        Roles.LoggedIn += BringMissed;
        Base.On<CB_GuildChatPullReq>(MsgId.CbGuildChatPull, Pull);
        Base.On<CB_GuildChatReq>(MsgId.CbGuildChat, (call, request) =>
        {
            string text = PlayerText.Clean(request.Content);
            call.Reply(new CB_GuildChatResp { Ret = WithMate(call, request.TargetGuid, mate => Write(call.Role, mate, text)), Content = text });
        });
    }

    Enum? Write(Role writer, Role mate, string text)
    {
        if (text == "")
            return SocialError.NothingSaid;
        if (Contacts.Shuns(mate, writer))
            return SocialError.NotHeard;
        var lines = Lines(writer, mate);
        // The index follows the last line and not the list's length, so it keeps rising once old
        // lines are dropped: after 501 lines the list holds 2 to 501, and the next is 502.
        lines.Add(new PbGuildChatMsg { Index = (lines.LastOrDefault()?.Index ?? 0) + 1, Timestamp = Clock.Seconds, Content = text, RoleGuid = writer.Guid });
        if (lines.Count > MostLines)
            lines.RemoveAt(0);
        var missed = mate.Of<Membership>().Missed;
        // A reader gets a line by one way only: pushed now, or counted for his next login.
        if (mate.IsOnline)
            Bring(writer, mate, 1);
        else
            missed[writer] = missed.GetValueOrDefault(writer) + 1;
        // The answer goes through Write with the two roles swapped, so it meets the same checks
        // and lands in the same list.
        Inhabitants.Later(World, mate, () => Write(mate, writer, Inhabitants.Answer(World)));
        return null;
    }
}

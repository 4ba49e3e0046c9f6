/*
 * Runs the life of guilds from founding to closing, and shows them to clients. The constructor
 * registers the requests, those of the bag and the chat included, adds guild data to room and card
 * descriptions, and founds the inhabitants' guild. Requests that need a guild pass AsMember, those
 * for the president AsPresident as well, and refusals become result codes there. Guilds stand in
 * _guilds while each role's Membership points back to his own, and Guild.Add and Guild.Remove keep
 * the two sides in step. An application is a news entry and a waiting role under the same id,
 * until Answer settles it.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Founding, joining, leading and leaving guilds.</summary>
public sealed partial class Guilds : Feature
{
    /// <summary>
    /// MostOnPage caps a page of news, chat or ranks whatever the client asks for. ByMembers is the
    /// request type that ranks by member count; other types rank by wealth.
    /// </summary>
    const int MostOnPage = 50, ByMembers = 1;

    readonly List<Guild> _guilds = [];
    /// <summary>
    /// Raised before it is used, so ids start at 1 and 0 stays free to mean no guild.
    /// </summary>
    int _lastId;

    public Guilds(GameWorld world)
        : base(world)
    {
        Base.On<CB_GuildCreateReq>(MsgId.CbGuildCreate, (call, m) => call.Reply(new CB_GuildCreateResp { Ret = Create(call.Role, m).Ret() }));
        Base.On<CB_GuildLeaveReq>(MsgId.CbGuildLeave, (call, _) => call.Reply(new CB_GuildLeaveResp { Ret = AsMember(call, Leave) }));
        Base.On<CB_GuildFetchRankListReq>(MsgId.CbGuildFetchRankList, ShowRanks);
        Base.On<CB_GuildSummaryReq>(MsgId.CbGuildSummary, ShowSummary);
        Base.On<CB_GuildEditNoticeReq>(MsgId.CbGuildEditNotice, (call, m) =>
            call.Reply(new CB_GuildEditNoticeResp { Ret = Edit(call, "changed the notice", guild => guild.Notice = PlayerText.Clean(m.Content)) }));
        Base.On<CB_GuildEditDeclarationReq>(MsgId.CbGuildEditDeclaration, (call, m) =>
            call.Reply(new CB_GuildEditDeclarationResp { Ret = Edit(call, "changed the motto", guild => guild.Declaration = PlayerText.Clean(m.Content)) }));
        // The level is checked before the rank, so an unknown level gives NoSuchVipLevel whoever
        // asks.
        Base.On<CB_GuildSetVipLimitReq>(MsgId.CbGuildSetVipLimit, (call, m) => call.Reply(new CB_GuildSetVipLimitResp
        {
            Ret = IsVipLevel(m.VipLevel) ? Edit(call, "changed the VIP level for joining", guild => guild.VipLimit = m.VipLevel)
                : SocialError.NoSuchVipLevel.Ret(),
        }));
        Base.On<CB_GuildFetchMemberListReq>(MsgId.CbGuildFetchMemberList, (call, _) =>
            call.Reply(new CB_GuildFetchMemberListResp { Members = { Mates(call) } }));
        Base.On<CB_GuildSearchMemberReq>(MsgId.CbGuildSearchMember, (call, m) =>
            call.Reply(new CB_GuildSearchMemberResp { Member = Mates(call).FirstOrDefault(member => member.UserId == m.UserId) }));
        Base.On<CB_GuildKickOutReq>(MsgId.CbGuildKickOut, (call, m) =>
            call.Reply(new CB_GuildKickOutRep { Ret = AsPresident(call, guild => Kick(guild, m.TargetGuid)) }));
        Base.On<CB_GuildDynamicMsgReq>(MsgId.CbGuildDynamicMsg, ShowNews);
        Base.On<CB_GuildApplyReq>(MsgId.CbGuildApply, (call, m) => call.Reply(new CB_GuildApplyResp { Ret = Apply(call.Role, m.GuildId).Ret() }));
        Base.On<CB_GuildApplyAnswerReq>(MsgId.CbGuildApplyAnswer, (call, m) =>
            call.Reply(new CB_GuildApplyAnswerResp { Ret = AsPresident(call, guild => Answer(guild, m.MsgId, m.Agree)) }));
        RegisterBag();
        RegisterChat();
        Rooms.DescribingSelf += (role, info) =>
            (info.GuildId, info.GuildPresident, info.GuildContribution) = (Guild.Of(role)?.Id ?? 0, Guild.Of(role)?.President.Guid ?? 0, Contribution(role));
        World.Feature<RoleCards>().Describing += (role, info) => (info.FamilyId, info.FamilyName) = (Guild.Of(role)?.Id ?? 0, Guild.Of(role)?.Name ?? "");
        Settle();
    }

    /// <summary>
    /// A role without a Membership counts as 0, so this also serves roles that have never been in a
    /// guild.
    /// </summary>
    static long Contribution(Role role) => role.Find<Membership>()?.Contribution ?? 0;

    /// <summary>
    /// The guild comes from the caller's role and not from the request, so a client can act only on
    /// his own guild.
    /// </summary>
    static int AsMember(Call call, Func<Guild, Role, Enum?> act) => (Guild.Of(call.Role) is { } guild ? act(guild, call.Role) : SocialError.NoGuild).Ret();

    static int AsPresident(Call call, Func<Guild, Enum?> act) =>
        AsMember(call, (guild, role) => guild.President == role ? act(guild) : SocialError.OnlyPresident);

    /// <summary>The president, then by what they have given.</summary>
    static IEnumerable<GuildMemberSimpleInfo> Mates(Call call) => (Guild.Of(call.Role)?.Members ?? [])
        .OrderByDescending(member => (Guild.Of(member)!.President == member, Contribution(member)))
        .Select(member => new GuildMemberSimpleInfo
        {
            Name = member.Name,
            Level = member.Level,
            UserId = member.Account.UserId,
            HeadImgUrl = member.Photo,
            RoleGuid = member.Guid,
            Contribution = Contribution(member),
        });

    /// <summary>The newest first, from the end or from before an entry.</summary>
    static void ShowNews(Call call, CB_GuildDynamicMsgReq request)
    {
        // News is kept oldest first, hence the Reverse below. With entries 1 to 80 and a count of
        // 20, an id of 0 gives 80 down to 61, and an id of 61 then gives 60 down to 41.
        var older = (Guild.Of(call.Role)?.News ?? []).Where(entry => request.LastMsgId <= 0 || entry.MsgId < request.LastMsgId);
        call.Reply(new CB_GuildDynamicMsgResp { Msgs = { older.Reverse().Take(Math.Min(request.Count, MostOnPage)) } });
    }

    /// <summary>
    /// Asked when a role applies and again when the president agrees, since the guild may fill up
    /// or raise its limit in between. At 49 members one more fits; at 50 the guild is full.
    /// </summary>
    static Enum? Obstacle(Guild guild, Role role) =>
        guild.Members.Count >= Guild.MostMembers ? SocialError.GuildFull : role.VipLevel < guild.VipLimit ? SocialError.VipTooLow : null;

    /// <summary>The inhabitants' own guild.</summary>
    void Settle()
    {
        // The inhabitant of the highest level becomes president.
        var people = Roles.Inhabitants.OrderByDescending(role => role.Level).ToList();
        var guild = Found(people[0], "Reef Rangers");
        guild.Declaration = "Friendly bots who share their catch. Everybody is welcome.";
        guild.Notice = "Welcome! Leave what you can spare in the guild's bag.";
        // The range leaves out the president, whom Found has already added, and the inhabitant of
        // the lowest level, who stays without a guild: of ten, eight join here. It needs at least
        // two inhabitants.
        people[1..^1].ForEach(guild.Add);
    }

    /// <summary>
    /// The president must be added like any other member, since the constructor of Guild only notes
    /// who leads.
    /// </summary>
    Guild Found(Role president, string name)
    {
        var guild = new Guild(++_lastId, name, president);
        _guilds.Add(guild);
        guild.Add(president);
        Report(guild, president, "founded the guild");
        return guild;
    }

    /// <summary>
    /// The entry tells of one role, but somebody else may have acted. Naming him in by leaves him
    /// out of the push, and the one told of still hears it if he is a member.
    /// </summary>
    void Report(Guild guild, Role who, string deed, Role? by = null) => guild.Report(GuildDynamicMsgType.Common, who, deed, Clock.Seconds, by: by);

    bool IsVipLevel(int level) => Tables.Rows<Config_Vip>().Any(row => row.VipLv == level);

    Enum? Create(Role role, CB_GuildCreateReq request)
    {
        // The cleaned name is the one that is compared and stored, so two requests that clean to
        // the same name collide. Case makes no difference: Tide bars TIDE.
        string name = PlayerText.Clean(request.Name, PlayerText.Name);
        if (Guild.Of(role) != null)
            return SocialError.InGuild;
        if (name == "")
            return SocialError.NoName;
        if (_guilds.Exists(guild => string.Equals(guild.Name, name, StringComparison.OrdinalIgnoreCase)))
            return SocialError.NameTaken;
        if (!IsVipLevel(request.VipLevel))
            return SocialError.NoSuchVipLevel;
        Found(role, name).VipLimit = request.VipLevel;
        return null;
    }

    /// <summary>
    /// The change runs only after AsPresident has let the caller through, and the news follows it.
    /// The president gets no push, as he is the one who acted.
    /// </summary>
    int Edit(Call call, string deed, Action<Guild> change) => AsPresident(call, guild =>
    {
        change(guild);
        Report(guild, call.Role, deed);
        return null;
    });

    /// <summary>Who has given most follows a president. The last one to go is sent what is left in the bag.</summary>
    Enum? Leave(Guild guild, Role role)
    {
        // Removed first, so the count, the choice of a successor and the news deal only with those
        // who remain. This also sets his contribution back to 0.
        guild.Remove(role);
        if (guild.Members.Count == 0)
        {
            _guilds.Remove(guild);
            // The stacks are turned into goods for the mail, because the bag goes with the guild.
            // An empty bag sends no mail.
            var left = guild.Bag.ConvertAll(item => new Goods(item.Itemid, item.Itemnum));
            if (left.Count > 0)
                World.Feature<MailFeature>().Send(role, "Your guild has closed", "This was left in its bag.", left);
            return null;
        }
        Report(guild, role, "left the guild");
        if (guild.President != role)
            return null;
        // Of equal givers the one who joined earlier wins: with 30, 80 and 80 in order of joining,
        // the second leads. The list cannot be empty here, as the last member's leaving has
        // returned above.
        guild.President = guild.Members.MaxBy(Contribution)!;
        // Each client has to be told who leads now, since his requests are judged by the new
        // president from here on.
        foreach (var member in guild.Members)
            guild.Introduce(member);
        Report(guild, guild.President, "is the new president");
        return null;
    }

    Enum? Kick(Guild guild, long guid)
    {
        if (guild.Members.FirstOrDefault(member => member.Guid == guid) is not { } member)
            return SocialError.NoMember;
        // Only the president gets as far as Kick, so this means himself. He has to go through
        // Leave, which finds a successor.
        if (member == guild.President)
            return SocialError.Oneself;
        // Sent before the removal, so that the one who is removed is still among the hearers.
        foreach (var hearer in guild.Members)
            hearer.Tell(MsgId.CbGuildKickOutPush, new CB_GuildKickOutPush { TargetGuid = guid });
        guild.Remove(member);
        Report(guild, member, "was removed from the guild", by: guild.President);
        return null;
    }

    Enum? Apply(Role role, long guildId)
    {
        if (Guild.Of(role) != null)
            return SocialError.InGuild;
        if (_guilds.Find(guild => guild.Id == guildId) is not { } guild)
            return SocialError.NoSuchGuild;
        // A role may wait at several guilds at once, but only once at each. A full guild or a VIP
        // level that is too low is reported first.
        if ((Obstacle(guild, role) ?? (guild.Applications.ContainsValue(role) ? SocialError.AlreadyApplied : null)) is { } refusal)
            return refusal;
        // The id of the news entry is also the key of the application, which is how the
        // president's answer finds the role again.
        long id = guild.Report(GuildDynamicMsgType.Apply, role, "asks to join", Clock.Seconds).MsgId;
        guild.Applications[id] = role;
        // This consent takes the same way as a client's, so it does nothing if the application has
        // been settled by then.
        Inhabitants.Later(World, guild.President, () => Answer(guild, id, agree: true));
        return null;
    }

    Enum? Answer(Guild guild, long id, bool agree)
    {
        // An id that never was an application ends here too, with the same refusal.
        if (!guild.Applications.TryGetValue(id, out var applicant))
            return SocialError.AlreadyAnswered;
        // It stays open: there may be room tomorrow.
        if (agree && Guild.Of(applicant) == null && Obstacle(guild, applicant) is { } obstacle)
            return obstacle;
        // The entry must still be in the news, which holds because Guild.Report drops no entry
        // whose application waits. Once taken out here, the entry may be dropped like any other.
        guild.Applications.Remove(id);
        guild.News.Find(entry => entry.MsgId == id)!.Operated = true;
        // He has joined a guild since he applied. The application is settled either way: agreeing
        // reports JoinedElsewhere, and turning him down succeeds without a message to him.
        if (Guild.Of(applicant) != null)
            return agree ? SocialError.JoinedElsewhere : null;
        if (!agree)
        {
            World.Feature<ChatChannels>().Announce(ZqChatChannelType.System, $"{guild.Name} has turned your application down.", [applicant]);
            return null;
        }
        // Added before the news goes out, so the newcomer hears of it as well; the president, who
        // let him in, does not.
        guild.Add(applicant);
        guild.Introduce(applicant);
        Report(guild, applicant, "joined the guild", by: guild.President);
        return null;
    }

    /// <summary>By wealth, or by the number of members. A search keeps the places of the whole list.</summary>
    void ShowRanks(Call call, CB_GuildFetchRankListReq request)
    {
        // Places are given before the name is looked at. Guilds of equal value get places of their
        // own, in order of founding: values of 90, 50 and 50 give 1, 2 and 3.
        var rows = _guilds.Select(guild => (Guild: guild, Value: request.Type == ByMembers ? guild.Members.Count : Wealth(guild)))
            .OrderByDescending(row => row.Value)
            .Select((row, place) => new PbGuildRankData
            {
                Rank = place + 1,
                GuildId = row.Guild.Id,
                Name = row.Guild.Name,
                Notice = row.Guild.Notice,
                Declaration = row.Guild.Declaration,
                MemberCnt = row.Guild.Members.Count,
                MemberMaxCnt = Guild.MostMembers,
                Value = row.Value,
                VipLevelLimit = row.Guild.VipLimit,
            })
            .Where(row => row.Name.Contains(request.NamePattern.Trim(), StringComparison.OrdinalIgnoreCase));
        call.Reply(new CB_GuildFetchRankListResp { Type = request.Type, Data = { rows.Take(MostOnPage) } });
    }

    void ShowSummary(Call call, CB_GuildSummaryReq request)
    {
        // An unknown guild brings an error on the client's screen and no summary.
        if (_guilds.Find(guild => guild.Id == request.GuildId) is not { } guild)
        {
            call.Player.ShowError(SocialError.NoSuchGuild);
            return;
        }
        // Somebody from outside sees 0, even if he has given to a guild of his own.
        long own = Guild.Of(call.Role) == guild ? Contribution(call.Role) : 0;
        call.Reply(new CB_GuildSummaryResp
        {
            GuildId = guild.Id,
            GuildName = guild.Name,
            GuildPresidentName = guild.President.Name,
            MemberCnt = guild.Members.Count,
            MemberMaxCnt = Guild.MostMembers,
            Notice = guild.Notice,
            Declaration = guild.Declaration,
            VipLevelLimit = guild.VipLimit,
            Wealth = Wealth(guild),
            Contribution = own,
            SelfContribution = own,
        });
    }
}

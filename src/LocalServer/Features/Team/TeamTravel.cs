/*
 * Moves teams between rooms in two ways, by roll call and by following. In a roll call the
 * captain's Confirm leads to Ask, the members' answers are counted, and Close either sets off or
 * leaves the word to the captain, who gives it through Decide. SetOff and CallOff are the two
 * ends, and both take the call out of the shared table. Following needs no call: when a captain
 * enters a room, LeadOn brings his followers and notifies the others.
 */
using Q7GameMessage;
using static Q7GameMessage.ZqTeamMemberConfirmType;

namespace Oxnyl.Server;

/// <summary>How a team stays together: it enters its room as one, or its members go after their captain.</summary>
public sealed class TeamTravel : TeamFeature
{
    /// <summary>For the members' answers, and again for the captain's word when not all come along.</summary>
    static readonly TimeSpan _timeToAnswer = TimeSpan.FromSeconds(20);

    readonly Teams _teams;
    /// <summary>
    /// At most one roll call for each team. Delayed actions compare the object found here with the
    /// one they were made for, so a timer of an ended call cannot touch its successor.
    /// </summary>
    readonly Dictionary<Team, RollCall> _calls = [];

    public TeamTravel(GameWorld world)
        : base(world)
    {
        _teams = World.Feature<Teams>();
        OnMember<CB_TeamEnterRoomConfirmReq>(MsgId.CbTeamEnterRoomConfirm, (member, request) => Confirm(member, request.BEnter));
        OnCaptain<CB_TeamEnterRoomConfirmEndReq>(MsgId.CbTeamEnterRoomConfirmEnd, (team, request) => Decide(team, request.BEnter));
        OnMember<BC_TeamMemberFollowCaptainReq>(MsgId.CbTeamMemberFollowCaption, Follow);
        OnMember<CB_TeamMemberFollowCancelReq>(MsgId.CbTeamMemberFollowCancel, (member, _) => StopFollowing(member));
        OnCaptain<NoneReq>(MsgId.CbTeamCaptainSummon, (team, _) => Summon(team));
        // The client cannot say more than the room: to answer is to come.
        OnMember<CB_AnswerCaptainEnterScene>(MsgId.CbTeamAnswerCaptainEnterScene, (member, request) =>
            RoomOfCaptain(member.Team) is { } room && room.Id == request.RoomId ? Bring(member, room) : TeamError.CaptainAway);
        // Answers are laid down for the members present at the start. Any change among them ends
        // the call, or SetOff could look up a member who has no answer.
        _teams.Joined += member => CallOff(member.Team, TeamError.TeamChanged);
        _teams.Left += member => CallOff(member.Team, TeamError.TeamChanged);
        Roles.LoggedOut += role => CallOff(Team.Of(role), TeamError.TeamChanged);
        Rooms.Entered += LeadOn;
    }

    /// <summary>The members are asked whether they come along.</summary>
    public event Action<Team>? Asking;

    /// <summary>The captain's word begins the roll call, a member's answers it.</summary>
    public Enum? Confirm(TeamMember member, bool comes)
    {
        var team = member.Team;
        // Without a call, a no is harmless and only the captain's yes opens one. While a call is
        // open, his yes is refused and his no ends it. A member may change his answer until the
        // call closes.
        if (!_calls.TryGetValue(team, out var call))
            return !comes ? null : member.IsCaptain ? Ask(team) : TeamError.NoCall;
        if (call.IsClosed)
            return TeamError.NoCall;
        if (member.IsCaptain)
            return comes ? TeamError.CallOpen : CallOff(team, TeamError.CalledOff);
        call.Answers[member] = comes ? Agree : Refuse;
        Count(team, call);
        return null;
    }

    static Enum? StopFollowing(TeamMember member)
    {
        member.IsFollowing = false;
        return null;
    }

    static Journey JourneyOf(TeamMember member, Room? room = null) =>
        new(member.Role.Player!, member.Team.Target.SceneID, member.Team.Target.UID) { Owner = member.Team.Guid, Room = room };

    Enum? Ask(Team team)
    {
        // The captain's own journey is tried first, so that the members are not asked about a room
        // he cannot enter. A captain without a Player skips this.
        if (team.Captain.Role.Player != null && Rooms.Plan(JourneyOf(team.Captain)) is { } refusal)
            return refusal;
        var call = _calls[team] = new RollCall(team);
        team.Tell(MsgId.CbTeamEnterRoomConfirm, new BC_TeamEnterRoomConfirmSync { SceneId = team.Target.SceneID, IsEnterNow = call.AllCome });
        Asking?.Invoke(team);
        // Counted at once, because nobody may be left to ask: if all the others are prepared, the
        // call closes here without waiting.
        Count(team, call);
        Clock.After(_timeToAnswer, () =>
        {
            if (_calls.GetValueOrDefault(team) == call && !call.IsClosed)
                Close(team, call);
        });
        return null;
    }

    void Count(Team team, RollCall call)
    {
        team.Tell(MsgId.CbTeamEnterRoomConfirmResult, new BC_TeamEnterRoomConfirmResultSync { Data = { call.Results } });
        if (!call.Answers.ContainsValue(None))
            Close(team, call);
    }

    void Close(Team team, RollCall call)
    {
        // Set before anything else, so that late answers get NoCall while the captain makes up his
        // mind.
        call.IsClosed = true;
        // A captain who is one of the server's own players is not asked again; he leaves with
        // those who agreed. Any other gets a second twenty seconds, so an unanswered call ends
        // after forty at most.
        if (call.AllCome || team.Captain.Role.IsInhabitant)
        {
            SetOff(team, call);
            return;
        }
        team.Captain.Role.Tell(MsgId.CbTeamEnterRoomConfirmEnd, new BC_TeamEnterRoomConfirmEndSync { Data = { call.Results } });
        Clock.After(_timeToAnswer, () =>
        {
            if (_calls.GetValueOrDefault(team) == call)
                CallOff(team, TeamError.CalledOff);
        });
    }

    Enum? Decide(Team team, bool goes)
    {
        if (!_calls.TryGetValue(team, out var call))
            return TeamError.NoCall;
        // Also works before the call has closed: those who have not answered by then stay behind.
        return goes ? SetOff(team, call) : CallOff(team, TeamError.CalledOff);
    }

    /// <summary>All who have agreed go, into one room of their own, or nobody does.</summary>
    Enum? SetOff(Team team, RollCall call)
    {
        // Handing over the captaincy or changing the target raises neither Joined nor Left, so the
        // call survives it and has to be compared with the team here.
        if (!call.IsFor(team))
            return CallOff(team, TeamError.TeamChanged);
        var going = team.Members.Where(member => member.Role.Player != null && call.Answers[member] == Agree).ToList();
        // Every journey is planned before the first one starts, since nobody could be called back
        // once under way.
        if (going.Exists(member => Rooms.Plan(JourneyOf(member)) != null))
            return CallOff(team, TeamError.MemberBarred);
        _calls.Remove(team);
        Room? room = null;
        foreach (var member in going)
        {
            // The first to travel names no room, and his destination becomes the room of those
            // after him. If his journey fails, room stays null and the next one takes his part.
            if (Rooms.Travel(JourneyOf(member, room)) is { } refusal)
                member.Role.Player!.ShowError(refusal);
            else
                room ??= member.Role.Player!.Destination;
        }
        foreach (var member in team.Members)
        {
            member.IsPrepared = false;
            // Whoever followed and stays behind stops following; nobody starts to follow by this.
            member.IsFollowing &= going.Contains(member);
        }
        // Marks the room as known, so that LeadOn sends no notice of it to those who chose to
        // stay.
        room?.Of<Announced>().Add(team);
        team.Publish();
        return null;
    }

    /// <summary>Ends the roll call, if there is one.</summary>
    Enum? CallOff(Team? team, TeamError reason)
    {
        // The result is null in either case, so a captain whose departure fails in SetOff learns
        // the reason from the cancel message, not from the reply.
        if (team == null || !_calls.Remove(team, out var call))
            return null;
        foreach (var member in team.Members.Where(call.Answers.ContainsKey))
            member.Role.Tell(MsgId.CbTeamEnterRoomConfirmCancel, new BC_TeamEnterRoomConfirmCancelSync { Reason = (int)reason });
        return null;
    }

    Enum? Follow(TeamMember member, BC_TeamMemberFollowCaptainReq request)
    {
        if (member.IsCaptain)
            return TeamError.IsCaptain;
        // With IsSetPosition he goes to the captain at once, and if that fails he does not become
        // a follower. Without it he moves only at the captain's next arrival.
        if (request.IsSetPosition && (RoomOfCaptain(member.Team) is { } room ? Bring(member, room) : TeamError.CaptainAway) is { } refusal)
            return refusal;
        member.IsFollowing = true;
        return null;
    }

    Enum? Summon(Team team)
    {
        if (RoomOfCaptain(team) == null)
            return GameError.NotThere;
        foreach (var member in team.Members.Where(member => !member.IsCaptain))
            member.Role.Tell(MsgId.BcTeamCaptainSummonShow, new NoneResp());
        return null;
    }

    /// <summary>Being in his team opens the lobby and the rooms where teams play, but no place of his own.</summary>
    Room? RoomOfCaptain(Team team) =>
        team.Captain.Room is { IsOpen: true } room && (room.SceneId == World.Options.LobbyScene || _teams.Target(room.CopyId) != null) ? room : null;

    /// <summary>
    /// Null also when there is nothing to do: no Player, or he is there or on his way. Destination
    /// counts before the present room, so he is not sent twice.
    /// </summary>
    Enum? Bring(TeamMember member, Room room) => member.Role.Player is not { } player || (player.Destination ?? player.Room) == room
        ? null
        : Rooms.Travel(new Journey(player, room.SceneId, room.CopyId) { Owner = room.Owner, Room = room });

    /// <summary>Where a captain arrives, his followers come too, and the others hear of it.</summary>
    void LeadOn(Player player)
    {
        if (Team.MemberOf(player.Role!) is not { IsCaptain: true, Team: var team } || RoomOfCaptain(team) is not { } room)
            return;
        // Add is false when the team is already noted for this room, so a captain who comes back
        // to it is no news. The lobby is never noted.
        bool isNews = room.SceneId != World.Options.LobbyScene && room.Of<Announced>().Add(team);
        var notice = new BC_CaptainEnterSceneNotice { CaptainNick = player.Role!.Name, SceneName = room.Scene?.SceneName ?? "", RoomId = room.Id };
        foreach (var member in team.Members.Where(member => !member.IsCaptain))
        {
            if (member.IsFollowing && Bring(member, room) is { } refusal)
                member.Role.Player?.ShowError(refusal);
            else if (!member.IsFollowing && isNews && member.Role.Room != room)
                member.Role.Push(MsgId.BcTeamCaptainEnterSceneNotice, notice);
        }
    }

    /// <summary>The teams that know of their captain being in a room.</summary>
    sealed class Announced : HashSet<Team>;

    sealed class RollCall(Team team)
    {
        readonly TeamMember _captain = team.Captain;
        readonly int _target = team.Target.UID;

        /// <summary>
        /// Offline members count as refusing from the start, so the call does not wait for them.
        /// With a captain, one prepared, one online and one offline member the answers are Agree,
        /// Agree, None and Refuse: the third member's answer closes the call, and AllCome stays
        /// false.
        /// </summary>
        public Dictionary<TeamMember, ZqTeamMemberConfirmType> Answers { get; } =
            team.Members.ToDictionary(member => member, member => member.IsCaptain || member.IsPrepared ? Agree : member.Role.IsOnline ? None : Refuse);

        /// <summary>No more answers are taken.</summary>
        public bool IsClosed { get; set; }

        public bool AllCome => Answers.Values.All(answer => answer == Agree);

        public IEnumerable<PbMemberEnterRoomResult> Results =>
            Answers.Select(answer => new PbMemberEnterRoomResult { MemberGuid = answer.Key.Role.Guid, Result = answer.Value });

        /// <summary>Whether it is still what the members were asked.</summary>
        public bool IsFor(Team now) => now.Captain == _captain && now.Target.UID == _target;
    }
}

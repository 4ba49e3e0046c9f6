/*
 * Brings roles without a team into one and keeps what is pending meanwhile: applications lie on
 * the team itself, while invitations, recent adverts and seekers lie here. Requests come in
 * through the handlers set up in the constructor, and Apply, Decide and Answer are public so that
 * the server's own players take the same path. A success ends in Teams.Join or Teams.Found, whose
 * Joined event takes the role off the seekers. The world's tick matches seekers with teams and
 * drops old invitations.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>The three ways into a team: to apply, to be invited, to be matched.</summary>
public sealed class TeamRecruiting : TeamFeature
{
    static readonly TimeSpan _invitedFor = TimeSpan.FromMinutes(1), _betweenAdverts = TimeSpan.FromSeconds(10);

    readonly Teams _teams;
    /// <summary>
    /// Keyed by team and guest, so a guest may hold invitations from several teams but only one
    /// from each. An entry goes when he answers or at the first tick on or after End.
    /// </summary>
    readonly Dictionary<(Team Team, Role Guest), (Role Inviter, DateTimeOffset End)> _invitations = [];
    readonly HashSet<Team> _advertised = [];
    readonly List<Seeker> _seekers = [];

    public TeamRecruiting(GameWorld world)
        : base(world)
    {
        _teams = World.Feature<Teams>();
        Base.On<CB_ApplyTeamReq>(MsgId.CbTeamApply, (call, request) => call.Reply(new BC_ApplyTeamResp
        {
            Ret = Apply(call.Role, _teams.Find(request.TeamGuid), request.WantLord).Ret(),
            TeamGuid = request.TeamGuid,
        }));
        OnCaptain<CB_TeamApplyAnalysisReq>(MsgId.CbTeamApplyAnalysis, (team, request) => Decide(team, request.TargetGuid, request.Accept));
        OnCaptain<CB_TeamInviteReq>(MsgId.CbTeamInviteReq, Invite);
        OnCaptain<CB_TeamChatChannelFastInviteReq>(MsgId.CbTeamFastInvite, (team, _) => Advertise(team));
        // The guest has no team yet, so OnMember would turn him away with NoTeam before Answer
        // ran.
        Base.On<CB_TeamInviteAnswerReq>(MsgId.CbTeamInviteAnswer, (call, request) =>
            Reply(call, Answer(call.Role, _teams.Find(request.TeamGuid), request.Accept)));
        OnCaptain<BC_TeamJoinMatchReq>(MsgId.CbTeamJoinMatch, (team, _) => SetMatching(team, true));
        OnCaptain<BC_TeamCancelMatchReq>(MsgId.CbTeamCancelMatch, (team, _) => SetMatching(team, false));
        Base.On<BC_TeamRoleJoinMatchReq>(MsgId.CbTeamRoleJoinMatch, Seek);
        Base.On<BC_TeamRoleCancelMatchReq>(MsgId.CbTeamRoleCancelMatch, (call, _) =>
        {
            StopSeeking(call.Role);
            call.Reply(new BC_TeamRoleCancelMatchResp());
        });
        _teams.Joined += member => StopSeeking(member.Role);
        Roles.LoggedOut += StopSeeking;
        World.Ticked += _ => Match();
        World.Ticked += _ => DropOldInvitations();
    }

    public event Action<Team, Role>? Applied;

    public event Action<Team, Role>? Invited;

    /// <summary>Those who look for a team, the longest waiting first.</summary>
    public IReadOnlyList<Seeker> Seekers => _seekers;

    public Enum? Apply(Role role, Team? team, bool wantsToBeLord = false)
    {
        if ((team == null ? TeamError.TeamGone : team.Refusal(role)) is { } refusal)
            return refusal;
        // The first argument is the one who would have to listen: the captain here, the guest in
        // Invite.
        if (Contacts.Shuns(team!.Captain.Role, role))
            return SocialError.NotHeard;
        if (team.Applications.Exists(application => application.MemberGuid == role.Guid))
            return TeamError.Applied;
        team.Applications.Add(new PbTeamApplyInfo
        {
            MemberGuid = role.Guid,
            Nickname = role.Name,
            HeroId = role.RoleType,
            Level = role.Level,
            FightScore = FightValues.Of(role),
            WantLord = wantsToBeLord,
            ApplyTime = Clock.Seconds,
        });
        team.Publish();
        Applied?.Invoke(team, role);
        return null;
    }

    /// <summary>
    /// Returns null once the application is settled either way. It needs both the application and a
    /// role that can still be found.
    /// </summary>
    public Enum? Decide(Team team, long guid, bool accepts)
    {
        if (team.Applications.Find(application => application.MemberGuid == guid) is not { } application || Roles.Find(guid) is not { } role)
            return TeamError.NoApplication;
        // This comes before the removal, so an acceptance that the team's own rules forbid leaves
        // the application in place and the captain can decide again later.
        if (accepts && team.Refusal(role) is { } refusal)
            return refusal;
        team.Applications.Remove(application);
        role.Tell(MsgId.CbTeamApplyAnalysisSync, new BC_TeamApplyAnalysisSync { OperaterName = team.Captain.Role.Name, Accpet = accepts });
        if (accepts)
            _teams.Join(team, role);
        team.Publish();
        return null;
    }

    public Enum? Answer(Role guest, Team? team, bool accepts)
    {
        // Looking the invitation up also uses it up, so it can be answered only once, even if the
        // team then refuses the guest. Declining one that is gone is no error; accepting it is.
        if (team == null || !_invitations.Remove((team, guest), out var invitation))
            return !accepts ? null : team == null ? TeamError.TeamGone : TeamError.NoInvitation;
        var refusal = accepts ? team.Refusal(guest) : null;
        // Sent before the join, so InTeamNow tells of a team that the guest had already, not of
        // the one he is about to enter.
        invitation.Inviter.Tell(MsgId.CbTeamInviteAnswerSync,
            new BC_TeamInviteAnswerSync { Nickname = guest.Name, Accept = accepts && refusal == null, InTeamNow = Team.Of(guest) != null });
        if (accepts && refusal == null)
            _teams.Join(team, guest);
        return refusal;
    }

    static Enum? SetMatching(Team team, bool isOn)
    {
        if (isOn && team.IsFull)
            return TeamError.TeamFull;
        team.IsInMatch = isOn;
        return null;
    }

    Enum? Invite(Team team, CB_TeamInviteReq request)
    {
        if (Roles.Find(request.TargetGuid) is not { } guest)
            return GameError.NoSuchRole;
        if ((!guest.IsOnline ? TeamError.Offline : Team.Of(guest) != null ? TeamError.InOtherTeam : team.Refusal(guest)) is { } refusal)
            return refusal;
        var captain = team.Captain.Role;
        if (Contacts.Shuns(guest, captain))
            return SocialError.NotHeard;
        // A second invitation while the first is open is refused and does not prolong it: one made
        // at 12:00:00 still ends at 12:01:00.
        if (!_invitations.TryAdd((team, guest), (captain, Clock.Now + _invitedFor)))
            return TeamError.Invited;
        guest.Tell(MsgId.CbTeamInviteSync, new BC_TeamInviteSync { TeamGuid = team.Guid, InviterGuid = captain.Guid, InviterName = captain.Name });
        Invited?.Invoke(team, guest);
        return null;
    }

    void DropOldInvitations()
    {
        // Removing entries inside the loop is allowed here: in modern .NET, Remove on a Dictionary
        // does not invalidate its enumerator, while adding would.
        foreach (var (key, invitation) in _invitations)
        {
            if (invitation.End <= Clock.Now)
                _invitations.Remove(key);
        }
    }

    Enum? Advertise(Team team)
    {
        // Checked before the team is noted in the set, so a refused advert does not start the ten
        // seconds of waiting.
        if (team.IsFull)
            return TeamError.TeamFull;
        if (!_advertised.Add(team))
            return GameError.TooSoon;
        Clock.After(_betweenAdverts, () => _advertised.Remove(team));
        _teams.Advertise(team);
        return null;
    }

    void Seek(Call call, BC_TeamRoleJoinMatchReq request)
    {
        var target = _teams.Target(request.TargetId);
        Enum? refusal = Team.Of(call.Role) != null ? TeamError.InTeam : target == null ? TeamError.WrongSettings : null;
        call.Reply(new BC_TeamRoleJoinMatchResp { Ret = refusal.Ret(), TargetId = request.TargetId });
        if (refusal != null)
            return;
        // A new search replaces the old one and goes to the end of the list with a fresh time. A
        // refused request has returned by now and leaves an earlier search running.
        StopSeeking(call.Role);
        _seekers.Add(new Seeker(call.Role, target!, Clock.Now));
    }

    void StopSeeking(Role role) => _seekers.RemoveAll(seeker => seeker.Role == role);

    /// <summary>Two who look for the same and find no team become one, which goes on looking.</summary>
    void Match()
    {
        // Loops over a copy, because Join and Found raise Joined, which takes the role out of the
        // list. If A and B seek the same target and no team is open, A founds one that is in
        // match, and B finds it in the same pass. A alone has no partner and goes on waiting.
        foreach (var (role, target, _) in _seekers.ToList())
        {
            if (_teams.All.FirstOrDefault(team => team.IsInMatch && team.Target == target && team.Captain.Role.IsOnline && team.Refusal(role) == null)
                is { } found)
                _teams.Join(found, role);
            else if (_seekers.Exists(other => other.Role != role && other.Target == target))
                _teams.Found(role, target).IsInMatch = true;
        }
    }

    public sealed record Seeker(Role Role, Config_CopyType Target, DateTimeOffset Since);
}

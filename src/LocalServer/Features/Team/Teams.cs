/*
 * Keeps the list of teams and carries out what changes them: founding, joining, leaving, captaincy
 * and settings. Members come in through Join and go out through Remove, and the events Joined and
 * Left let recruiting and travel follow. Rules registered with OnMember or OnCaptain only return a
 * refusal, as the base class publishes the team and replies; handlers registered with Base.On
 * answer for themselves. A lost connection leads to Leave after five minutes unless the member
 * returns.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>The teams: who is in them, who leads them, and what they want.</summary>
public sealed class Teams : TeamFeature
{
    public const int HighestLevel = 99;

    const int LongestDescription = 60, MostInList = 50;

    /// <summary>How long a member's place waits for him when his connection is lost.</summary>
    static readonly TimeSpan _placeKeptFor = TimeSpan.FromMinutes(5);

    /// <summary>
    /// In order of founding. Match takes the first team that fits and List the first fifty, so
    /// older teams come first in both.
    /// </summary>
    readonly List<Team> _teams = [];

    public Teams(GameWorld world)
        : base(world)
    {
        Base.On<CB_CreateTeamReq>(MsgId.CbCreateTeam, Create);
        Base.On<CB_GetSelfTeamInfo>(MsgId.CbGetSelfTeamInfo, ShowOwn);
        Base.On<CB_GetTeamListReq>(MsgId.CbGetTeamList, List);
        OnMember<CB_LeaveTeamReq>(MsgId.CbLeaveTeam, (member, _) => Leave(member));
        OnMember<CB_TeamMemberChangeSiteReq>(MsgId.CbTeamMemberChangeSite, ChangeSite);
        OnMember<CB_TeamSetSoulPartnerReq>(MsgId.CbTeamSetSoulPartner, ChooseSoulPartner);
        OnMember<CB_TeamMemberPrepareReq>(MsgId.CbTeamMemberPrepare, (member, _) => Prepare(member));
        OnCaptain<CB_TeamKickMemberReq>(MsgId.CbTeamKickmember, Kick);
        OnCaptain<CB_TeamTransforCaptainReq>(MsgId.CbTeamTransforCaptain, HandOver);
        OnCaptain<CB_TeamEditDescReq>(MsgId.CbTeamDescEdit, Describe);
        OnCaptain<CB_TeamChangeSettingsReq>(MsgId.CbTeamChangeSettings, ChangeSettings);
        Roles.LoggedIn += OnLoggedIn;
        Roles.LoggedOut += OnLoggedOut;
        Rooms.Entered += OnEntered;
        // Names and levels change without a word to the team.
        World.Ticked += _ => _teams.FindAll(team => team.Roles.Any(role => role.Player != null)).ForEach(team => team.Publish());
    }

    public event Action<TeamMember>? Joined;

    /// <summary>His team no longer holds him; without members it has ended.</summary>
    public event Action<TeamMember>? Left;

    /// <summary>A member has said that he is ready.</summary>
    public event Action<TeamMember>? Prepared;

    /// <summary>A captain asks for members in the chat.</summary>
    public event Action<Role, Team>? Advertised;

    /// <summary>Somebody is about to see which teams there are.</summary>
    public event Action? Listing;

    /// <summary>
    /// This is the live list, not a copy: founding a team or ending one inside a foreach over it
    /// would break the loop.
    /// </summary>
    public IReadOnlyList<Team> All => _teams;

    public Team? Find(long guid) => _teams.Find(team => team.Guid == guid);

    /// <summary>The room of this id, if teams can play there.</summary>
    public Config_CopyType? Target(int id) =>
        Tables.Row<Config_CopyType>(id) is { SceneID: > 0, CopyType: ZqUICopyType.HuntingCopyType } row ? row : null;

    /// <summary>A team for all levels, whose captain the role is.</summary>
    public Team Found(Role captain, Config_CopyType target, bool isStanding = false)
    {
        var team = new Team(World.NewGuid(), target) { MinLevel = 1, MaxLevel = HighestLevel, IsStanding = isStanding };
        // Listed before the captain joins, so that whoever hears Joined can already find the team.
        // Levels are still 1 to 99 at that moment; Create narrows them afterwards.
        _teams.Add(team);
        Join(team, captain);
        return team;
    }

    /// <summary>For a role that the team does not refuse.</summary>
    public void Join(Team team, Role role)
    {
        // Nothing is checked here: callers ask Refusal first. The role is a member before his
        // applications elsewhere are withdrawn and before Joined is raised, so listeners see the
        // team with him in it.
        var member = team.Add(role);
        WithdrawApplications(role);
        team.ShowTo(role, isNew: true);
        Joined?.Invoke(member);
        team.Publish();
    }

    internal void Advertise(Team team) => Advertised?.Invoke(team.Captain.Role, team);

    static Enum? ChangeSite(TeamMember member, CB_TeamMemberChangeSiteReq request)
    {
        // The client must name the place he really has, so a request made from an outdated picture
        // of the team is refused.
        if (request.SrcSite != member.Site || request.DestSite is < 1 or > Team.Places)
            return TeamError.WrongSettings;
        // Anybody may move to a free place, but only the captain may take one that is held, and
        // then the two change places: from 1 to 3, the holder of 3 gets 1. The holder is moved
        // first, while member.Site still has the old value.
        if (member.Team.Members.FirstOrDefault(other => other != member && other.Site == request.DestSite) is { } holder)
        {
            if (!member.IsCaptain)
                return TeamError.NotCaptain;
            holder.Site = member.Site;
        }
        member.Site = request.DestSite;
        return null;
    }

    static Enum? ChooseSoulPartner(TeamMember member, CB_TeamSetSoulPartnerReq request)
    {
        if (member.Team.Find(request.Guid) is not { } partner || partner == member)
            return TeamError.NoSuchMember;
        // One-sided: the partner's own choice is not touched.
        member.SoulPartner = partner;
        return null;
    }

    static Enum? HandOver(Team team, CB_TeamTransforCaptainReq request)
    {
        if (team.Find(request.TargetGuid) is not { IsCaptain: false } member)
            return TeamError.NoSuchMember;
        if (!member.Role.IsOnline)
            return TeamError.Offline;
        MakeCaptain(member);
        return null;
    }

    static void MakeCaptain(TeamMember member)
    {
        member.Team.Captain = member;
        // A captain can be neither follower nor prepared, and Follow and Prepare refuse him, so he
        // could not clear these flags himself.
        member.IsFollowing = member.IsPrepared = false;
    }

    /// <summary>A team whose captain is gone or offline is led by who has been in it longest: a player who is here, if there is one.</summary>
    static void ReplaceAbsentCaptain(Team team)
    {
        // A captain who is offline but still a member keeps his post if no other member has a
        // Player. One who has left must be replaced, if need be by an offline player, and by one
        // of the server's own only when nobody else remains. An empty team is left as it is.
        bool isMember = team.Members.Contains(team.Captain);
        if (isMember && team.Captain.Role.IsOnline)
            return;
        if (team.Members.FirstOrDefault(member => member.Role.Player != null) is { } player)
            MakeCaptain(player);
        else if (!isMember && team.Members.Count > 0)
            MakeCaptain(team.Members.FirstOrDefault(member => !member.Role.IsInhabitant) ?? team.Members[0]);
    }

    static Enum? Describe(Team team, CB_TeamEditDescReq request)
    {
        // The length is that of the text as sent, in UTF-16 units, before Clean works on it.
        if (request.Desc.Length > LongestDescription)
            return TeamError.TooLong;
        team.Description = PlayerText.Clean(request.Desc);
        return null;
    }

    static bool AreLevels(int lowest, int highest) => lowest >= 1 && lowest <= highest && highest <= HighestLevel;

    static void ShowOwn(Call call, CB_GetSelfTeamInfo request)
    {
        if (Team.Of(call.Role) is { } team)
            team.ShowTo(call.Role);
        else
            call.Reply(new BC_SelfTeamInfoSync());
    }

    static void OnLoggedIn(Role role)
    {
        if (Team.MemberOf(role) is not { } member)
            return;
        // This also disarms the timer from OnLoggedOut, which acts only if it finds its own time
        // here.
        member.OfflineSince = null;
        // He may take over from a captain who is offline. One who lost the captaincy while away
        // does not get it back.
        ReplaceAbsentCaptain(member.Team);
        member.Team.Publish();
    }

    static void OnEntered(Player player)
    {
        // Comes before the check for his own team, because a newcomer without one must still learn
        // of the teams of the others in the room.
        foreach (var other in player.Room!.Players.Where(other => other != player && Team.Of(other.Role!) != null))
            player.PushTo(other.Role!.Guid, MsgId.CcTeamDataSync, Team.SummaryOf(other.Role));
        if (Team.Of(player.Role!) is not { } team)
            return;
        Team.ShowSummary(player.Role!);
        team.Publish();
    }

    void Create(Call call, CB_CreateTeamReq request)
    {
        var target = Target(request.TargetId);
        Enum? refusal = Team.Of(call.Role) != null ? TeamError.InTeam
            : target == null || !AreLevels(request.LvMin, request.LvMax) ? TeamError.WrongSettings
            : request.Desc.Length > LongestDescription ? TeamError.TooLong
            : null;
        // Found runs only without a refusal, and a missing target is one, so target is not null
        // here.
        var team = refusal == null ? Found(call.Role, target!) : null;
        if (team != null)
        {
            (team.MinLevel, team.MaxLevel, team.Description) = (request.LvMin, request.LvMax, PlayerText.Clean(request.Desc));
            // Found has already published the team with levels 1 to 99, so it has to go out again
            // with the settings asked for.
            team.Publish();
        }
        call.Reply(new BC_CreateTeamResp { Ret = refusal.Ret(), Team = team?.Describe() });
    }

    /// <summary>Target 0 stands for any. Who wants to be a lord sees only gold groups; unless he asks for all teams, only those that would take him.</summary>
    void List(Call call, CB_GetTeamListReq request)
    {
        // Raised before the search, so that teams founded by a listener are already in this
        // answer.
        Listing?.Invoke();
        var found = _teams.Where(team => (request.TargetId == 0 || team.Target.UID == request.TargetId) && team.Captain.Role.IsOnline
            && (!request.WantLord || team.Group != null) && (request.AllTeam || team.Refusal(call.Role) == null));
        call.Reply(new BC_GetTeamListResp { Teams = { found.Take(MostInList).Select(team => team.DescribeForList()) } });
    }

    /// <summary>Asking again takes it back.</summary>
    Enum? Prepare(TeamMember member)
    {
        if (member.IsCaptain)
            return TeamError.IsCaptain;
        member.IsPrepared = !member.IsPrepared;
        // Raised only when he becomes ready, not when he takes it back.
        if (member.IsPrepared)
            Prepared?.Invoke(member);
        return null;
    }

    /// <summary>
    /// Changes nothing unless target and levels are both valid. A full team that asks for JoinMatch
    /// gets its other settings and simply stays out of matching, whereas SetMatching in
    /// TeamRecruiting answers TeamFull.
    /// </summary>
    Enum? ChangeSettings(Team team, CB_TeamChangeSettingsReq request)
    {
        if (Target(request.TargetId) is not { } target || !AreLevels(request.MinLevel, request.MaxLevel))
            return TeamError.WrongSettings;
        // Who was ready was so for another room.
        if (target != team.Target)
        {
            foreach (var member in team.Members)
                member.IsPrepared = false;
        }
        (team.Target, team.MinLevel, team.MaxLevel, team.IsInMatch) = (target, request.MinLevel, request.MaxLevel, request.JoinMatch && !team.IsFull);
        return null;
    }

    Enum? Kick(Team team, CB_TeamKickMemberReq request)
    {
        if (team.Find(request.Guid) is not { IsCaptain: false } member)
            return TeamError.NoSuchMember;
        member.Role.Tell(MsgId.CbTeamMemberKickoutSync, new BC_TeamMemberKickoutSync());
        return Leave(member);
    }

    Enum? Leave(TeamMember member)
    {
        var team = member.Team;
        Remove(member);
        // A team that is not standing ends with its last real player: if he leaves two of the
        // server's own behind, both are removed too and Left is raised three times. ToList is
        // needed because Remove changes Members.
        if (!team.IsStanding && team.Roles.All(role => role.IsInhabitant))
            team.Members.ToList().ForEach(Remove);
        if (team.Members.Count == 0)
            _teams.Remove(team);
        // Comes after the removals, since it judges by who is left; with nobody left it does
        // nothing.
        ReplaceAbsentCaptain(team);
        team.Publish();
        return null;
    }

    /// <summary>
    /// Only takes the member out. Finding a new captain and striking an empty team off the list are
    /// left to Leave, so a departure should go through that. Left is raised last, when the team no
    /// longer holds him.
    /// </summary>
    void Remove(TeamMember member)
    {
        member.Team.Remove(member);
        Team.ShowSummary(member.Role);
        Left?.Invoke(member);
    }

    void WithdrawApplications(Role role)
    {
        // The filter itself removes the applications, one team at a time as the loop runs, and
        // lets through only teams that had one.
        foreach (var team in _teams.Where(team => team.Applications.RemoveAll(application => application.MemberGuid == role.Guid) > 0))
            team.Publish();
    }

    void OnLoggedOut(Role role)
    {
        // Stands before the check for a team, because those who apply usually have none.
        WithdrawApplications(role);
        if (Team.MemberOf(role) is not { } member)
            return;
        // The time marks this one absence. Lost at 12:00, back at 12:02 and lost again at 12:04,
        // he is spared by the first timer at 12:05, which finds another time, and leaves at 12:09.
        var since = member.OfflineSince = Clock.Now;
        member.IsFollowing = member.IsPrepared = false;
        ReplaceAbsentCaptain(member.Team);
        member.Team.Publish();
        Clock.After(_placeKeptFor, () =>
        {
            if (Team.MemberOf(role) == member && member.OfflineSince == since)
                Leave(member);
        });
    }
}

using Oxnyl.Client;

namespace Oxnyl.Server;

/// <summary>The server's own players in teams, so that one who plays alone can try it all. They go by the same rules, after a moment's thought.</summary>
public sealed class TeamInhabitants : Feature
{
    static readonly TimeSpan _moment = TimeSpan.FromSeconds(1), _turn = TimeSpan.FromSeconds(3), _untilFirstLoot = TimeSpan.FromSeconds(20);

    readonly Teams _teams;
    readonly TeamRecruiting _recruiting;
    readonly TeamTravel _travel;
    readonly GoldGroups _groups;
    readonly HashSet<Role> _sawLoot = [];
    TimeSpan _sinceTurn;
    bool _haveTeams;

    public TeamInhabitants(GameWorld world)
        : base(world)
    {
        (_teams, _recruiting) = (World.Feature<Teams>(), World.Feature<TeamRecruiting>());
        (_travel, _groups) = (World.Feature<TeamTravel>(), World.Feature<GoldGroups>());
        _teams.Listing += FoundTeams;
        _teams.Joined += BringLoot;
        _teams.Prepared += member => AsCaptain(member.Team, () => SetOffWhenReady(member.Team));
        _teams.Advertised += (_, team) => Clock.After(_moment, () => Apply(team));
        _recruiting.Applied += (team, role) => AsCaptain(team, () => _recruiting.Decide(team, role.Guid, team.Refusal(role) == null));
        _recruiting.Invited += (team, guest) => As(guest, () => _recruiting.Answer(guest, team, true));
        _travel.Asking += ComeAlong;
        Rooms.Arriving += SitDown;
        World.Ticked += OnTicked;
    }

    Role? FreeFor(Team team) =>
        Roles.Inhabitants.FirstOrDefault(role => team.Refusal(role) == null && !team.Applications.Exists(applied => applied.MemberGuid == role.Guid));

    void As(Role role, Action act)
    {
        if (role.IsInhabitant)
            Clock.After(_moment, act);
    }

    void AsCaptain(Team team, Action act) => As(team.Captain.Role, () =>
    {
        if (team.Captain.Role.IsInhabitant && team.Members.Count > 0)
            act();
    });

    /// <summary>A team and a gold group, so that the list is not empty. Those who are left stay free for invitations.</summary>
    void FoundTeams()
    {
        if (_haveTeams || Tables.Rows<Config_CopyType>().FirstOrDefault(row => _teams.Target(row.UID) != null) is not { } target)
            return;
        _haveTeams = true;
        var free = Roles.Inhabitants.Where(role => Team.Of(role) == null).Reverse().ToList();
        if (free is not [var first, var second, var third, ..])
            return;
        _teams.Found(first, target, isStanding: true).Description = "Calm fishing, everyone is welcome";
        var group = _teams.Found(second, target, isStanding: true);
        group.Description = "We have loot to share";
        _teams.Join(group, third);
        _groups.Form(group);
    }

    /// <summary>Once for each player: bosses are rare, and he shall see the desk.</summary>
    void BringLoot(TeamMember member)
    {
        if (member is not { Role.IsInhabitant: false, Team: { IsStanding: true, Group: not null } team })
            return;
        Clock.After(_untilFirstLoot, () =>
        {
            if (Team.MemberOf(member.Role) == member && _sawLoot.Add(member.Role))
                _groups.DropLoot(team, 0);
        });
    }

    void Apply(Team team)
    {
        if (FreeFor(team) is { } role)
            _recruiting.Apply(role, team);
    }

    void SetOffWhenReady(Team team)
    {
        if (team.Members.Any(member => member.IsPrepared))
            _travel.Confirm(team.Captain, true);
    }

    void ComeAlong(Team team)
    {
        foreach (var member in team.Members.Where(member => !member.IsCaptain))
        {
            As(member.Role, () =>
            {
                if (Team.MemberOf(member.Role) == member && !member.IsCaptain)
                    _travel.Confirm(member, true);
            });
        }
    }

    /// <summary>They sit at the team's own table before the first player is shown it: a client makes one unit a frame, and would make all fish first.</summary>
    void SitDown(Player player)
    {
        if (Team.Of(player.Role!) is not { } team || player.Room!.Owner != team.Guid)
            return;
        foreach (var role in team.Roles.Where(role => role.IsInhabitant))
            World.Feature<TableGuests>().Bring(role, player.Room);
        team.Publish();
    }

    void OnTicked(TimeSpan time)
    {
        if ((_sinceTurn += time) < _turn)
            return;
        _sinceTurn = TimeSpan.Zero;
        foreach (var team in _teams.All)
        {
            if (team.IsInMatch && FreeFor(team) is { } role)
                _teams.Join(team, role);
            if (team.Group?.Desk is { Current: { } lot } desk)
                Bid(team, desk, lot);
        }
        // Players come first: only who has found none gets a team of his own, which they fill.
        foreach (var seeker in _recruiting.Seekers.Where(seeker => Clock.Now - seeker.Since >= _turn).ToList())
            _teams.Found(seeker.Role, seeker.Target).IsInMatch = true;
    }

    /// <summary>One of them bids until the lot is a third above its floor price; the others pass.</summary>
    static void Bid(Team team, BidDesk desk, Lot lot)
    {
        var bidders = team.Roles.Where(role => role.IsInhabitant && lot.Shares.ContainsKey(role) && !lot.Passed.Contains(role)).ToList();
        if (lot.IsForLords || bidders.Count == 0)
            return;
        var keen = bidders[0];
        if (lot.Leader != keen && (desk.PriceAfter(lot, 1) * 3 > lot.FloorPrice * 4L || desk.Bid(keen, lot.Guid, 1) != null))
            desk.Pass(keen, lot.Guid);
        foreach (var other in bidders.Skip(1))
            desk.Pass(other, lot.Guid);
    }
}

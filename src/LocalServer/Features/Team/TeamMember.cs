using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>A role in a team. It ends when he leaves.</summary>
public sealed class TeamMember(Team team, Role role, int site)
{
    public Team Team { get; } = team;

    public Role Role { get; } = role;

    /// <summary>His place, from 1.</summary>
    public int Site { get; set; } = site;

    public bool IsFollowing { get; set; }

    /// <summary>He comes along into the next room without being asked.</summary>
    public bool IsPrepared { get; set; }

    public TeamMember? SoulPartner { get; set; }

    /// <summary>The percent of a gold group's income that he gets before the rest is shared evenly.</summary>
    public int IncomeRatio { get; set; }

    /// <summary>The bosses that the gold group has caught with him.</summary>
    public SortedSet<int> Bosses { get; } = [];

    public DateTimeOffset? OfflineSince { get; set; }

    public bool IsCaptain => Team.Captain == this;

    /// <summary>The server's own players are in one only while they sit at a table.</summary>
    public Room? Room => Role.Room ?? Role.Find<Angler>()?.Seat?.Table.Room;

    public PbTeamMemberInfo Describe() => new()
    {
        MemberGuid = Role.Guid,
        Nickname = Role.Name,
        HeroId = Role.RoleType,
        Level = Role.Level,
        FightScore = FightValues.Of(Role),
        CurSceneId = Room?.SceneId ?? -1,
        CurRoomId = Room?.Id ?? -1,
        IsFollowing = IsFollowing,
        IsOnline = Role.IsOnline,
        Site = Site,
        IsPrepared = IsPrepared,
        GroupMemberData = new() { IncomeRatio = IncomeRatio, BossProcess = { Bosses } },
        DressOnroleData = { FashionFeature.WornBy(Role) },
    };
}

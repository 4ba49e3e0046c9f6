/*
 * Holds a team's members, settings and applications, and keeps the clients up to date by
 * comparison. Callers change properties or call Add and Remove, none of which sends anything;
 * Publish then describes the team afresh, compares that with what was told last, and sends only
 * the differences. ShowTo instead sends the full state to a single role. Each role carries a
 * Membership that points back to its member, which is how the static lookups find a team from a
 * role.
 */
using Google.Protobuf;
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Up to four roles who play together. Change it, then <see cref="Publish"/>: the members learn whatever is new to them.</summary>
public sealed class Team(long guid, Config_CopyType target)
{
    /// <summary>As many as sit at a table.</summary>
    public const int Places = 4;

    readonly List<TeamMember> _members = [];

    /// <summary>What the members' clients hold.</summary>
    PbTeamInfo _told = new();
    /// <summary>
    /// Kept apart from the full record because base data and summary go out in messages of their
    /// own, each only when it differs.
    /// </summary>
    PbTeamBaseInfo _toldBase = new();
    PbTeamForPlayerInfo _toldSummary = new();

    public long Guid { get; } = guid;

    /// <summary>The room that it wants to play in.</summary>
    public Config_CopyType Target { get; set; } = target;

    public string Description { get; set; } = "";

    public int MinLevel { get; set; }

    public int MaxLevel { get; set; }

    /// <summary>It takes whoever looks for a team with its target.</summary>
    public bool IsInMatch { get; set; }

    /// <summary>The server's own players keep it up, also without anybody else.</summary>
    public bool IsStanding { get; init; }

    /// <summary>
    /// Null until the first Add. The Describe methods and Publish read it, so a team needs a member
    /// before it is shown.
    /// </summary>
    public TeamMember Captain { get; internal set; } = null!;

    /// <summary>In the order in which they came.</summary>
    public IReadOnlyList<TeamMember> Members => _members;

    public IEnumerable<Role> Roles => _members.Select(member => member.Role);

    /// <summary>
    /// Describe hands these same objects to the told record. Replace an entry instead of editing
    /// it, or Publish will compare it with itself and see no change.
    /// </summary>
    public List<PbTeamApplyInfo> Applications { get; } = [];

    /// <summary>Null until it becomes a gold group.</summary>
    public GoldGroup? Group { get; set; }

    public bool IsFull => _members.Count >= Places;

    public static Team? Of(Role role) => MemberOf(role)?.Team;

    /// <summary>
    /// Null for a role who has never joined a team or has left his last one.
    /// </summary>
    public static TeamMember? MemberOf(Role role) => role.Find<Membership>()?.Member;

    public TeamMember? Find(long roleGuid) => _members.Find(member => member.Role.Guid == roleGuid);

    /// <summary>Why the role cannot join, or none.</summary>
    public Enum? Refusal(Role role) =>
        Of(role) != null ? TeamError.InTeam
        : _members.Count == 0 ? TeamError.TeamGone
        : IsFull ? TeamError.TeamFull
        : role.Level < MinLevel || role.Level > MaxLevel ? TeamError.WrongLevel
        : FightValues.Of(role) < Group?.FightScoreLimit ? TeamError.TooWeak
        : null;

    /// <summary>Sends to the avatar of every member.</summary>
    public void Tell(MsgId id, IMessage message) => _members.ForEach(member => member.Role.Tell(id, message));

    /// <summary>Sends the whole team. Its record cannot say that it looks for members, so the base record follows.</summary>
    public void ShowTo(Role role, bool isNew = false)
    {
        // Leaves the told records alone, so the next Publish still sends its differences to this
        // role as well.
        role.Tell(MsgId.CbGetSelfTeamInfo, new BC_SelfTeamInfoSync { Team = Describe(), NewAdd = isNew });
        if (IsInMatch)
            role.Tell(MsgId.CbTeamBaseInfoSync, new BC_TeamBaseInfoSync { TeamBaseInfo = DescribeBase() });
    }

    public void Publish()
    {
        // The right side is evaluated from left to right: before takes the old record, and only
        // then is the new one stored and handed to now.
        var (before, now) = (_told, _told = Describe());
        // Judged by guid, so a member whose record merely changed is not gone. Only those still in
        // the team hear of it.
        var gone = before.Members.Where(member => Find(member.MemberGuid) == null).ToList();
        if (gone.Count > 0)
            Tell(MsgId.CbTeamMemberSync, new BC_TeamMemberSync { Analysis = 1, MemberInfo = { gone } });
        // Records compare by value, so this finds newcomers and changed members alike. One who
        // rises from level 10 to 11 is sent here but is not among the gone.
        if (now.Members.Except(before.Members).ToList() is { Count: > 0 } changed)
            Tell(MsgId.CbTeamMemberSync, new BC_TeamMemberSync { MemberInfo = { changed } });
        // Withdrawals go out before additions. An application replaced by a different one of the
        // same member is in both loops, and in the other order the client would be told last to
        // remove it.
        foreach (var application in before.Applys.Except(now.Applys))
            Tell(MsgId.CbTeamApplySync, new BC_TeamApplySync { Analysis = 1, ApplyInfo = application });
        foreach (var application in now.Applys.Except(before.Applys))
            Tell(MsgId.CbTeamApplySync, new BC_TeamApplySync { ApplyInfo = application });
        // Soul pairs have no message for a single change here; the full list goes out, also when
        // it has become empty.
        if (!now.SoulInfos.Equals(before.SoulInfos))
            Tell(MsgId.CbTeamSoulInfoSync, new BC_TeamSoulInfoSync { SoulInfos = { now.SoulInfos } });
        // On the first Publish after the group was formed there is no earlier record, so an empty
        // one stands in and whatever differs from the defaults is sent.
        if (now.GroupExtendInfo is { } group)
            PublishGroup(before.GroupExtendInfo ?? new(), group);
        // Equals is called on the old record, since the receiver is evaluated before the argument
        // stores the new one. Swapping the two sides would compare the new record with itself.
        if (!_toldBase.Equals(_toldBase = DescribeBase()))
            Tell(MsgId.CbTeamBaseInfoSync, new BC_TeamBaseInfoSync { TeamBaseInfo = _toldBase });
        if (!_toldSummary.Equals(_toldSummary = Summary()))
            _members.ForEach(member => ShowSummary(member.Role));
    }

    /// <summary>Tells everybody in the role's room which team he is in, if any.</summary>
    public static void ShowSummary(Role role) => role.Room?.PushTo(role.Guid, MsgId.CcTeamDataSync, SummaryOf(role));

    /// <summary>
    /// For a role without a team TeamData stays null, which is how a room learns that he has left.
    /// </summary>
    public static CC_TeamDataSync SummaryOf(Role role) => new() { TeamData = Of(role)?.Summary() };

    public PbTeamInfo Describe() => new()
    {
        TeamGuid = Guid,
        TargetId = Target.UID,
        Desc = Description,
        LvMin = MinLevel,
        LvMax = MaxLevel,
        IsGroup = Group != null,
        CaptainGuid = Captain.Role.Guid,
        Members = { _members.Select(member => member.Describe()) },
        Applys = { Applications },
        SoulInfos = { SoulPairs() },
        GroupExtendInfo = Group?.Describe(),
    };

    /// <summary>
    /// A shorter record for lists of teams: applicants appear only by guid, and the boss progress
    /// shown is the captain's.
    /// </summary>
    public PbSimpleTeamInfo DescribeForList() => new()
    {
        TeamGuid = Guid,
        TargetId = Target.UID,
        Desc = Description,
        LvMin = MinLevel,
        LvMax = MaxLevel,
        IsGroup = Group != null,
        CaptainGuid = Captain.Role.Guid,
        Members =
        {
            _members.Select(member => new PbSimpleTeamMemberInfo
            {
                MemberGuid = member.Role.Guid,
                Nickname = member.Role.Name,
                HeroId = member.Role.RoleType,
                Level = member.Role.Level,
                FightScore = FightValues.Of(member.Role),
                Site = member.Site,
            }),
        },
        ApplyGuids = { Applications.Select(application => application.MemberGuid) },
        BossProcess = { Captain.Bosses },
    };

    /// <summary>The first to come is the captain.</summary>
    internal TeamMember Add(Role role)
    {
        // Takes the lowest free site: with 1 and 3 taken it is 2. In a full team First finds none
        // and throws, so ask Refusal or IsFull before.
        var member = new TeamMember(this, role, Enumerable.Range(1, Places).First(site => !_members.Exists(other => other.Site == site)));
        // Sets both directions at once, the role's Membership and the team's list; Remove must
        // undo both.
        _members.Add(role.Of<Membership>().Member = member);
        Captain ??= member;
        // Can only switch the match off, when the last place is taken. A member who leaves later
        // does not switch it on again.
        IsInMatch &= !IsFull;
        return member;
    }

    /// <summary>
    /// Does not choose a new captain: if the captain goes, the caller has to set Captain before the
    /// next Publish, or the records keep naming him.
    /// </summary>
    internal void Remove(TeamMember member)
    {
        _members.Remove(member);
        member.Role.Of<Membership>().Member = null;
        // Without this, SoulPairs would go on reporting pairs with somebody who is no longer in
        // the team.
        foreach (var other in _members.Where(other => other.SoulPartner == member))
            other.SoulPartner = null;
    }

    void PublishGroup(PbGroupExtendInfo before, PbGroupExtendInfo now)
    {
        // Picks out the settings alone, so that a new deposit or bid does not send them again. Bid
        // items are not compared here at all; the desk sends those itself.
        static CB_GroupCaptainSetSync Settings(PbGroupExtendInfo group) => new()
        {
            FightScoreLimit = group.FightScoreLimit,
            IncomeAllocDefault = group.IncomeAllocDefault,
            PurplePriceLimit = group.PurplePriceLimit,
            OrangePriceLimit = group.OrangePriceLimit,
            LordCount = group.LordCount,
        };

        if (!Settings(now).Equals(Settings(before)))
            Tell(MsgId.CbGroupCaptainSetSync, Settings(now));
        if (!now.DepositeList.Equals(before.DepositeList))
            Tell(MsgId.CbGroupDeppositeSync, new BC_GroupDepositeInfoSync { DepositeList = { now.DepositeList } });
    }

    /// <summary>
    /// A pair is listed from the side of the member whose SoulPartner is set; he is the Sponsor,
    /// and the one he points to is the Reciver.
    /// </summary>
    IEnumerable<PbTeamSoulUnitInfo> SoulPairs() => _members.Where(member => member.SoulPartner != null)
        .Select(member => new PbTeamSoulUnitInfo { Sponsor = member.Role.Guid, Reciver = member.SoulPartner!.Role.Guid });

    PbTeamBaseInfo DescribeBase() => new()
    {
        TeamGuid = Guid,
        TargetId = Target.UID,
        Desc = Description,
        LvMin = MinLevel,
        LvMax = MaxLevel,
        IsGroup = Group != null,
        CaptainGuid = Captain.Role.Guid,
        IsInmatch = IsInMatch,
    };

    /// <summary>
    /// The average level is rounded down: 10, 11 and 13 make 34, and 34 / 3 gives 11. The Max keeps
    /// an empty team from dividing by 0.
    /// </summary>
    PbTeamForPlayerInfo Summary() => new()
    {
        Guid = Guid,
        CaptainGuid = Captain.Role.Guid,
        IsGroup = Group != null,
        TeamMates = { Roles.Select(role => role.Guid) },
        SoulMates = { SoulPairs() },
        AvgLv = Roles.Sum(role => role.Level) / Math.Max(1, _members.Count),
    };

    sealed class Membership
    {
        public TeamMember? Member { get; set; }
    }
}

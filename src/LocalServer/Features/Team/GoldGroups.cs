/*
 * Connects gold groups to the world: it routes the members' requests to their group and its desk,
 * and puts loot on the desk when a boss falls. OnGroup finds the member's group before a rule
 * runs, and the rule returns null or the reason for its refusal. Boss deeds go through OnDone and
 * DropLoot to the desk, while each tick lets the desks end lots whose time is up. Joining, leaving
 * and logging in keep clients and deposits in step with the team.
 */
using Google.Protobuf;
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Teams that sell what their bosses leave among themselves.</summary>
public sealed class GoldGroups : TeamFeature
{
    const int LootRow = 320001;

    public GoldGroups(GameWorld world)
        : base(world)
    {
        var teams = World.Feature<Teams>();
        OnCaptain<CB_TeamChangeToGroupReq>(MsgId.CbTeamChangeNormalToGroup, (team, _) => Form(team));
        OnGroup<CB_TeamGroupCaptainSetReq>(MsgId.CbGroupCaptainSet, ChangeSettings);
        OnGroup<CB_GroupIncomeRatioSetReq>(MsgId.CbGroupSetIncomeRatio, SetRatio);
        OnGroup<CB_GroupBossSelectDepositeReq>(MsgId.CbGroupBossSelectDeposite, Deposit);
        // Two sets of messages reach the same desk. This one names only the lot, which the desk
        // checks itself; the two below also name the desk, and another desk's id is refused first.
        OnGroup<CB_GroupItemBidReq>(MsgId.CbGroupBidItemReq, (member, group, request) =>
            request.Giveup ? group.Desk.Pass(member.Role, request.ItemGuid) : group.Desk.Bid(member.Role, request.ItemGuid, request.AddPriceCount));
        OnGroup<CB_BidItemReq>(MsgId.CbBidItemGivePrice, (member, group, request) =>
            request.BidDeskId == group.Desk.Id ? group.Desk.Bid(member.Role, request.ItemGuid, request.HandCount) : TeamError.NotOnDesk);
        OnGroup<CB_BidItemGiveUpReq>(MsgId.CbBidItemGiveUp, (member, group, request) =>
            request.BidDeskId == group.Desk.Id ? group.Desk.Pass(member.Role, request.ItemGuid) : TeamError.NotOnDesk);
        // Whichever is asked for, nobody sees another desk than his own.
        Base.On<CB_GetBidDeskInfo>(MsgId.BcGetBidDeskInfo, (call, _) => call.Reply(Team.Of(call.Role)?.Group?.Desk.Describe() ?? new()));
        teams.Joined += member => ShowDesk(member.Role);
        teams.Left += OnLeft;
        Roles.LoggedIn += ShowDesk;
        World.Done += OnDone;
        // Time alone can end a lot, without any message coming in, so the desks must be looked at
        // every tick.
        World.Ticked += _ =>
        {
            foreach (var team in teams.All)
                team.Group?.Desk.Check();
        };
    }

    Config_DropUnit.ClassDropItemList.ClassDropItem[] Loot => Tables.Row<Config_DropUnit>(LootRow)!.DropItemList.DropItem;

    public Enum? Form(Team team)
    {
        // A second group would replace the first together with its deposits and the lots on its
        // desk.
        if (team.Group != null)
            return TeamError.IsGroup;
        team.Group = new GoldGroup(World, team);
        team.Publish();
        foreach (var member in team.Members.Where(member => !member.IsCaptain))
            member.Role.Tell(MsgId.CbTeamSpecialDataChange, new BC_TeamSpecialDataChangeSync { Type = ZqTeamSpecialDataType.IsGroup });
        return null;
    }

    /// <summary>
    /// Each item is rolled for on its own, so one boss may leave several or none. A Prob of 25 hits
    /// on rolls 0 to 24 out of 0 to 99. The sequence is lazy and rolls anew whenever it is walked,
    /// so Offer must go through it just once.
    /// </summary>
    public void DropLoot(Team? team, int bossId) =>
        team?.Group?.Desk.Offer(bossId, Loot.Where(drop => World.Chance.Next(100) < drop.Prob).Select(drop => new Goods(drop.ItemId, drop.Count)));

    static Enum? ChangeSettings(TeamMember member, GoldGroup group, CB_TeamGroupCaptainSetReq request)
    {
        if (!member.IsCaptain)
            return TeamError.NotCaptain;
        // A LordCount of 0 is allowed and means that no deposit is taken. Lowering the count
        // leaves deposits already made in place.
        if (request.FightScoreLimit < 0 || request.LordCount is < 0 or > Team.Places)
            return TeamError.WrongSettings;
        (group.FightScoreLimit, group.SharesEvenly, group.LordCount) = (request.FightScoreLimit, request.IncomeAllocDefault, request.LordCount);
        // With all ratios at 0, the whole price is left to be divided by heads. Lots already on
        // the desk keep the percentages copied when they were offered.
        if (group.SharesEvenly)
        {
            foreach (var other in member.Team.Members)
                other.IncomeRatio = 0;
        }
        return null;
    }

    static Enum? SetRatio(TeamMember member, GoldGroup group, CB_GroupIncomeRatioSetReq request)
    {
        if (!member.IsCaptain)
            return TeamError.NotCaptain;
        if (group.SharesEvenly)
            return TeamError.SharesEven;
        if (member.Team.Find(request.MemberGuid) is not { } earner)
            return TeamError.NoSuchMember;
        if (request.Percent < 0)
            return GameError.WrongAmount;
        // The earner's present ratio is left out of the sum, as the new one replaces it. If the
        // others have 30 and 40, he may get up to 30; what stays unassigned is divided by heads.
        if (request.Percent > 100 - member.Team.Members.Where(other => other != earner).Sum(other => other.IncomeRatio))
            return TeamError.TooManyShares;
        earner.IncomeRatio = request.Percent;
        return null;
    }

    /// <summary>Nothing else tells a client which desk is his.</summary>
    static void ShowDesk(Role role)
    {
        if (Team.Of(role)?.Group is { } group)
            role.Push(MsgId.BcGetBidDeskInfo, group.Desk.Describe());
    }

    /// <summary>His deposits come back. A bid of his stands.</summary>
    static void OnLeft(TeamMember member)
    {
        if (member.Team.Group is not { } group)
            return;
        // FindAll makes a list of its own, so ReturnDeposit can remove entries from Deposits
        // during the loop.
        foreach (var (itemId, lord) in group.Deposits.FindAll(deposit => deposit.Lord == member.Role))
            group.ReturnDeposit(itemId, lord);
        member.Role.Push(MsgId.BcBidItemSync, new BC_BidItemsSync { ClearOld = true });
        // The open lot may have waited only for him, in which case it goes on now and not at the
        // next tick.
        group.Desk.Check();
    }

    /// <summary>
    /// Wraps a rule so that it runs only for a member whose team has a group; any other member gets
    /// NoGroup.
    /// </summary>
    void OnGroup<T>(MsgId id, Func<TeamMember, GoldGroup, T, Enum?> rule) where T : class, IMessage<T>, new() =>
        OnMember<T>(id, (member, request) => member.Team.Group is { } group ? rule(member, group, request) : TeamError.NoGroup);

    Enum? Deposit(TeamMember member, GoldGroup group, CB_GroupBossSelectDepositeReq request)
    {
        // An item named twice is paid for once. All items are checked before any gold is taken, so
        // one bad item refuses the whole request.
        var items = request.DepositeItems.Distinct().ToList();
        foreach (int item in items)
        {
            if (!Array.Exists(Loot, drop => drop.ItemId == item))
                return TeamError.NoSuchLoot;
            if (group.Deposits.Contains((item, member.Role)))
                return TeamError.Deposited;
            if (group.Deposits.Count(deposit => deposit.ItemId == item) >= group.LordCount)
                return TeamError.NoPlaceForLord;
        }
        // One charge covers all the items, so a role who can't pay for three becomes lord of none.
        if (group.Charge(member.Role, (long)group.Deposit * items.Count) is { } refusal)
            return refusal;
        group.Deposits.AddRange(items.Select(item => (item, member.Role)));
        return null;
    }

    void OnDone(Role role, Deed deed)
    {
        // Only bosses caught or killed by a role who is no inhabitant, in a team with a group, go
        // further.
        if (deed.Kind is not (DeedKind.Catch or DeedKind.Kill) || role.IsInhabitant || Team.Of(role) is not { Group: not null } team
            || Tables.Row<Config_MonsterBasis>(deed.Id) is not { FishType: MonsterType.Boss })
            return;
        // The whole team gets the boss noted, not just the one who brought it down.
        foreach (var member in team.Members)
            member.Bosses.Add(deed.Id);
        DropLoot(team, deed.Id);
    }
}

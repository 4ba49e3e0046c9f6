using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>
/// Where a gold group's loot is sold, one lot after the other. A bid is paid at once and given back when it is outbid; the last one is shared among the
/// members. Clients see it twice: as their desk, and as their team's bid items.
/// </summary>
public sealed class BidDesk(GameWorld world, Team team, GoldGroup group)
{
    const int MostSteps = 100;

    /// <summary>A lot's time, and what is left of it at least after a bid.</summary>
    static readonly TimeSpan _timeForLot = TimeSpan.FromSeconds(30), _timeToOutbid = TimeSpan.FromSeconds(10);

    readonly List<Lot> _lots = [];
    readonly List<PbBidRecord> _records = [];
    int _recordsTold;

    public long Id { get; } = world.NewGuid();

    public IReadOnlyList<Lot> Lots => _lots;

    /// <summary>The lot whose turn it is.</summary>
    public Lot? Current => _lots.Find(lot => lot.End != null);

    /// <summary>Puts loot on the desk. An idle desk is cleared first.</summary>
    public void Offer(int bossId, IEnumerable<Goods> loot)
    {
        if (Current == null)
        {
            _lots.Clear();
            _records.Clear();
            // Clients never drop a bid item from their team, only the team as a whole.
            foreach (var role in team.Roles)
                team.ShowTo(role);
        }
        foreach (var goods in loot)
            _lots.Add(new Lot(world.NewGuid(), goods, bossId, group.FloorPrice(goods), team.Members.ToDictionary(m => m.Role, m => m.IncomeRatio)));
        GoOn(hasNewLots: true);
    }

    /// <summary>What the price would be with so many steps; the first step is the floor price.</summary>
    public long PriceAfter(Lot lot, int steps) =>
        lot.Leader == null ? lot.FloorPrice + (steps - 1L) * group.Step(lot.FloorPrice) : lot.Price + (long)steps * group.Step(lot.FloorPrice);

    public Enum? Bid(Role role, long lotGuid, int steps)
    {
        if (Refusal(role, lotGuid) is { } refusal)
            return refusal;
        var lot = Current!;
        if (lot.IsForLords && !lot.Lords.Contains(role))
            return TeamError.OnlyLords;
        long price = PriceAfter(lot, steps);
        if (steps is < 1 or > MostSteps || price > int.MaxValue)
            return GameError.WrongAmount;
        if (group.Charge(role, price) is { } tooPoor)
            return tooPoor;
        if (lot.Leader != null)
            group.Pay(lot.Leader, lot.Price);
        (lot.Leader, lot.Price) = (role, (int)price);
        if (lot.End < world.Clock.Now + _timeToOutbid)
            lot.End = world.Clock.Now + _timeToOutbid;
        lot.Note(isFinal: false);
        Record(ZqBidRecordType.Bid, role, lot.Price);
        GoOn();
        return null;
    }

    public Enum? Pass(Role role, long lotGuid)
    {
        if (Refusal(role, lotGuid) is { } refusal)
            return refusal;
        var lot = Current!;
        lot.Passed.Add(role);
        Record(lot.Lords.Contains(role) ? ZqBidRecordType.LordGiveUp : ZqBidRecordType.GiveUp, role);
        GoOn();
        return null;
    }

    /// <summary>Ends the lot whose time is up, or on which nobody is left to bid.</summary>
    public void Check()
    {
        if (Current is { } lot && IsDue(lot))
            GoOn();
    }

    public BC_BidDeskInfoSync Describe() =>
        new() { BidDeskId = Id, BidItems = { _lots.Select(lot => lot.Describe(world.Clock.Now)) }, BidRecords = { _records } };

    Enum? Refusal(Role role, long lotGuid) =>
        Current is not { } lot || lot.Guid != lotGuid ? TeamError.NotOnDesk
        : !lot.Shares.ContainsKey(role) ? TeamError.CameLate
        : lot.Passed.Contains(role) ? TeamError.Passed
        : lot.Leader == role ? TeamError.Leading
        : null;

    bool IsDue(Lot lot) => lot.End <= world.Clock.Now || !team.Roles.Any(role =>
        lot.Shares.ContainsKey(role) && role != lot.Leader && !lot.Passed.Contains(role) && (!lot.IsForLords || lot.Lords.Contains(role)));

    void GoOn(bool hasNewLots = false)
    {
        while (_lots.Find(lot => !lot.IsOver) is { } lot)
        {
            if (lot.End == null)
                Open(lot);
            if (!IsDue(lot))
                break;
            if (lot.IsForLords && lot.Leader == null)
                OpenToAll(lot);
            else
                Settle(lot);
        }
        Publish(hasNewLots);
    }

    void Open(Lot lot)
    {
        lot.End = world.Clock.Now + _timeForLot;
        lot.Lords.AddRange(lot.Shares.Keys.Where(role => group.Deposits.Contains((lot.Goods.ItemId, role))));
        lot.IsForLords = lot.Lords.Count > 0;
        Record(ZqBidRecordType.Start, null, lot.FloorPrice);
        if (lot.IsForLords)
            Record(ZqBidRecordType.OnlyLord, null);
    }

    void OpenToAll(Lot lot)
    {
        (lot.IsForLords, lot.End) = (false, world.Clock.Now + _timeForLot);
        Record(ZqBidRecordType.NoLord, null);
    }

    void Settle(Lot lot)
    {
        (lot.End, lot.IsOver) = (null, true);
        Record(lot.Leader == null ? ZqBidRecordType.Abort : ZqBidRecordType.Gian, lot.Leader, lot.Price);
        foreach (var lord in lot.Lords.Where(lord => group.ReturnDeposit(lot.Goods.ItemId, lord)))
            Record(ZqBidRecordType.ReturnDep, lord, group.Deposit);
        if (lot.Leader == null)
            return;
        lot.Note(isFinal: true);
        world.Feature<MailFeature>().GiveOrSend(lot.Leader, "Your bid has won", lot.Goods);
        long rest = lot.Price - lot.Shares.Values.Sum(percent => (long)lot.Price * percent / 100), heads = lot.Shares.Count;
        foreach (var (role, percent) in lot.Shares)
        {
            // Divided head by head, so that no coin is left over.
            long even = rest / heads--;
            rest -= even;
            group.Pay(role, (long)lot.Price * percent / 100 + even);
        }
    }

    void Record(ZqBidRecordType type, Role? role, int price = 0) =>
        _records.Add(new PbBidRecord { Index = _records.Count, RecordType = (int)type, RoleGuid = role?.Guid ?? 0, Nick = role?.Name ?? "", Price = price });

    void Publish(bool hasNewLots)
    {
        var desk = Describe();
        foreach (var role in team.Roles)
        {
            if (hasNewLots)
            {
                role.Push(MsgId.BcGetBidDeskInfo, desk);
                continue;
            }
            role.Push(MsgId.BcBidRecordSync, new BC_BidRecordSync { BidDeskId = Id, BidRecords = { _records.Skip(_recordsTold) } });
            role.Push(MsgId.BcBidItemSync, new BC_BidItemsSync { BidDeskId = Id, BidItems = { desk.BidItems } });
        }
        _recordsTold = _records.Count;
        team.Tell(MsgId.CbGroupBidItemSync, new BC_TeamBidItemsSync { BidItems = { _lots.Select(lot => lot.DescribeForGroup(world.Clock.Now)) } });
        team.Publish();
    }
}

/*
 * Holds the settings, deposits and bid desk of one team, and does the gold side of bidding for
 * that desk. The desk calls back here for floor prices and steps, takes bids through Charge, and
 * gives gold back or shares it out through Pay. Prices and the deposit come from the constants
 * table.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>What a team has once it is a gold group. Its lords are the members who have paid a deposit on an item: they bid on it first.</summary>
public sealed class GoldGroup
{
    readonly GameWorld _world;

    public GoldGroup(GameWorld world, Team team)
    {
        _world = world;
        Desk = new BidDesk(world, team, this);
    }

    public int FightScoreLimit { get; set; }

    public bool SharesEvenly { get; set; } = true;

    /// <summary>How many may be lords of one item.</summary>
    public int LordCount { get; set; } = 2;

    /// <summary>
    /// One entry for each item and lord, so a role may be lord of several items.
    /// </summary>
    public List<(int ItemId, Role Lord)> Deposits { get; } = [];

    public BidDesk Desk { get; }

    public int Deposit => Constant(Term.Deposit);

    public int FloorPrice(Goods loot)
    {
        var item = _world.Tables.Row<Config_Props>(loot.ItemId)!;
        int least = item.Quality switch { ZqQualityType.Purple => Constant(Term.Purple), ZqQualityType.Orange => Constant(Term.Orange), _ => 1 };
        // The higher of the two unit prices times the count, but not below the quality's minimum.
        // Prices 300 and 500 for 2 pieces with a minimum of 800 give 1000. A result beyond int
        // throws instead of wrapping.
        return checked((int)Math.Max(least, Math.Max(item.SalePrice, item.BourseConfig?.DefaultPrice ?? 0) * loot.Count));
    }

    /// <summary>
    /// A percentage of the floor price, rounded down but at least 1, so that each step raises the
    /// price: 5 percent of 250 gives 12, and of 10 gives 1.
    /// </summary>
    public int Step(int floorPrice) => (int)Math.Max(1, (long)floorPrice * Constant(Term.Step) / 100);

    /// <returns>Whether he had one.</returns>
    public bool ReturnDeposit(int itemId, Role lord)
    {
        // Gold goes back only if the entry was there to remove, so a second call for the same
        // deposit pays nothing.
        if (!Deposits.Remove((itemId, lord)))
            return false;
        Pay(lord, Deposit);
        return true;
    }

    public void Pay(Role role, long gold)
    {
        // A share may come to 0, and then nothing is sent.
        if (gold > 0)
            _world.Feature<MailFeature>().GiveOrSend(role, "From your gold group", _world.Belongings.Money(ZqCurrencyType.GambleGold, gold));
    }

    /// <returns>Why not, or none.</returns>
    public Enum? Charge(Role role, long gold) => _world.Belongings.Take(role, _world.Belongings.Money(ZqCurrencyType.GambleGold, gold));

    public PbGroupExtendInfo Describe() => new()
    {
        FightScoreLimit = FightScoreLimit,
        IncomeAllocDefault = SharesEvenly,
        PurplePriceLimit = Constant(Term.Purple),
        OrangePriceLimit = Constant(Term.Orange),
        LordCount = LordCount,
        DepositeList =
        {
            Deposits.GroupBy(deposit => deposit.ItemId, deposit => deposit.Lord.Guid)
                .Select(lords => new PbGroupDepositeUnit { ItemId = lords.Key, GuidList = { lords } }),
        },
        BidItems = { Desk.Lots.Select(lot => lot.DescribeForGroup(_world.Clock.Now)) },
    };

    int Constant(Term term) => _world.Tables.Value(term);

    /// <summary>Rows of the constants.</summary>
    enum Term
    {
        Deposit = 320034,
        Step = 321034,
        Purple = 322034,
        Orange = 323034,
    }
}

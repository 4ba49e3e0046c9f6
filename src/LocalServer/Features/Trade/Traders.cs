using Oxnyl.Client;

namespace Oxnyl.Server;

/// <summary>The server's own players at the exchange market. They bring new wares every day, and buy what costs no more than usual.</summary>
public sealed class Traders : Feature
{
    /// <summary>The gold that they pay one seller in a day. Theirs never runs out, and he could grow crops for them without end.</summary>
    public const int MostADay = 30_000;

    const int Wares = 26, Treasures = 2, LargestLot = 12;

    static readonly TimeSpan _deciding = TimeSpan.FromSeconds(20);

    readonly Market _market;
    readonly Dictionary<Role, long> _paidToday = [];
    bool _haveCome;

    public Traders(GameWorld world)
        : base(world)
    {
        _market = world.Feature<Market>();
        _market.Visited += () => Stock(!_haveCome);
        World.DayChanged += () => Stock(_haveCome);
        World.DayChanged += _paidToday.Clear;
        _market.Offered += offer => Clock.After(offer.Opening - Clock.Now + _deciding, () => Consider(offer));
    }

    /// <summary>They ask more than they would pay, so that nobody grows rich by selling them their own wares.</summary>
    void Stock(bool isDue)
    {
        if (!isDue)
            return;
        _haveCome = true;
        _market.Offers.Where(offer => offer.Seller.IsInhabitant).ToList().ForEach(_market.Remove);
        var rows = Tables.Rows<Config_Props>().Where(row => row.BourseConfig is { CanSale: true }).ToArray();
        World.Chance.Shuffle(rows);
        var kinds = rows.ToLookup(row => row.BourseConfig.IsTreasure);
        foreach (var row in kinds[false].Take(Wares).Concat(kinds[true].Take(Treasures)))
        {
            var seller = Roles.Inhabitants[World.Chance.Next(Roles.Inhabitants.Count)];
            var item = World.Feature<BagFeature>().Make(row, World.Chance.Next(Math.Clamp(row.StackLimit / 8, 1, LargestLot)) + 1);
            int price = Math.Min(row.BourseConfig.DefaultPrice * World.Chance.Next(11, 17) / 10, row.BourseConfig.MaxPrice);
            _market.Add(seller, item, price, Tables.Value(TradeConstant.MostSaleHours));
        }
    }

    void Consider(Offer offer)
    {
        long paid = _paidToday.GetValueOrDefault(offer.Seller), price = (long)offer.Price * offer.Item.Count;
        if (offer.Price > offer.Item.Row.BourseConfig.DefaultPrice || paid + price > MostADay)
            return;
        foreach (var trader in Roles.Inhabitants.OrderByDescending(trader => trader.Gold))
        {
            if (_market.Buy(trader, offer.Item.Guid, offer.Item.Count) != null)
                continue;
            _paidToday[offer.Seller] = paid + price;
            return;
        }
    }
}

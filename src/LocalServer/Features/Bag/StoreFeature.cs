/*
 * Sells the rows of the store table. Purchases and exchanges both end in Buy; an exchange is one
 * piece at the first price, and only where that is in pearls. Buy settles offer, price, amount and
 * limit before Hand takes the money and gives the goods, and only then notes the purchase. The
 * notes lie in each role's Purchases, which the client gets at login and which are emptied when
 * the day changes.
 */
using System.Globalization;
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>The store, where items cost gold or gems, and its exchange, where they cost pearls. Limits hold for a day.</summary>
public sealed class StoreFeature : Feature
{
    /// <summary>
    /// SecondCurrency is the Currencyorder that picks the second price; any other number picks the
    /// first.
    /// </summary>
    const int MostAtOnce = 999, SecondCurrency = 2;

    readonly BagFeature _bags;

    public StoreFeature(GameWorld world)
        : base(world)
    {
        _bags = world.Feature<BagFeature>();
        Cell.On<CC_StoreBuyGoodsReq>(MsgId.CcStoreBuyGoods,
            (call, request) => call.ReplyResult(Buy(call.Role, request.Goodsid, request.Num, request.Currencyorder == SecondCurrency)));
        Cell.OnUnanswered<CC_ExchangeItemReq>(MsgId.CcExchangeItem, (role, request) =>
            Tables.Row<Config_Store>(request.GoodsId)?.PrimeCashType == ZqCfgCashType.Pearl ? Buy(role, request.GoodsId, 1, false) : BagError.NotOnOffer);
        Roles.LoggedIn += TellCounts;
        World.DayChanged += Restock;
    }

    Enum? Buy(Role role, int goodsId, int count, bool inSecondCurrency)
    {
        // An unknown row, one not on sale, one outside its time and one without a usable price all
        // get the same answer.
        if (Tables.Row<Config_Store>(goodsId) is not { isShopping: true } offer || !IsInTime(offer) || Price(offer, inSecondCurrency) is not { } price)
            return BagError.NotOnOffer;
        var row = Tables.Row<Config_Props>(offer.UIDProp)!;
        // Guns are sold singly, and the next check refuses one that the role already has.
        if (count <= 0 || count > (Gear.IsGun(row) ? 1 : MostAtOnce))
            return GameError.WrongAmount;
        if (Gear.IsGun(row) && _bags.CountOf(role, row.UID) > 0)
            return BagError.AlreadyOwned;
        // The total with this purchase included: with a limit of 5 and 3 bought, 2 more pass and 3
        // more are refused.
        int bought = role.Of<Purchases>().GetValueOrDefault(goodsId) + count;
        if (offer.isLimitCount && bought > offer.LimitCount)
            return BagError.SoldOut;
        // Payment comes before the count is stored, so a refused purchase uses up nothing of the
        // limit.
        if (Hand(role, price with { Count = price.Count * count }, row, count, offer.isBind) is { } refusal)
            return refusal;
        if (offer.isLimitCount)
        {
            role.Of<Purchases>()[goodsId] = bought;
            role.Tell(MsgId.CcStoreLimitCountChange, new CC_StoreLimitCountChangeSync { Limitdata = new() { Goodsid = goodsId, Count = bought } });
        }
        BagFeature.ShowGains(role, new Goods(row.UID, count));
        World.Report(role, new Deed(DeedKind.Buy, count, row.UID));
        return null;
    }

    Enum? Hand(Role role, Goods price, Config_Props row, int count, bool isBound)
    {
        if (!isBound)
            return Belongings.Exchange(role, [price], [new Goods(row.UID, count)]);
        // Room is checked before the money is taken, because nothing below gives it back. The item
        // with id 0 serves only for this question.
        if (!_bags.HasRoom(role, new Item(0, row, count) { IsBound = true }))
            return GameError.BagFull;
        if (Belongings.Take(role, price) is { } refusal)
            return refusal;
        // Each piece of equipment has qualities of its own.
        for (int each = Gear.IsWorn(row) ? 1 : count; count > 0; count -= each)
            _bags.Put(role, _bags.Make(row, each, isBound));
        return null;
    }

    /// <summary>Of one; a discount says how many percent are left to pay.</summary>
    Goods? Price(Config_Store offer, bool inSecondCurrency)
    {
        var (cash, price) = inSecondCurrency ? (offer.SecondCashType, offer.SecondPrice) : (offer.PrimeCashType, offer.PrimePrice);
        // The tables' currencies and the sub-kinds of their items have the same names.
        var money = Tables.Rows<Config_Props>().FirstOrDefault(row => row.ItemType == ZqMaterialMajorType.Currency && $"{row.ItemSmall}" == $"{cash}");
        // As a long it makes the product below a long too, so that a high price does not overflow.
        long percent = offer.isDiscount ? offer.DiscountValue : 100;
        // Rounds up, so a discount never makes a price above zero free: 99 at 50 percent is 49.5
        // and costs 50. Null means that the offer has no price in this currency, which Buy
        // refuses.
        return cash == ZqCfgCashType.None || money == null ? null : new Goods(money.UID, (price * percent + 99) / 100);
    }

    /// <summary>
    /// The start belongs to the period, the end does not.
    /// </summary>
    bool IsInTime(Config_Store offer) =>
        !offer.isTimeLimit || (Time(offer.TimeLimitConfig.TimeLimitStart) <= Clock.Now && Clock.Now < Time(offer.TimeLimitConfig.TimeLimitEnd));

    /// <summary>
    /// A text without an offset is read as UTC.
    /// </summary>
    static DateTimeOffset Time(string text) => DateTimeOffset.Parse(text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal);

    void Restock()
    {
        // Roles without purchases are passed over, so only those whose counts change are told.
        foreach (var role in Roles.All.Where(role => role.Find<Purchases>()?.Count > 0))
        {
            role.Of<Purchases>().Clear();
            TellCounts(role);
        }
    }

    static void TellCounts(Role role) => role.Tell(MsgId.CcStoreLimitCountSendAll, new CC_StoreLimitCountSendAllSync
    {
        AllLimitdata = { role.Of<Purchases>().Select(bought => new PbStoreLimitCountInfo { Goodsid = bought.Key, Count = bought.Value }) },
    });

    /// <summary>Today's purchases of limited goods, by their row.</summary>
    sealed class Purchases : Dictionary<int, int>;
}

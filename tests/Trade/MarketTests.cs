/*
 * Tests the market, where players put up goods for a price and a number of hours and others buy
 * them in whole or in part. Sell puts up goods of Ann's and returns the guid of the offer, which
 * Buy and the requests to follow or take back then name. The results are read from bags, purses,
 * stall lists and Gains. The last two tests let time pass so that the server's own traders come
 * and buy.
 */
using Oxnyl.Server;
using Oxnyl.Tests.Bags;
using Q7GameMessage;
using Xunit;
using static Oxnyl.Tests.Bags.Things;
using static Q7GameMessage.MsgId;

namespace Oxnyl.Tests.Trade;

public sealed class MarketTests : TradeRules
{
    [Fact]
    public void Goods_and_gold_change_hands_and_two_buyers_get_the_last_piece_once()
    {
        using var cyd = new Owner(Server, "cyd");
        long offer = Sell(Ann[Coral], 10, 60);
        // Bob's look at the list comes before the sale on purpose: the change in number that he is
        // sent below concerns goods he has just seen.
        Assert.Contains(OnSale(Bob, Coral).ItemData, entry => entry.ItemData.Itemguid == offer);
        Done(cyd, CbBourseBuyItem, Buy(offer, 9));
        Assert.Equal(1, Bob.Client.Settle().One<BC_BourseItemNumChangeSync>(BcBourseItemNumChangeSync).Count);

        // Call does not wait for an answer, so both requests for the last piece are under way
        // together. Either buyer may win; the test asks for exactly one refusal between them.
        Bob.Client.Call(CbBourseBuyItem, Buy(offer, 1));
        cyd.Client.Call(CbBourseBuyItem, Buy(offer, 1));
        Assert.Equal([TradeError.Gone.Ret()], [.. Bob.Client.Settle().Errors, .. cyd.Client.Settle().Errors]);
        var sales = Get<CB_BourseGetSelfDealRecordSync>(Ann, CbBourseGetSelfDealRecord, new CB_BourseGetSelfDealRecordReq());
        Assert.Equal((600, 2), (sales.TotalSaleCurrency, sales.RecordData.Count));
        // Each of the three starts with 12 pieces. Ann keeps 12 - 10 = 2, and the buyers have 12 +
        // 12 + 10 = 34 together.
        Assert.Equal((2, 34), (Ann.Count(Coral), Bob.Count(Coral) + cyd.Count(Coral)));
        // The seller gets the full 10 x 60 = 600 and the buyers lose the same, so no gold appears
        // or is lost on the way.
        Assert.Equal((FirstGold + 600, 2 * FirstGold - 600), (Ann.Avatar.GambleGold, Bob.Avatar.GambleGold + cyd.Avatar.GambleGold));
    }

    [Fact]
    public void What_cannot_be_is_refused_and_changes_nothing()
    {
        // Gives Ann a bound tonic, which must be refused for the market even at a fitting price.
        Ann.OnServer((world, role) => world.Feature<BagFeature>().Put(role, world.Feature<BagFeature>().Make(world.Tables.Row<Client.Config_Props>(Tonic)!, 1, isBound: true)));
        Ann.Client.Settle();
        // The numbers stand just outside the limits: 13 of 12 pieces, a price of 19 or 501 for
        // coral, and 0 or 49 hours.
        foreach (var (why, guid, count, price, hours) in (ReadOnlySpan<(Enum, long, int, int, int)>)[
            (GameError.NoSuchItem, Bob[Coral], 1, 50, 1), (TradeError.NotForMarket, Ann[Popper], 1, 50, 1), (TradeError.NotForMarket, Ann[Tonic], 1, 750, 1),
            (GameError.WrongAmount, Ann[Coral], 0, 50, 1), (GameError.WrongAmount, Ann[Coral], -1, 50, 1), (GameError.WrongAmount, Ann[Coral], 13, 50, 1),
            (GameError.WrongAmount, Ann[Coral], int.MaxValue, 50, 1), (TradeError.WrongPrice, Ann[Coral], 1, 19, 1), (TradeError.WrongPrice, Ann[Coral], 1, 501, 1),
            (TradeError.WrongHours, Ann[Coral], 1, 50, 0), (TradeError.WrongHours, Ann[Coral], 1, 50, 49)])
            Refused(why, Ann, CbBoursePutawayItem, new CB_BoursePutawayItemReq { ItemGuid = guid, ItemCount = count, ItemPerPrice = price, SaleHour = hours });

        long charms = Sell(Ann[LockCharm], 2, 12_000), cutlass = Sell(Ann[Cutlass], 1, 600);
        Refused(TradeError.OwnOffer, Ann, CbBourseBuyItem, Buy(charms, 1));
        Refused(GameError.WrongAmount, Bob, CbBourseBuyItem, Buy(charms, -1));
        // Three would also cost 36,000, more than Bob has, so this shows that the number left is
        // checked before the gold. The next line asks for two, which are there but cost 24,000.
        Refused(TradeError.FewerLeft, Bob, CbBourseBuyItem, Buy(charms, 3));
        Refused(GameError.NotEnoughGold, Bob, CbBourseBuyItem, Buy(charms, 2));
        Refused(TradeError.Gone, Bob, CbBourseGetBackItem, new CB_BourseGetBackItemReq { ItemGuid = charms });
        Ann.FillBag();
        Bob.FillBag();
        Refused(GameError.BagFull, Bob, CbBourseBuyItem, Buy(cutlass, 1));
        Refused(GameError.BagFull, Ann, CbBourseGetBackItem, new CB_BourseGetBackItemReq { ItemGuid = cutlass });

        // With charms and cutlass still on offer, these two fill the fourth and last place of the
        // stall. The next offer fails until a new place is bought with gems.
        Sell(Ann[Coral], 1, 60);
        Sell(Ann[Coral], 1, 60);
        Refused(TradeError.StallFull, Ann, CbBoursePutawayItem, new CB_BoursePutawayItemReq { ItemGuid = Ann[Coral], ItemCount = 1, ItemPerPrice = 60, SaleHour = 1 });
        Done(Ann, CbBourseActiveNewStall, new CB_BourseActiveNewStallReq());
        Sell(Ann[Coral], 1, 60);
        Assert.Equal(30, Ann.Avatar.GambleGem);
    }

    [Fact]
    public void A_treasure_is_shown_then_sold_then_only_taken_back()
    {
        Ann.Give(Trident);
        long offer = Sell(Ann[Trident], 1, 6000);
        Done(Bob, CbBourseAddItemAttent, new CB_BourseAddItemAttentReq { ItemGuid = offer });
        Refused(TradeError.AlreadyFollowed, Bob, CbBourseAddItemAttent, new CB_BourseAddItemAttentReq { ItemGuid = offer });
        Refused(TradeError.NotOnSaleYet, Bob, CbBourseBuyItem, Buy(offer, 1));
        Assert.Equal((1, 0), Followed());
        // A treasure can be followed but not bought for its first ten minutes. Then it moves from
        // the list of coming goods to that of goods on sale, and after the hour it is in neither.
        Pass(TimeSpan.FromMinutes(10));
        Assert.Equal((0, 1), Followed());
        Pass(TimeSpan.FromHours(1));
        Assert.Equal((0, 0), Followed());
        Refused(TradeError.Gone, Bob, CbBourseBuyItem, Buy(offer, 1));
        Done(Ann, CbBourseGetBackItem, new CB_BourseGetBackItemReq { ItemGuid = offer });
        Refused(TradeError.Gone, Ann, CbBourseGetBackItem, new CB_BourseGetBackItemReq { ItemGuid = offer });
        Assert.Equal(1, Ann.Count(Trident));

        (int Coming, int OnSale) Followed() => (
            Get<BC_BourseItemListResp>(Bob, CbBourseGetPublicAttentItem, new CB_BourseGetPublicAttentItemReq()).ItemData.Count,
            Get<BC_BourseItemListResp>(Bob, CbBourseGetOnSaleAttentItem, new CB_BourseGetOnSaleAttentItemReq()).ItemData.Count);
    }

    [Fact]
    public void Traders_fill_the_pages_and_buy_only_at_the_usual_price()
    {
        // Pages count from 0, and a number out of range is moved to the nearest page: -3 becomes
        // 0, and the highest int becomes 2, the last of three.
        var first = OnSale(Ann, 0, ZqBourseItemSortType.PriceDec, page: -3);
        var last = OnSale(Ann, 0, ZqBourseItemSortType.PriceDec, page: int.MaxValue);
        Assert.Equal((0, 2, 3), (first.PageIndex, last.PageIndex, last.TotalPageNum));
        var prices = first.ItemData.Concat(last.ItemData).Select(entry => entry.PerPrice).ToList();
        // The first and the last page together must still fall in price, which shows that the
        // goods are sorted before they are cut into pages.
        Assert.Equal(prices.OrderDescending(), prices);

        Sell(Ann[Coral], 3, 50);
        Sell(Ann[Coral], 3, 51);
        Pass(TimeSpan.FromSeconds(30));
        // The three at 50 are sold for 150. At 51, one above the usual price, the traders leave
        // them.
        Assert.Equal((150, 0), Gains());
    }

    [Fact]
    public void Traders_buy_only_so_much_of_one_seller_in_a_day()
    {
        // A lot of this size at 50 a piece costs the whole daily limit, provided that MostADay can
        // be divided by 50.
        const int Count = Traders.MostADay / 50;
        // Hours to wait, and how many full limits Ann has earned by then. The second lot meets a
        // spent limit and runs out after its hour, so it cannot be bought on the next day.
        foreach (var (wait, sum) in new[] { (0, 1), (0, 1), (24, 2) })
        {
            Pass(TimeSpan.FromHours(wait));
            Ann.Give(Coral, Count);
            Sell(Ann[Coral], Count, 50);
            Pass(TimeSpan.FromSeconds(30));
            Assert.Equal((sum * Traders.MostADay, 0), Gains());
        }

        // What a lot costs counts, too.
        Pass(TimeSpan.FromHours(24));
        Ann.Give(Coral, Count + 1);
        Sell(Ann[Coral], 1, 50);
        Pass(TimeSpan.FromSeconds(30));
        Sell(Ann[Coral], Count, 50);
        Pass(TimeSpan.FromSeconds(30));
        // The single piece for 50 was bought, but the large lot would have brought the day to
        // MostADay + 50 and stays unsold.
        Assert.Equal((2 * Traders.MostADay + 50, 0), Gains());
    }

    static CB_BourseBuyItemReq Buy(long guid, int count) => new() { ItemGuid = guid, ItemCount = count };

    static BC_BourseItemListResp OnSale(Owner owner, int id, ZqBourseItemSortType sort = default, int page = 0) =>
        Get<BC_BourseItemListResp>(owner, CbBourseGetOnSaleItem, new CB_BourseGetOnSaleItemReq { ItemId = id, SortType = sort, PageIndex = page });

    /// <summary>Ann offers it for an hour.</summary>
    long Sell(long guid, int count, int price)
    {
        Done(Ann, CbBoursePutawayItem, new CB_BoursePutawayItemReq { ItemGuid = guid, ItemCount = count, ItemPerPrice = price, SaleHour = 1 });
        return Get<CB_BourseGetSelfStallInfoSync>(Ann, CbBourseGetSelfStallInfo, new CB_BourseGetSelfStallInfoReq()).StallItem[^1].ItemData.Itemguid;
    }
}

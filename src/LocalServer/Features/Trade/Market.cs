using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>The exchange market. An item on offer is in nobody's bag; the buyer's gold goes to the seller at once, and whole.</summary>
public sealed class Market : Feature
{
    const int MostToCompare = 3, MostKinds = 500;

    readonly BagFeature _bags;
    readonly List<Offer> _offers = [];

    public Market(GameWorld world)
        : base(world)
    {
        _bags = world.Feature<BagFeature>();
        Base.OnUnanswered<CB_BoursePutawayItemReq>(MsgId.CbBoursePutawayItem, PutOnSale);
        Base.OnUnanswered<CB_BourseGetBackItemReq>(MsgId.CbBourseGetBackItem, (role, m) => TakeBack(role, m.ItemGuid));
        Base.OnUnanswered<CB_BourseBuyItemReq>(MsgId.CbBourseBuyItem, (role, m) => Buy(role, m.ItemGuid, m.ItemCount));
        Base.On<CB_BourseActiveNewStallReq>(MsgId.CbBourseActiveNewStall,
            (call, _) => call.Reply(new CB_BourseActiveNewStallResp { Ret = AddStall(call.Role).Ret(), StallNum = StallsOf(call.Role) }));
        Base.On<CB_BourseGetSelfStallInfoReq>(MsgId.CbBourseGetSelfStallInfo, (call, _) => ShowStall(call));
        Base.On<CB_BourseGetSelfDealRecordReq>(MsgId.CbBourseGetSelfDealRecord, (call, _) => call.Reply(new CB_BourseGetSelfDealRecordSync
        {
            TotalSaleCurrency = (int)Math.Min(call.Role.Of<Stall>().Earned, int.MaxValue),
            RecordData = { call.Role.Of<Stall>().Sales.All },
        }));
        Base.On<CB_BourseAddItemAttentReq>(MsgId.CbBourseAddItemAttent,
            (call, m) => call.Reply(new CB_BourseAddItemAttentResp { Ret = Follow(call.Role, m.ItemGuid).Ret(), ItemGuid = m.ItemGuid }));
        Base.On<CB_BourseCancelItemAttentReq>(MsgId.CbBourseCancelItemAttent, (call, m) => call.Reply(new CB_BourseCancelItemAttentResp
        {
            Ret = Find(m.ItemGuid)?.Followers.Remove(call.Role) == true ? 0 : TradeError.NotFollowed.Ret(),
            ItemGuid = m.ItemGuid,
        }));
        Base.On<CB_BourseGetOnSaleItemReq>(MsgId.CbBourseGetOnSaleItem, (call, m) =>
            List(call, new() { ItemId = m.ItemId, SortType = m.SortType }, Sorted(OnSale(m.ItemId), m.SortType).Page(m.PageIndex)));
        Base.On<CB_BourseGetPublicItemReq>(MsgId.CbBourseGetPublicItem, (call, m) =>
            List(call, new() { PageType = ZqBourseItemPageType.Public }, In(ZqBourseItemState.Public).OrderBy(offer => offer.Opening).Page(m.PageIndex)));
        Base.On<CB_BourseGetOnSaleAttentItemReq>(MsgId.CbBourseGetOnSaleAttentItem,
            (call, _) => ListFollowed(call, ZqBourseItemPageType.OnSaleAttent, ZqBourseItemState.OnSale));
        Base.On<CB_BourseGetPublicAttentItemReq>(MsgId.CbBourseGetPublicAttentItem,
            (call, _) => ListFollowed(call, ZqBourseItemPageType.PublicAttent, ZqBourseItemState.Public));
        Base.On<CB_BourseGetPartOnSaleItemByUidReq>(MsgId.CbBourseGetPartOnSaleItemByUid, Compare);
        Base.On<CB_GetBourseItemSellCountReq>(MsgId.CbGetBourseItemSellCount, Count);
    }

    /// <summary>Somebody is about to look at the offers.</summary>
    public event Action? Visited;

    /// <summary>A player has put something on sale.</summary>
    public event Action<Offer>? Offered;

    /// <summary>The oldest first.</summary>
    public IReadOnlyList<Offer> Offers => _offers;

    /// <summary>Puts an item that belongs to nobody at a role's stall. Treasures are shown for a while first, so that all have their chance.</summary>
    public Offer Add(Role seller, Item item, int price, int hours)
    {
        var opening = Clock.Now.AddMinutes(item.Row.BourseConfig.IsTreasure ? Tables.Value(TradeConstant.ShowMinutes) : 0);
        _offers.Add(new Offer(seller, item, price, Clock.Now, opening, opening.AddHours(hours)));
        return _offers[^1];
    }

    /// <summary>Its item belongs to the caller then.</summary>
    public void Remove(Offer offer)
    {
        _offers.Remove(offer);
        TellLeft(offer, 0);
    }

    public Enum? Buy(Role buyer, long guid, int count)
    {
        if (Find(guid) is not { } offer || offer.StateAt(Clock.Now) == ZqBourseItemState.OutDate)
            return TradeError.Gone;
        if (offer.Seller == buyer)
            return TradeError.OwnOffer;
        if (offer.StateAt(Clock.Now) == ZqBourseItemState.Public)
            return TradeError.NotOnSaleYet;
        if (count <= 0)
            return GameError.WrongAmount;
        if (count > offer.Item.Count)
            return TradeError.FewerLeft;
        if (!_bags.HasRoom(buyer, offer.Item, count))
            return GameError.BagFull;
        var price = Gold((long)offer.Price * count);
        if ((Belongings.Check(offer.Seller, [], [price]) ?? Belongings.Take(buyer, price)) is { } refusal)
            return refusal;
        Belongings.Give(offer.Seller, price);
        _bags.Put(buyer, _bags.Split(offer.Item, count));
        offer.Seller.Of<Stall>().Earned += price.Count;
        offer.Seller.Of<Stall>().Sales.Add(new() { ItemId = offer.Item.Id, Count = count, TotalPrice = (int)price.Count, SaleTime = Clock.Seconds });
        if (offer.Item.Count == 0)
            _offers.Remove(offer);
        TellLeft(offer, offer.Item.Count);
        BagFeature.ShowGains(buyer, new Goods(offer.Item.Id, count));
        return null;
    }

    /// <summary>Among equal prices the newest comes first.</summary>
    static IEnumerable<Offer> Sorted(IEnumerable<Offer> offers, ZqBourseItemSortType sort) => offers.Reverse().OrderBy(offer => sort switch
    {
        ZqBourseItemSortType.PriceInc => offer.Price,
        ZqBourseItemSortType.PriceDec => -offer.Price,
        _ => 0,
    });

    Offer? Find(long guid) => _offers.Find(offer => offer.Item.Guid == guid);

    List<Offer> Of(Role seller) => _offers.FindAll(offer => offer.Seller == seller);

    List<Offer> In(ZqBourseItemState state)
    {
        Visited?.Invoke();
        return _offers.FindAll(offer => offer.StateAt(Clock.Now) == state);
    }

    /// <param name="itemId">0 for all kinds.</param>
    List<Offer> OnSale(int itemId) => In(ZqBourseItemState.OnSale).FindAll(offer => itemId == 0 || offer.Item.Id == itemId);

    int StallsOf(Role role) => Tables.Value(TradeConstant.FirstStalls) + role.Of<Stall>().Added;

    Enum? PutOnSale(Role seller, CB_BoursePutawayItemReq request)
    {
        if (_bags.Of(seller).Normal.Find(request.ItemGuid) is not { } item)
            return GameError.NoSuchItem;
        if (item.IsBound || item.Row.BourseConfig is not { CanSale: true } rules)
            return TradeError.NotForMarket;
        if (item.HasStones)
            return BagError.HasStones;
        if (request.ItemPerPrice < Math.Max(1, rules.MinPrice) || request.ItemPerPrice > rules.MaxPrice)
            return TradeError.WrongPrice;
        // The record of a sale counts with 32 bits.
        if ((long)request.ItemPerPrice * request.ItemCount > int.MaxValue)
            return GameError.WrongAmount;
        if (request.SaleHour <= 0 || request.SaleHour > Tables.Value(TradeConstant.MostSaleHours))
            return TradeError.WrongHours;
        if (Of(seller).Count >= StallsOf(seller))
            return TradeError.StallFull;
        if (_bags.TakeOut(seller, item.Guid, request.ItemCount, out var taken) is { } refusal)
            return refusal;
        var offer = Add(seller, taken, request.ItemPerPrice, request.SaleHour);
        Offered?.Invoke(offer);
        return null;
    }

    Enum? TakeBack(Role seller, long guid)
    {
        if (Find(guid) is not { } offer || offer.Seller != seller)
            return TradeError.Gone;
        if (_bags.Put(seller, offer.Item) is { } refusal)
            return refusal;
        Remove(offer);
        return null;
    }

    Enum? AddStall(Role role)
    {
        if (StallsOf(role) >= Tables.Value(TradeConstant.MostStalls))
            return TradeError.LargestStall;
        if (Belongings.Take(role, Gems(Tables.Value(TradeConstant.StallPrice))) is { } refusal)
            return refusal;
        role.Of<Stall>().Added++;
        return null;
    }

    Enum? Follow(Role role, long guid) => Find(guid) is not { } offer ? TradeError.Gone : offer.Followers.Add(role) ? null : TradeError.AlreadyFollowed;

    void ListFollowed(Call call, ZqBourseItemPageType type, ZqBourseItemState state) =>
        List(call, new() { PageType = type }, (In(state).FindAll(offer => offer.Followers.Contains(call.Role)), 0, 1));

    void List(Call call, BC_BourseItemListResp reply, (List<Offer> Entries, int Index, int Pages) page)
    {
        (call.Role.Of<Stall>().Seen, reply.PageIndex, reply.TotalPageNum) = page;
        reply.ItemData.AddRange(page.Entries.Select(offer => offer.Record(call.Role, Clock.Now)));
        call.Reply(reply);
    }

    void Compare(Call call, CB_BourseGetPartOnSaleItemByUidReq request) => call.Reply(new CB_BourseGetPartOnSaleItemByUidResp
    {
        ItemData =
        {
            OnSale(request.ItemId).Where(offer => offer.Seller != call.Role).OrderBy(offer => offer.Price).Take(MostToCompare)
                .Select(offer => offer.Record(call.Role, Clock.Now)),
        },
    });

    void Count(Call call, CB_GetBourseItemSellCountReq request)
    {
        var kinds = OnSale(0).ToLookup(offer => offer.Item.Id);
        call.Reply(new BC_GetBourseItemSellCountResp
        {
            ItemCountList = { request.ItemIds.Take(MostKinds).Select(id => new PbBourseItemSellCount { ItemId = id, SellCount = kinds[id].Count() }) },
        });
    }

    void ShowStall(Call call) => call.Reply(new CB_BourseGetSelfStallInfoSync
    {
        StallNum = StallsOf(call.Role),
        StallItem = { Of(call.Role).Select(offer => offer.Record(call.Role, Clock.Now)) },
        FirstSaleitemTime = Of(call.Role).FirstOrDefault()?.Begin.ToUnixTimeSeconds() ?? 0,
    });

    /// <summary>To all who have it on their page.</summary>
    void TellLeft(Offer offer, int count)
    {
        foreach (var role in Roles.Playing.Where(role => role.Find<Stall>()?.Seen.Contains(offer) == true))
            role.Push(MsgId.BcBourseItemNumChangeSync, new BC_BourseItemNumChangeSync { ItemGuid = offer.Item.Guid, Count = count });
    }

    sealed class Stall
    {
        public int Added { get; set; }

        public long Earned { get; set; }

        public Records<PbBourseDealRecordInfo> Sales { get; } = new();

        /// <summary>The page that he has asked for last.</summary>
        public List<Offer> Seen { get; set; } = [];
    }
}

/*
 * Sends the player's market requests and files the answers in two stores, BourseSystem for the
 * page on view and BourseStallInfo for his own stall. A reply comes back under the MsgId of its
 * request, where RegisterBourseMsg has tied it to a handler. Handlers update the store before they
 * raise the event, so listeners can read the new state. Resetting empties both stores.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The exchange market. Putting on sale, taking back and buying have no reply: the stall and the counts come as pushes.</summary>
public partial class Gate
{
    readonly BourseSystem m_BourseSys = new();
    readonly BourseStallInfo m_BourseSelfData = new();

    public BourseSystem BourseSys => m_BourseSys;

    public BourseStallInfo BourseSelfData => m_BourseSelfData;

    public void DoBoursePutawayItem(long itemGuid, int count, int perPrice, int saleHour) => BaseRPC<CB_BoursePutawayItemReq>(
        MsgId.CbBoursePutawayItem, m => (m.ItemGuid, m.ItemCount, m.ItemPerPrice, m.SaleHour) = (itemGuid, count, perPrice, saleHour));

    public void DoBourseActiveNewStall() => BaseRPC(MsgId.CbBourseActiveNewStall, BuildMsg<CB_BourseActiveNewStallReq>());

    public void DoBourseGetPublicItem(int pageIndex) => BaseRPC<CB_BourseGetPublicItemReq>(MsgId.CbBourseGetPublicItem, m => m.PageIndex = pageIndex);

    /// <summary>
    /// The sort type comes as an int and is cast without a check. The page's answer stores it, and
    /// HandleBourseItemNumChangeSync passes it back here to repeat the query.
    /// </summary>
    public void DoBourseGetOnSaleItem(int itemId, int pageIndex, int sortType) => BaseRPC<CB_BourseGetOnSaleItemReq>(
        MsgId.CbBourseGetOnSaleItem, m => (m.ItemId, m.PageIndex, m.SortType) = (itemId, pageIndex, (ZqBourseItemSortType)sortType));

    public void DoBourseGetSelfStallInfo() => BaseRPC(MsgId.CbBourseGetSelfStallInfo, BuildMsg<CB_BourseGetSelfStallInfoReq>());

    public void DoBourseGetSelfDealRecord() => BaseRPC(MsgId.CbBourseGetSelfDealRecord, BuildMsg<CB_BourseGetSelfDealRecordReq>());

    public void DoBourseAddItemAttent(long itemGuid) => BaseRPC<CB_BourseAddItemAttentReq>(MsgId.CbBourseAddItemAttent, m => m.ItemGuid = itemGuid);

    public void DoBourseCancelItemAttent(long itemGuid) => BaseRPC<CB_BourseCancelItemAttentReq>(MsgId.CbBourseCancelItemAttent, m => m.ItemGuid = itemGuid);

    public void DoBourseGetOnSaleAttentItem() => BaseRPC(MsgId.CbBourseGetOnSaleAttentItem, BuildMsg<CB_BourseGetOnSaleAttentItemReq>());

    public void DoBourseGetPublicAttentItem() => BaseRPC(MsgId.CbBourseGetPublicAttentItem, BuildMsg<CB_BourseGetPublicAttentItemReq>());

    public void DoBourseGetPartOnSaleItemByUid(int itemId) =>
        BaseRPC<CB_BourseGetPartOnSaleItemByUidReq>(MsgId.CbBourseGetPartOnSaleItemByUid, m => m.ItemId = itemId);

    public void DoBourseGetBackItem(long itemGuid) => BaseRPC<CB_BourseGetBackItemReq>(MsgId.CbBourseGetBackItem, m => m.ItemGuid = itemGuid);

    public void DoBourseBuyItem(long itemGuid, int count, int pageIndex) =>
        BaseRPC<CB_BourseBuyItemReq>(MsgId.CbBourseBuyItem, m => (m.ItemGuid, m.ItemCount, m.PageIndex) = (itemGuid, count, pageIndex));

    /// <summary>
    /// The answer replaces all counts held, so ask in one call for every kind that is needed
    /// together.
    /// </summary>
    public void DoBourseGetSellItemCount(List<int> itemIds) =>
        BaseRPC<CB_GetBourseItemSellCountReq>(MsgId.CbGetBourseItemSellCount, m => m.ItemIds.AddRange(itemIds));

    void RegisterBourseMsg()
    {
        On<CB_BourseActiveNewStallResp>(MsgId.CbBourseActiveNewStall, HandleBourseActiveNewStallResp);
        // Four queries share this handler and the single page in BourseSystem. When two are under
        // way, the answer that arrives last decides what is held.
        On<BC_BourseItemListResp>(MsgId.CbBourseGetPublicItem, HandleBourseItemListResp);
        On<BC_BourseItemListResp>(MsgId.CbBourseGetOnSaleItem, HandleBourseItemListResp);
        On<BC_BourseItemListResp>(MsgId.CbBourseGetOnSaleAttentItem, HandleBourseItemListResp);
        On<BC_BourseItemListResp>(MsgId.CbBourseGetPublicAttentItem, HandleBourseItemListResp);
        On<CB_BourseGetSelfStallInfoSync>(MsgId.CbBourseGetSelfStallInfo, HandleBourseGetSelfStallInfoSync);
        On<CB_BourseGetSelfDealRecordSync>(MsgId.CbBourseGetSelfDealRecord, HandleBourseGetSelfDealRecordSync);
        On<CB_BourseAddItemAttentResp>(MsgId.CbBourseAddItemAttent, HandleBourseAddItemAttentResp);
        On<CB_BourseCancelItemAttentResp>(MsgId.CbBourseCancelItemAttent, HandleBourseCancelItemAttentResp);
        On<CB_BourseGetPartOnSaleItemByUidResp>(MsgId.CbBourseGetPartOnSaleItemByUid, HandleBourseGetPartOnSaleItemByUidResp);
        On<BC_BourseItemNumChangeSync>(MsgId.BcBourseItemNumChangeSync, HandleBourseItemNumChangeSync);
        On<BC_GetBourseItemSellCountResp>(MsgId.CbGetBourseItemSellCount, HandleGetBourseSellItemCountResp);
        // Call this method once: a second call would subscribe both resets again.
        Resetting += m_BourseSys.Reset;
        Resetting += m_BourseSelfData.Reset;
    }

    void HandleBourseActiveNewStallResp(CB_BourseActiveNewStallResp m)
    {
        // On failure the old number stays and no event is raised.
        if (!Dbg.Succeeded(m.Ret))
            return;
        // The reply gives the new number itself, not an increase.
        m_BourseSelfData.StallNum = m.StallNum;
        Raise(EntityEventType.MyNewStallSync);
    }

    void HandleBourseItemListResp(BC_BourseItemListResp m)
    {
        // The result of the check is not used: the page is stored and announced whatever Ret says.
        Dbg.Succeeded(m.Ret);
        m_BourseSys.SetData(m);
        // Listeners get the raw records, which may include some without an item; BourseItemList
        // leaves those out.
        Raise(EntityEventType.ExchangeGoodsSyncList, m.ItemId, m.PageIndex, m.SortType, m.ItemData, m.TotalPageNum);
    }

    void HandleBourseGetSelfStallInfoSync(CB_BourseGetSelfStallInfoSync m)
    {
        m_BourseSelfData.SetStallData(m);
        Raise(EntityEventType.MyShopSync);
    }

    void HandleBourseGetSelfDealRecordSync(CB_BourseGetSelfDealRecordSync m)
    {
        m_BourseSelfData.SetDealRecordData(m);
        Raise(EntityEventType.MyShopRecordSync);
    }

    void HandleBourseAddItemAttentResp(CB_BourseAddItemAttentResp m) => FollowBourseItem(m.Ret, m.ItemGuid, true);

    void HandleBourseCancelItemAttentResp(CB_BourseCancelItemAttentResp m) => FollowBourseItem(m.Ret, m.ItemGuid, false);

    /// <summary>
    /// Common end of following and unfollowing. The flag in the event tells the two apart, and the
    /// event is raised even when the item is not on the held page.
    /// </summary>
    void FollowBourseItem(int ret, long itemGuid, bool follows)
    {
        if (!Dbg.Succeeded(ret))
            return;
        m_BourseSys.UpdateBourseItemAttent(itemGuid, follows);
        Raise(EntityEventType.ExchangeGoodsSync, follows);
    }

    void HandleBourseGetPartOnSaleItemByUidResp(CB_BourseGetPartOnSaleItemByUidResp m)
    {
        Dbg.Succeeded(m.Ret);
        // The records go straight to the listeners and are not stored, so the page on view stays
        // as it was.
        Raise(EntityEventType.OtherSellSameGoods, m.ItemData);
    }

    void HandleBourseItemNumChangeSync(BC_BourseItemNumChangeSync m)
    {
        // Written before the branches, so listeners of the event already see the new count.
        m_BourseSys.UpdateBourseItemCount(m.ItemGuid, m.Count);
        // An item with some left needs only a redraw. At 0 the page itself has changed, so the
        // same query is sent again, and its answer raises ExchangeGoodsSyncList instead. A
        // followed list is asked for without a page number. On other page types a count of 0
        // causes neither event nor request.
        if (m.Count != 0)
            Raise(EntityEventType.ExchangeGoodsSync);
        else if (m_BourseSys.PageType == ZqBourseItemPageType.OnSale)
            DoBourseGetOnSaleItem(m_BourseSys.ItemId, m_BourseSys.PageIndex, (int)m_BourseSys.SortType);
        else if (m_BourseSys.PageType == ZqBourseItemPageType.OnSaleAttent)
            DoBourseGetOnSaleAttentItem();
    }

    void HandleGetBourseSellItemCountResp(BC_GetBourseItemSellCountResp m)
    {
        if (!Dbg.Succeeded(m.Ret))
            return;
        // Cleared after the check, so a failed reply keeps the old counts. Kinds missing from a
        // good reply are gone afterwards: if 5 and 6 were held and only 6 comes, 5 has no entry.
        m_BourseSys.BourseItemSellCount.Clear();
        foreach (var kind in m.ItemCountList)
            m_BourseSys.BourseItemSellCount[kind.ItemId] = kind.SellCount;
        Raise(EntityEventType.ExchangeGoodsSellCount, m.ItemCountList);
    }
}

/*
 * Sends bag, item, store and gift requests to the cell server and applies what comes back. A Do
 * method only sends; the local models change when a reply or push reaches its handler, which
 * updates the model before it raises an event. RegisterBagMsg creates the bag and store models for
 * the player's own avatar alone, so handlers that use them allow for null. Using an item takes two
 * steps: the prepare reply stores an event id on the item, and the reply to the second step clears
 * it.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Bags, the use of items, the store and gifts. The cell server decides; its pushes bring the models up to date.</summary>
public partial class Avatar
{
    /// <summary>The requests whose reply says no more than whether they were refused.</summary>
    static readonly MsgId[] _operations =
    [
        MsgId.CcEquipBagEquipOn, MsgId.CcEquipBagEquipOff, MsgId.CcEquipStrengthen, MsgId.CcEquipRefiningNormalAttr, MsgId.CcEquipRefiningAllEntry,
        MsgId.CcEquipRefiningSingleEntry, MsgId.CcEquipRefiningReplace, MsgId.CcEquipDiamondInsert, MsgId.CcEqupDiamondSplit, MsgId.CcEqupDiamondReplace,
        MsgId.CcBagItemRecycle, MsgId.CcStoreBuyGoods, MsgId.CcPlayerItemCompound,
    ];

    /// <summary>
    /// Filled in RegisterBagMsg for the own avatar; on others it stays null unless SelfbagInfo is
    /// assigned from outside.
    /// </summary>
    BagManager? m_SelfbagInfo;
    StoreInfo? m_StoreData;

    /// <summary>Only the player's own avatar has it.</summary>
    public BagManager? SelfbagInfo { get => m_SelfbagInfo; set => m_SelfbagInfo = value; }

    /// <summary>Only the player's own avatar has it.</summary>
    public StoreInfo? StoreData => m_StoreData;

    public void DoBagSort(RoleBagType type) => CellCall<CC_PlayerSortItemReq>(MsgId.CcBagItemSort, m => m.Bagtype = type);

    /// <summary>
    /// The answer under this id is not a plain result but the new size of the bag, which
    /// HandleBagMaxSizeChangeSync stores.
    /// </summary>
    public void DoBagEnlargeGrid(RoleBagType type, bool activeAll) =>
        CellCall<CC_BagEnlargeGridReq>(MsgId.CcBagEnlargeGrid, m => (m.Bagtype, m.ActiveAll) = (type, activeAll));

    /// <summary>Sells the items with these guids.</summary>
    public void DoBagItemRecycle(List<long>? itemList)
    {
        // A null or empty list sends nothing.
        if (itemList is { Count: > 0 })
            CellCall<CC_BagItemRecycleReq>(MsgId.CcBagItemRecycle, m => m.Itemlist.AddRange(itemList));
    }

    public void DoMoveBagItemToWarehouse(long itemGuid) =>
        CellCall<CC_MoveBagItemToWarehouseReq>(MsgId.CcMoveBagItemToWarehouse, m => m.ItemGuid = itemGuid);

    public void DoMoveBagItemFromWarehouse(long itemGuid) =>
        CellCall<CC_MoveBagItemFromWarehouseReq>(MsgId.CcMoveBagItemFromWarehouse, m => m.ItemGuid = itemGuid);

    /// <summary>
    /// Both overloads send the same message under the same id. This one sets Quickcompound and
    /// leaves ItemNum unset; the type of the second argument decides which overload runs.
    /// </summary>
    public void DoItemCompound(int compoundId, bool QuickCompound) =>
        CellCall<CC_PlayerItemCompoundReq>(MsgId.CcPlayerItemCompound, m => (m.CompoundId, m.Quickcompound) = (compoundId, QuickCompound));

    /// <summary>
    /// Sets a number and leaves Quickcompound unset: DoItemCompound(7, 3) sends CompoundId 7 and
    /// ItemNum 3.
    /// </summary>
    public void DoItemCompound(int id, int count) =>
        CellCall<CC_PlayerItemCompoundReq>(MsgId.CcPlayerItemCompound, m => (m.CompoundId, m.ItemNum) = (id, count));

    public void DoItemDecompose(int id, int count) =>
        CellCall<CC_PlayerItemDecomposeReq>(MsgId.CcPlayerItemDecompose, m => (m.DecomposeId, m.ItemNum) = (id, count));

    public void DoExchangeItem(int goodsId) => CellCall<CC_ExchangeItemReq>(MsgId.CcExchangeItem, m => m.GoodsId = goodsId);

    public void DoStoreBuyGoods(int goodsId, int num, int currencyorder) =>
        CellCall<CC_StoreBuyGoodsReq>(MsgId.CcStoreBuyGoods, m => (m.Goodsid, m.Num, m.Currencyorder) = (goodsId, num, currencyorder));

    /// <summary>Gives some of the item with the guid <paramref name="id"/> to another player.</summary>
    public void DoPresentItem(long userGuid, long id, int count) =>
        CellCall<CC_PresentItemReq>(MsgId.CcPresentItem, m => (m.RoleGuid, m.ItemGuid, m.ItemCount) = (userGuid, id, count));

    /// <summary>The first step of using an item: the server says what will happen.</summary>
    public void DoItemUsePrepare(long itemguid) => CellCall<CC_ItemUsePrepareReq>(MsgId.CcItemUsePrepare, m => m.Itemguid = itemguid);

    /// <summary>The second step: it happens.</summary>
    public void DoItemUseDoEvent(long itemguid, int num) =>
        CellCall<CC_ItemUseDoEventReq>(MsgId.CcItemUseDoEvent, m => (m.Itemguid, m.ItemNum) = (itemguid, num));

    /// <summary>
    /// Reads AvatarType once, so the type has to be set before this call; a later change creates no
    /// models. It also registers the currency and equipment handlers.
    /// </summary>
    void RegisterBagMsg()
    {
        if (AvatarType == ZqAvatarType.Self)
            (m_SelfbagInfo, m_StoreData) = (new(), new());
        // The lambda reads the fields when it runs, so it resets the bag manager that is in place
        // at that time, even one assigned later through SelfbagInfo.
        Resetting += () =>
        {
            m_SelfbagInfo?.Reset();
            m_StoreData?.Reset();
        };
        RegisterCurrencyMsg();
        RegisterEquipMsg();
        // One handler serves all these ids because it needs nothing but the result code. An id
        // with a reply type of its own must stay out of the list and be registered separately.
        foreach (var id in _operations)
            On<CC_OperateResultResp>(id, HandleOperateResult);
        On<CC_ItemChangeToClientSync>(MsgId.CcItemChangeSync, HandleGetItemChangeInfo);
        On<CC_AllItemToClientSync>(MsgId.CcAllItemInBagSync, HandleGetAllBagItemInfo);
        On<CC_NewItemToClientShowSync>(MsgId.CcNewItemToClientShow, HandleNewItemToShow);
        On<CC_AssetChangeToClientShowSync>(MsgId.CcAssetChangeToClientShow, HandleAssetChangeToShow);
        On<CC_BagEnlargeGridSync>(MsgId.CcBagEnlargeGrid, HandleBagMaxSizeChangeSync);
        On<CC_ItemUsePrepareResp>(MsgId.CcItemUsePrepare, HandleItemUsePrepare);
        On<CC_ItemUseDoEventResp>(MsgId.CcItemUseDoEvent, HandleItemUseDoEvent);
        On<CC_ItemUseColdTimeSync>(MsgId.CcItemUseColdTime, HandleItemUseColdTimeSync);
        On<CC_PlaySpecialEffectSync>(MsgId.CcPlaySpecialEffect, HandlePlaySpecialEffect);
        On<CC_StoreLimitCountChangeSync>(MsgId.CcStoreLimitCountChange, HandleStoreLimitCountChange);
        On<CC_StoreLimitCountSendAllSync>(MsgId.CcStoreLimitCountSendAll, HandleStoreLimitCountSendAll);
        On<CC_PresentItemResp>(MsgId.CcPresentItem, HandlePresentItem);
    }

    /// <summary>
    /// The returned bool is dropped, since success changes nothing here: the new state of the items
    /// comes in pushes of its own.
    /// </summary>
    void HandleOperateResult(CC_OperateResultResp reply) => Dbg.Succeeded(reply.Ret);

    void HandleGetAllBagItemInfo(CC_AllItemToClientSync push)
    {
        if (m_SelfbagInfo == null)
            return;
        // The bag is refilled before the event, so that listeners already read the new content.
        // The old item objects have gone back to their pool by then and must not be kept.
        m_SelfbagInfo.ResetWholeBag(push);
        Raise(EntityEventType.BhvResetBagItem);
    }

    void HandleGetItemChangeInfo(CC_ItemChangeToClientSync push)
    {
        if (m_SelfbagInfo == null)
            return;
        m_SelfbagInfo.DoItemChange(push);
        // The event names the bag that changed; a push without ItemChanges is announced as
        // BagNormal.
        Raise(EntityEventType.BhvChangeBagItem, push.ItemChanges?.Type ?? RoleBagType.BagNormal);
    }

    void HandleBagMaxSizeChangeSync(CC_BagEnlargeGridSync push)
    {
        if (m_SelfbagInfo == null)
            return;
        m_SelfbagInfo.DoBagMaxSizeChange(push.BagType, push.MaxSize);
        Raise(EntityEventType.BagMaxSizeChangeSync);
    }

    void HandleItemUseColdTimeSync(CC_ItemUseColdTimeSync push) => m_SelfbagInfo?.UpdateItemUseCold(push);

    void HandleNewItemToShow(CC_NewItemToClientShowSync push)
    {
        // A ShowType of 0 raises nothing. The bag itself is not touched here in either case; this
        // push serves display only.
        if (push.ShowType != 0)
            Raise(EntityEventType.BhvNewItemShow, push.NewIteminfo);
    }

    void HandleAssetChangeToShow(CC_AssetChangeToClientShowSync push) => Raise(EntityEventType.BhvAssetChangeShow, push);

    void HandleStoreLimitCountChange(CC_StoreLimitCountChangeSync push)
    {
        if (m_StoreData == null)
            return;
        m_StoreData.UpdateLimitCount(push);
        Raise(EntityEventType.BhvGoodsLimitCount);
    }

    /// <summary>
    /// Fills in the limits without an event, unlike the change of a single limit above.
    /// </summary>
    void HandleStoreLimitCountSendAll(CC_StoreLimitCountSendAllSync push) => m_StoreData?.InitLimitCount(push);

    void HandleItemUsePrepare(CC_ItemUsePrepareResp reply)
    {
        // Goes on only if the server agreed and the item is still worn or in one of the bags;
        // otherwise no event is sent.
        if (!Dbg.Succeeded(reply.Ret) || m_SelfbagInfo?.GetItemByGuidInWholeBag(reply.Itemguid) is not { } item)
            return;
        // The id is kept on the item until HandleItemUseDoEvent clears it, and has to be set
        // before the dispatch, which reads it from there.
        item.UseEventId = reply.Eventid;
        EntityEventDispatcher.Instance.Dispatch(EntityEventType.AvatarItemUsePrepare, item.ItemGuid, item.ItemId, item.UseEventId);
    }

    void HandleItemUseDoEvent(CC_ItemUseDoEventResp reply)
    {
        if (!Dbg.Succeeded(reply.Ret))
            return;
        // Sent before the lookup, so listeners hear of the use even when the item has already left
        // the bags, and can still find its UseEventId when it has not.
        EntityEventDispatcher.Instance.Dispatch(EntityEventType.AvatarUseItem, reply.Itemid, reply.EventId);
        if (m_SelfbagInfo?.GetItemByGuidInWholeBag(reply.Itemguid) is { } item)
            item.UseEventId = 0;
    }

    /// <summary>Servers send it; the game shows nothing for it.</summary>
    void HandlePlaySpecialEffect(CC_PlaySpecialEffectSync push) { }

    /// <summary>
    /// Raised for refused gifts too; a listener gets the result code and has to check it.
    /// </summary>
    void HandlePresentItem(CC_PresentItemResp reply) =>
        Raise(EntityEventType.PresentItemTask, reply.Ret, reply.PresentCountToday);
}

/*
 * Supplies the random requests about bags, equipment, stones, the store and skills that
 * RandomRequestTests sends to the server. The test sets Chance and Owners, calls Prepare, and only
 * then reads Moving and Changing. Both yield actions whose arguments are drawn when an action
 * runs, so one entry sends different values each time it is picked. Kept lets the test account for
 * stones that have left a bag for a piece of equipment.
 */
using Oxnyl.Server;
using Q7GameMessage;
using ServerWorld = Oxnyl.Server.GameWorld;

namespace Oxnyl.Tests.Bags;

/// <summary>
/// The test creates this through Activator.CreateInstance, so it needs a public parameterless
/// constructor, and Chance and Owners are not set while that runs.
/// </summary>
sealed class RandomBagRequests : RandomRequests
{
    /// <summary>
    /// An entry belongs here only if bags, purses and Kept together hold the same afterwards.
    /// Inserting a stone qualifies because Kept counts it once it sits in the gear.
    /// </summary>
    public override IEnumerable<Action<Owner>> Moving =>
    [
        Call(MsgId.CcBagItemSort, _ => new CC_PlayerSortItemReq { Bagtype = BagType() }),
        Call(MsgId.CcMoveBagItemToWarehouse, owner => new CC_MoveBagItemToWarehouseReq { ItemGuid = ItemOf(owner) }),
        Call(MsgId.CcMoveBagItemFromWarehouse, owner => new CC_MoveBagItemFromWarehouseReq
        {
            ItemGuid = ItemOf(owner, item => owner.Bag.GetItemList(RoleBagType.BagWarehouse)!.Contains(item)),
        }),
        Call(MsgId.CcPresentItem, owner => new CC_PresentItemReq { RoleGuid = OneOf(Owners).Guid, ItemGuid = ItemOf(owner), ItemCount = Amount() }),
        Call(MsgId.CcEquipBagEquipOn, owner => new CC_PlayerDoEquipOnReq { Itemguid = Piece(owner) }),
        Call(MsgId.CcEquipBagEquipOff, owner => new CC_PlayerDoEquipOffReq { Itemguid = Piece(owner) }),
        Call(MsgId.CcEquipStrengthenSwap, owner => new CC_EquipStrengthenSwapReq { Item1Guid = Piece(owner), Item2Guid = Piece(owner) }),
        Call(MsgId.CcEquipRefiningReplace, owner => new CC_EquipRefiningReplaceReq { Itemguid = Piece(owner), Type = Chance.Next(4, 8) }),
        Call(MsgId.CcEquipDiamondInsert, owner => new CC_EquipDiamondInsetReq { Itemguid = Piece(owner), InsetDiamondid = Stone() }),
        Call(MsgId.CcEqupDiamondSplit, owner => new CC_EquipDiamondSplitReq { Itemguid = WithStones(owner), SplitDiamondid = Stone() }),
        Call(MsgId.CcEqupDiamondReplace,
            owner => new CC_EquipDiamondReplaceReq { Itemguid = WithStones(owner), InsetDiamondid = Stone(), SplitDiamondid = Stone() }),
    ];

    /// <summary>
    /// The bag to enlarge is BagMax in 11 of 12 draws, otherwise whatever BagType draws. The second
    /// store entry doubles Amount: 3 becomes 6, and in unchecked arithmetic int.MaxValue wraps to
    /// -2.
    /// </summary>
    public override IEnumerable<Action<Owner>> Changing =>
    [
        Call(MsgId.CcBagEnlargeGrid, _ => new CC_BagEnlargeGridReq { Bagtype = Chance.Next(12) > 0 ? RoleBagType.BagMax : BagType() }),
        Call(MsgId.CcBagItemRecycle, owner => new CC_BagItemRecycleReq { Itemlist = { ItemOf(owner), ItemOf(owner) } }),
        Call(MsgId.CcPlayerItemCompound,
            _ => new CC_PlayerItemCompoundReq { CompoundId = Chance.Next(9), ItemNum = Amount(), Quickcompound = Chance.Next(9) == 0 }),
        Call(MsgId.CcPlayerItemDecompose, _ => new CC_PlayerItemDecomposeReq { DecomposeId = Chance.Next(10), ItemNum = Amount() }),
        Call(MsgId.CcStoreBuyGoods, _ => new CC_StoreBuyGoodsReq { Goodsid = Chance.Next(46), Num = Amount(), Currencyorder = Chance.Next(3) }),
        Call(MsgId.CcStoreBuyGoods, _ => new CC_StoreBuyGoodsReq { Goodsid = OneOf(6, 7, 11, 12, 16, 17), Num = 2 * Amount() }),
        Call(MsgId.CcExchangeItem, _ => new CC_ExchangeItemReq { GoodsId = Chance.Next(39, 46) }),
        Call(MsgId.CcEquipStrengthen, owner => new CC_EquipStrengthenReq { Itemguid = Piece(owner), Level = Amount() }),
        Call(MsgId.CcEquipRefiningNormalAttr, owner => new CC_EquipRefiningNormalAttrReq { Itemguid = Piece(owner) }),
        Call(MsgId.CcEquipRefiningAllEntry, owner => new CC_EquipRefiningAllEntryReq { Itemguid = Piece(owner) }),
        Call(MsgId.CcEquipRefiningSingleEntry, owner => new CC_EquipRefiningSingleEntryReq { Itemguid = Piece(owner), Index = Chance.Next(-1, 3) }),
        Call(MsgId.CcDiamondMerge, _ => new CC_DiamendMergeReq { DiamondId = Stone() }),
        Call(MsgId.CcFashionDressActive, _ => new CC_FashionDressActiveReq { DressId = OneOf(Things.Crown, Things.Seahorse, Things.SmallChest) }),
        Call(MsgId.CcSkillAutoLevelUp, _ => new CC_SkillAutoLevelUpReq()),
        Call(MsgId.CcPlayerLifeSkillUp, _ => new CC_PlayerLifeSkillUpReq { Type = Chance.Next(5) }),
        owner =>
        {
            // Drawn once, so that both requests below name the same item. It is 0 when nothing
            // matches, and one draw in eight ignores the filter.
            long guid = ItemOf(owner, item => item.ItemId is Things.SmallChest or Things.Pouch or Things.CaptainsChest or Things.Tonic or Things.Crown);
            Call(MsgId.CcItemUsePrepare, _ => new CC_ItemUsePrepareReq { Itemguid = guid })(owner);
            Call(MsgId.CcItemUseDoEvent, _ => new CC_ItemUseDoEventReq { Itemguid = guid, ItemNum = Amount() })(owner);
        },
    ];

    /// <summary>The stones that are set into equipment.</summary>
    public override IEnumerable<Goods> Kept(ServerWorld world) => world.Roles.All.SelectMany(role => world.Feature<BagFeature>().Of(role).All)
        .SelectMany(item => item.Gear?.Stones.Values.Select(stone => new Goods(stone.UID, 1)) ?? []);

    /// <summary>
    /// Runs before the test listens for changes, so these goods appear in the first count and not
    /// among the reported changes.
    /// </summary>
    public override void Prepare(ServerWorld world)
    {
        Goods[] start = [new(Things.Gold, 3_000_000), new(Things.Gems, 9000), new(Things.Pearls, 500), new(Things.SmallChest, 150), new(Things.Bottle, 2)];
        foreach (var owner in Owners)
        {
            foreach (var (id, count) in start)
                owner.Give(id, count);
        }
    }

    /// <summary>
    /// The upper bound is exclusive, so this gives -1 to 3; the cast accepts numbers that name no
    /// bag.
    /// </summary>
    RoleBagType BagType() => (RoleBagType)Chance.Next(-1, 4);

    /// <summary>
    /// Repeated entries are weights: each raw stone comes up in 2 of 7 draws, the others and 0 in 1
    /// of 7.
    /// </summary>
    int Stone() => OneOf(Things.RawOpal, Things.RawOpal, Things.RawSoul, Things.RawSoul, Things.CutOpal, Things.Coral, 0);

    /// <summary>
    /// Judged by the client's own items, worn ones included, so a piece to put on may already be
    /// worn.
    /// </summary>
    long Piece(Owner owner) => ItemOf(owner, item => item.EquipScore > 0);

    long WithStones(Owner owner) => ItemOf(owner, item => item.pb_DiamondList.Count > 0);
}

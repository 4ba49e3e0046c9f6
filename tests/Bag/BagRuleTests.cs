/*
 * Sends requests to a test server as two players and checks both the code that comes back and the
 * state that is left. Ask returns 0 for a request that was served and otherwise the number of the
 * reason. Refused compares the state of both players around each case, Costs and Twice follow gold
 * and gems, Use joins the two steps of using an item, and Pass moves the days on. xUnit builds the
 * class anew for each test, but within a test the steps share one state, so their order matters.
 */
using Google.Protobuf;
using Oxnyl.Client;
using Oxnyl.Server;
using Q7GameMessage;
using Xunit;
using static Oxnyl.Tests.Bags.Things;

namespace Oxnyl.Tests.Bags;

public sealed class BagRuleTests : ServerFixture
{
    /// <summary>
    /// _ann sends the requests whose answers are checked. _bob is the other side: he receives
    /// presents, owns guids that _ann must not be able to use, and witnesses what is pushed to
    /// others.
    /// </summary>
    readonly Owner _ann, _bob;

    /// <summary>
    /// The world begins at a given stopped time, so a test decides through Pass when a daily limit
    /// or a dress runs out. The exact 3.0 seconds of pause expected further down rely on that too.
    /// </summary>
    public BagRuleTests()
        : base(new() { Seed = 1, StoppedAt = new DateTimeOffset(2030, 5, 1, 12, 0, 0, TimeSpan.Zero) }) =>
        (_ann, _bob) = (Keep(new Owner(Server, "ann")), Keep(new Owner(Server, "bob")));

    [Fact]
    public void What_cannot_be_is_refused_with_its_reason_and_changes_nothing()
    {
        // The Trident serves two refusals below: it is above the level of _ann, and its sockets
        // can still take a stone after the first one.
        _ann.Give(Trident);
        // With RoyalOpals in the bag, inserting or merging them can't fail for want of the stone,
        // so the refusals below show the rule that is meant.
        _ann.Give(RoyalOpal, 3);
        // One piece bought here makes the later order for five go over the daily limit of five, as
        // 1 + 5 = 6.
        Assert.Equal(0, _ann.Ask(MsgId.CcStoreBuyGoods, Buy(7, 1)));
        // This fills the Cutlass, so a second opal gets NoFreeSocket. The Trident, which also
        // holds a RawOpal, answers SameKindOfStone instead, which shows that a free socket is
        // looked for before the kinds are compared.
        Assert.Equal(0, _ann.Ask(MsgId.CcEquipDiamondInsert, Inset(_ann[Cutlass], RawOpal)));
        Assert.Equal(0, _ann.Ask(MsgId.CcEquipDiamondInsert, Inset(_ann[Trident], RawOpal)));
        // The requests, with the guids in them, are built before the first one is sent. That is
        // sound because no case may change anything. Some amounts sit right at an edge: _ann holds
        // 12 Coral, so giving 13 is a WrongAmount, and an order for int.MaxValue pieces is refused
        // for its amount, while 999 pieces fail only for lack of gold. Guids of _bob check that
        // owning an item is part of finding it.
        Refused(
            (GameError.WrongAmount, MsgId.CcStoreBuyGoods, Buy(11, -1)),
            (GameError.WrongAmount, MsgId.CcStoreBuyGoods, Buy(11, int.MaxValue)),
            (GameError.NotEnoughGold, MsgId.CcStoreBuyGoods, Buy(11, 999)),
            (GameError.NotEnoughGems, MsgId.CcStoreBuyGoods, Buy(1, 1)),
            (BagError.NotOnOffer, MsgId.CcStoreBuyGoods, Buy(11, 1, order: 2)),
            (BagError.SoldOut, MsgId.CcStoreBuyGoods, Buy(7, 5)),
            (BagError.NotOnOffer, MsgId.CcExchangeItem, new CC_ExchangeItemReq { GoodsId = 11 }),
            (BagError.NotEnough, MsgId.CcExchangeItem, new CC_ExchangeItemReq { GoodsId = 41 }),
            (GameError.NoSuchItem, MsgId.CcBagItemRecycle, Sell(_ann[Coral], _bob[Coral])),
            (BagError.NotForSale, MsgId.CcBagItemRecycle, Sell(_ann[Popper])),
            (BagError.HasStones, MsgId.CcBagItemRecycle, Sell(_ann[Cutlass])),
            (BagError.HasStones, MsgId.CcPlayerItemDecompose, new CC_PlayerItemDecomposeReq { DecomposeId = 2, ItemNum = 1 }),
            (GameError.WrongAmount, MsgId.CcPlayerItemDecompose, new CC_PlayerItemDecomposeReq { DecomposeId = 1, ItemNum = -2 }),
            (BagError.NotEnough, MsgId.CcPlayerItemCompound, new CC_PlayerItemCompoundReq { CompoundId = 1, ItemNum = int.MaxValue }),
            (BagError.StaysInBag, MsgId.CcMoveBagItemToWarehouse, new CC_MoveBagItemToWarehouseReq { ItemGuid = _ann[Popper] }),
            (GameError.NoSuchItem, MsgId.CcMoveBagItemFromWarehouse, new CC_MoveBagItemFromWarehouseReq { ItemGuid = _ann[Coral] }),
            (GameError.NotEnoughGems, MsgId.CcBagEnlargeGrid, new CC_BagEnlargeGridReq { ActiveAll = true }),
            (GameError.WrongAmount, MsgId.CcPresentItem, Present(_bob, _ann[Coral], -3)),
            (GameError.WrongAmount, MsgId.CcPresentItem, Present(_bob, _ann[Coral], 13)),
            (GameError.NoSuchItem, MsgId.CcPresentItem, Present(_bob, _bob[Coral], 1)),
            (BagError.NotToSelf, MsgId.CcPresentItem, Present(_ann, _ann[Coral], 1)),
            (BagError.NotToGive, MsgId.CcPresentItem, Present(_bob, _ann[Tonic], 1)),
            (BagError.NoUse, MsgId.CcItemUsePrepare, new CC_ItemUsePrepareReq { Itemguid = _ann[Coral] }),
            (BagError.Outdated, MsgId.CcItemUseDoEvent, new CC_ItemUseDoEventReq { Itemguid = _ann[SmallChest], ItemNum = 1 }),
            (BagError.NoEquipment, MsgId.CcEquipBagEquipOn, new CC_PlayerDoEquipOnReq { Itemguid = _bob[Coat] }),
            (BagError.NoEquipment, MsgId.CcEquipBagEquipOn, new CC_PlayerDoEquipOnReq { Itemguid = _ann[Popper] }),
            (BagError.LevelTooLow, MsgId.CcEquipBagEquipOn, new CC_PlayerDoEquipOnReq { Itemguid = _ann[Trident] }),
            (BagError.HighestLevel, MsgId.CcEquipStrengthen, new CC_EquipStrengthenReq { Itemguid = _ann[Coat], Level = 11 }),
            (BagError.NotEnough, MsgId.CcEquipStrengthen, new CC_EquipStrengthenReq { Itemguid = _ann[Coat], Level = 5 }),
            (BagError.NothingRefined, MsgId.CcEquipRefiningReplace, new CC_EquipRefiningReplaceReq { Itemguid = _ann[Coat], Type = 7 }),
            (BagError.NoFreeSocket, MsgId.CcEquipDiamondInsert, Inset(_ann[Cutlass], RoyalOpal)),
            (BagError.SameKindOfStone, MsgId.CcEquipDiamondInsert, Inset(_ann[Trident], RoyalOpal)),
            (BagError.NoSuchStone, MsgId.CcEquipDiamondInsert, Inset(_ann[Coat], Coral)),
            (BagError.NoSuchStone, MsgId.CcEqupDiamondSplit, new CC_EquipDiamondSplitReq { Itemguid = _ann[Coat] }),
            (BagError.HighestLevel, MsgId.CcDiamondMerge, new CC_DiamendMergeReq { DiamondId = RoyalOpal }),
            (BagError.NoSuchSkill, MsgId.CcSkillOnceLevelUp, new CC_SkillOnceLevelUpReq { Skillid = 220301 }),
            (BagError.WrongButton, MsgId.CcSkillSwap, new CC_SwapSkillReq { SrcSkillId = 220001, TargerBtnType = (int)ZqSkillBtnType.BtnAtk }),
            (BagError.NeedsPractice, MsgId.CcPlayerLifeSkillUp, new CC_PlayerLifeSkillUpReq { Type = 1 }),
            (BagError.NoSuchDress, MsgId.CcFashionDressOn, new CC_FashionDressOnReq { DressId = Crown }),
            (BagError.NoSuchDress, MsgId.CcFashionDressActive, new CC_FashionDressActiveReq { DressId = SmallChest }));
        // A new BagError value also needs a visible row in Config_Dict whose key is ErrCode
        // followed by its number, or this fails.
        Assert.All(Enum.GetValues<BagError>(), error =>
            Assert.Contains(_ann.OnServer((world, _) => world.Tables.Rows<Config_Dict>()), text => text.Key == $"ErrCode{(int)error}" && text.IsShow));
    }

    [Fact]
    public void A_full_bag_takes_what_stacks_or_frees_its_own_place_and_nothing_else()
    {
        // The Cutlass has to be worn and set with a stone before the bag is filled, because taking
        // off the piece or the stone must later ask for a place that isn't there.
        _ann.Ask(MsgId.CcEquipBagEquipOn, new CC_PlayerDoEquipOnReq { Itemguid = _ann[Cutlass] });
        _ann.Ask(MsgId.CcEquipDiamondInsert, Inset(_ann[Cutlass], RawOpal));
        // Selling the remaining RawOpals leaves no stack that the stone from the Cutlass could
        // join, so splitting it off needs a place of its own.
        _ann.Ask(MsgId.CcBagItemRecycle, Sell(_ann[RawOpal]));
        _ann.FillBag();
        _bob.FillBag();
        // Without this step the use below would be refused as Outdated and not for the full bag.
        _ann.Ask(MsgId.CcItemUsePrepare, new CC_ItemUsePrepareReq { Itemguid = _ann[SmallChest] });
        // Opening one of three chests keeps their stack in its place, so the Pearls find no room.
        // Opening the three together, as done afterwards, empties that place and succeeds.
        Refused(
            (GameError.BagFull, MsgId.CcItemUseDoEvent, new CC_ItemUseDoEventReq { Itemguid = _ann[SmallChest], ItemNum = 1 }),
            (GameError.BagFull, MsgId.CcStoreBuyGoods, Buy(14, 1)),
            (GameError.BagFull, MsgId.CcStoreBuyGoods, Buy(7, 1)),
            (GameError.BagFull, MsgId.CcEquipBagEquipOff, new CC_PlayerDoEquipOffReq { Itemguid = _ann[Cutlass] }),
            (GameError.BagFull, MsgId.CcEqupDiamondSplit, new CC_EquipDiamondSplitReq { Itemguid = _ann[Cutlass], SplitDiamondid = RawOpal }),
            (BagError.ReceiverFull, MsgId.CcPresentItem, Present(_bob, _ann[Coat], 1)));

        Assert.Equal(0, _ann.Ask(MsgId.CcPresentItem, Present(_bob, _ann[Coral], 2)));
        Assert.Equal(0, Use(SmallChest, 3));
        _bob.Client.Settle();
        // Three chests bring 3 * 2 = 6 Pearls and 3 * 3 = 9 Coral. _ann had 12 Coral and gave 2
        // away, so 12 - 2 + 9 = 19, and _bob has 12 + 2 = 14.
        Assert.Equal((0, 6, 19, 14), (_ann.Count(SmallChest), _ann.Count(Pearls), _ann.Count(Coral), _bob.Count(Coral)));
    }

    [Fact]
    public void Prices_are_those_of_the_tables_and_a_request_that_comes_twice_is_served_once()
    {
        // The same goods cost 500 gold apiece by the first currency and 2 gems by the second,
        // which the order argument selects.
        Costs(gold: 2 * 500, gems: 0, MsgId.CcStoreBuyGoods, Buy(12, 2));
        Costs(0, 3 * 2, MsgId.CcStoreBuyGoods, Buy(12, 3, order: 2));
        Costs(0, 24, MsgId.CcStoreBuyGoods, Buy(6, 1));
        Costs(0, 10, MsgId.CcBagEnlargeGrid, new CC_BagEnlargeGridReq { Bagtype = RoleBagType.BagWarehouse });
        Twice(200 + 600 + 1200, MsgId.CcEquipStrengthen, new CC_EquipStrengthenReq { Itemguid = _ann[Coat], Level = 3 });
        // The Glass is the 4 from the start and the 2 + 3 bought above; three levels for the Coat
        // took 6 Coral.
        Assert.Equal((12 - 6, 4 + 5, 48), (_ann.Count(Coral), _ann.Count(Glass), _ann.Bag.GetMaxSize(RoleBagType.BagWarehouse)));
        // The guid stands twice in one request, yet the 9 pieces are paid once, 9 * 60 = 540. The
        // amount is negative because it is income.
        Twice(-9 * 60, MsgId.CcBagItemRecycle, Sell(_ann[Glass], _ann[Glass]));
        Twice(1000, MsgId.CcSkillOnceLevelUp, new CC_SkillOnceLevelUpReq { Skillid = 220001 });
        _ann.Ask(MsgId.CcItemUsePrepare, new CC_ItemUsePrepareReq { Itemguid = _ann[SmallChest] });
        Twice(-500, MsgId.CcItemUseDoEvent, new CC_ItemUseDoEventReq { Itemguid = _ann[SmallChest], ItemNum = 1 });
        // 200 gems pay for the goods at 100 and leave enough for a second purchase, so the refusal
        // that follows can't come from a lack of gems.
        _ann.Give(Gems, 200);
        Costs(0, 100, MsgId.CcStoreBuyGoods, Buy(1, 1));
        Refused((BagError.AlreadyOwned, MsgId.CcStoreBuyGoods, Buy(1, 1)));

        // The repeat may be refused for whatever reason, but it must be refused and leave the
        // state as the first request left it.
        void Twice(long gold, MsgId id, IMessage request)
        {
            Costs(gold, 0, id, request);
            string before = _ann.True();
            Assert.NotEqual(0, _ann.Ask(id, request));
            Assert.Equal(before, _ann.True());
        }

        void Costs(long gold, long gems, MsgId id, IMessage request)
        {
            // The expected balances are worked out before the request is sent, as Avatar shows the
            // new ones afterwards. A negative price therefore means a gain.
            var after = (_ann.Avatar.GambleGold - gold, _ann.Avatar.GambleGem - gems);
            Assert.Equal(0, _ann.Ask(id, request));
            Assert.Equal(after, (_ann.Avatar.GambleGold, _ann.Avatar.GambleGem));
        }
    }

    [Fact]
    public void What_is_worn_adds_to_the_attributes_and_is_there_again_at_the_next_login()
    {
        // Attributes returns a clone, so this value stays as it was while the role on the server
        // changes.
        var bare = Attributes();
        _ann.Ask(MsgId.CcEquipBagEquipOn, new CC_PlayerDoEquipOnReq { Itemguid = _ann[Cutlass] });
        var armed = Attributes();
        Assert.Equal(armed.MaxAttack, _ann.Avatar.AttrInfo.m_MaxAttack);
        int score = _ann.Bag.EquipBag.TotalEquipScore;
        _ann.Ask(MsgId.CcEquipDiamondInsert, Inset(_ann[Cutlass], RawOpal));
        Assert.True(armed.MaxAttack > bare.MaxAttack);
        // The stone adds 4 to the attack and 40 to the score. The total score taken earlier can
        // stand for the Cutlass, since no other piece is worn.
        Assert.Equal((armed.MaxAttack + 4, score + 40), (Attributes().MaxAttack, _ann.Bag.GetEquipByGuid(_ann[Cutlass])!.EquipScore));

        // A second login under the same name must be told the same state that the first one has
        // gathered through its changes.
        using var again = new Owner(Server, "ann");
        Assert.Equal(_ann.Known(), again.Known());
        again.Ask(MsgId.CcEquipBagEquipOff, new CC_PlayerDoEquipOffReq { Itemguid = _ann[Cutlass] });
        // The piece is taken off through the second login and read through the first, so both
        // reach the same role. The attack of the stone must go with the piece.
        Assert.Equal(bare, Attributes());

        PbAttrInfo Attributes() => _ann.OnServer((_, role) => role.Attributes.Clone());
    }

    [Fact]
    public void Pauses_and_the_limits_of_a_day_pass()
    {
        Assert.Equal(0, _ann.Ask(MsgId.CcStoreBuyGoods, Buy(7, 5)));
        Assert.Equal((0, (int)GameError.TooSoon, 3.0), (Use(Tonic, 1), Use(Tonic, 1), _ann.Bag.ItemUseColdDict[Tonic]));
        // Ten presents are the limit of a day. They leave 2 of 12 Coral, so the eleventh is
        // refused for the limit and not for want of goods.
        for (int i = 0; i < 10; i++)
            Assert.Equal(0, _ann.Ask(MsgId.CcPresentItem, Present(_bob, _ann[Coral], 1)));
        Refused((BagError.GivenEnough, MsgId.CcPresentItem, Present(_bob, _ann[Coral], 1)), (BagError.SoldOut, MsgId.CcStoreBuyGoods, Buy(7, 1)));

        Pass(days: 1);
        Assert.Equal(0, _ann.Avatar.StoreData!.GetLimitCount(7));
        Assert.Equal((0, 0, 0), (Use(Tonic, 1), _ann.Ask(MsgId.CcPresentItem, Present(_bob, _ann[Coral], 1)), _ann.Ask(MsgId.CcStoreBuyGoods, Buy(7, 1))));
    }

    [Fact]
    public void A_dress_is_seen_by_others_and_lasts_for_the_days_of_all_its_items()
    {
        var dresses = _ann.Avatar.FashionDressData!;
        // One item activates the dress and the other one prolongs it later.
        _ann.Give(Seahorse, 2);
        _ann.Ask(MsgId.CcFashionDressActive, new CC_FashionDressActiveReq { DressId = Seahorse });
        _ann.Ask(MsgId.CcFashionDressOn, new CC_FashionDressOnReq { DressId = Seahorse });
        Assert.Equal(Seahorse, SeenBy(_bob));
        Pass(days: 10);
        Use(Seahorse, 1);
        // Two items last 2 * 30 = 60 days from the activation. Day 10 + 49 = 59 still has the
        // dress, and day 61 doesn't.
        Pass(days: 49);
        Assert.Equal((1, Seahorse, Seahorse), (dresses.GetDress(4, Seahorse)!.RenewTimes, dresses.CurOnDressDict[4], dresses.LastMountId));
        Pass(days: 2);
        // The entry for place 4 stays in the dictionary with 0 when the dress has run out, and the
        // others are told 0 as well.
        Assert.Equal((null, 0, 0, 0), (dresses.GetDress(4, Seahorse), dresses.CurOnDressDict[4], dresses.LastMountId, SeenBy(_bob)));

        static int SeenBy(Owner other) => other.Client.Settle().One<CC_FashionDressOnRoleChanegSync>(MsgId.CcFashionDressOnRoleChange).ChangeDress[0].DressId;
    }

    [Theory]
    [InlineData(ZqItemEventType.SelfSpecialEffect, false, false)]
    [InlineData(ZqItemEventType.SightSpecialEffect, true, false)]
    [InlineData(ZqItemEventType.ServerSpecialEffect, true, true)]
    public void The_effect_of_an_item_reaches_as_far_as_its_kind_says(ZqItemEventType kind, bool inTheRoom, bool elsewhere)
    {
        using var cat = new Owner(Server, "cat");
        _ann.Give(Tonic);
        // Moving cat to another scene separates those who share a room with _ann from those who
        // are merely on the server.
        cat.OnServer((world, role) => world.Rooms.Travel(role.Player!, sceneId: 2001, copyId: 5001028));
        _ann.OnServer((world, role) =>
        {
            var bags = world.Feature<BagFeature>();
            var item = bags.Of(role).Normal.Items.First(item => item.Id == Tonic);
            // The event row of the Tonic is replaced by one of the kind under test, and its Param
            // of 77 comes back as the EffectId that Sees looks for.
            world.Tables.Set(new Config_UseItemEvent { UID = item.Row.PropsEvent, ItemEventType = kind, Param = 77 });
            return world.Feature<ItemUseFeature>().Use(role, item, 1);
        });
        Assert.Equal((true, inTheRoom, elsewhere), (Sees(_ann), Sees(_bob), Sees(cat)));

        static bool Sees(Owner owner) => owner.Client.Settle().All<CC_PlaySpecialEffectSync>(MsgId.CcPlaySpecialEffect).Any(push => push.EffectId == 77);
    }

    static CC_StoreBuyGoodsReq Buy(int goods, int count, int order = 1) => new() { Goodsid = goods, Num = count, Currencyorder = order };

    static CC_BagItemRecycleReq Sell(params long[] guids) => new() { Itemlist = { guids } };

    static CC_EquipDiamondInsetReq Inset(long piece, int stone) => new() { Itemguid = piece, InsetDiamondid = stone };

    static CC_PresentItemReq Present(Owner to, long item, int count) => new() { RoleGuid = to.Guid, ItemGuid = item, ItemCount = count };

    /// <summary>
    /// Preparing comes first, and its refusal is returned without trying the use. A code other than
    /// 0 can therefore stem from either step.
    /// </summary>
    int Use(int itemId, int count) => _ann.Ask(MsgId.CcItemUsePrepare, new CC_ItemUsePrepareReq { Itemguid = _ann[itemId] }) is not 0 and var refusal
        ? refusal
        : _ann.Ask(MsgId.CcItemUseDoEvent, new CC_ItemUseDoEventReq { Itemguid = _ann[itemId], ItemNum = count });

    void Pass(int days)
    {
        // The client has to settle after the time has moved, or the Avatar checks that follow
        // would read what it knew before.
        World.Hurry(TimeSpan.FromDays(days), TimeSpan.FromDays(1));
        _ann.Client.Settle();
    }

    void Refused(params (Enum Why, MsgId Id, IMessage Request)[] cases)
    {
        // Both states are taken once and compared after each case, so a case that changes
        // something also makes the later ones fail. Look at the first failure.
        string before = _ann.True() + _bob.True();
        Assert.All(cases, one =>
        {
            Assert.Equal(one.Why.Ret(), _ann.Ask(one.Id, one.Request));
            Assert.Equal(before, _ann.True() + _bob.True());
        });
    }
}

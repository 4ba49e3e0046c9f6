/*
 * Hands protocol messages straight to an avatar and checks the bag, the equipment and the events
 * that follow. The constructor listens to every entity event and to error codes and notes each as
 * a line of text in raised, which tests compare with what they expect. Push, Fill and Wear wrap
 * the messages that tests need most. Both sources of events outlive a test, so Dispose has to
 * unhook the listeners.
 */
using Google.Protobuf;
using Q7GameMessage;
using Xunit;
using ZqNetWork;

namespace Oxnyl.Tests.Bags;

/// <summary>What the client makes of messages that the local server never sends.</summary>
public sealed class BagModelTests : IDisposable
{
    readonly Avatar _self = new(ZqAvatarType.Self);
    readonly List<string> _raised = [];
    /// <summary>
    /// Keeps the delegates themselves, as removing a listener takes the same one that was added.
    /// </summary>
    readonly List<(EntityEventType Type, EntityDeal.EntityCallBack Call)> _listeners = [];

    public BagModelTests()
    {
        foreach (var type in Enum.GetValues<EntityEventType>())
            _listeners.Add((type, (_, args) => _raised.Add(string.Join(' ', [(int)type, .. args]))));
        _listeners.ForEach(listener => EntityDeal.Instance.AddMoreCall(listener.Type, listener.Call));
        Dbg.ErrorCodeOut += OnError;
    }

    BagManager Bag => _self.SelfbagInfo!;

    public void Dispose()
    {
        _listeners.ForEach(listener => EntityDeal.Instance.RemoveMoreCall(listener.Type, listener.Call));
        Dbg.ErrorCodeOut -= OnError;
    }

    /// <summary>
    /// Places are positions in the list of three. Place 3 is its end and appends, unless the count
    /// is 0; 4 and -1 miss. Count 0 empties place 1 but keeps it, with id 0. The second change, to
    /// place 0, must take effect in each row.
    /// </summary>
    [Theory]
    [InlineData(1, 0, "10 0 12")]
    [InlineData(3, 0, "10 11 12")]
    [InlineData(1, 2, "10 50 12")]
    [InlineData(3, 2, "10 11 12 50")]
    [InlineData(4, 2, "10 11 12")]
    [InlineData(-1, 2, "10 11 12")]
    public void A_change_replaces_empties_or_appends_a_place_and_one_that_misses_stops_no_other(int place, int count, string ids)
    {
        Fill(RoleBagType.BagNormal, Item(5, 1), Item(2, 11), Item(9, 12));
        Push(MsgId.CcItemChangeSync, new CC_ItemChangeToClientSync { ItemChanges = new() { Bagitem = { Item(place, 50, count), Item(0, 10) } } });
        Assert.Equal(ids, string.Join(' ', Bag.ItemList.Select(item => item.ItemId)));
        // The grid index is the 9 the message gave, not the list position 2, and a size of 2 does
        // not keep the bag from holding more.
        Assert.Equal((9, 2), (Bag.ItemList[2].GridIndex, Bag.GetMaxSize(RoleBagType.BagNormal)));
        Assert.Equal(["123", "122 BagNormal"], _raised);
    }

    /// <summary>
    /// The item starts with the value 1 from sources 2 to 6 and gem 7; the update brings 9 for
    /// source 2 and gem 8. All clears everything first, Diamond just the gems, Strengthen group 4,
    /// and SaveSingleEntry groups 5 and 6. What is not cleared stays, and the new value is added
    /// behind it, as in 2:1,9.
    /// </summary>
    [Theory]
    [InlineData(AttributeSrcType.All, "2:9", "8")]
    [InlineData(AttributeSrcType.Diamond, "2:1,9 3:1 4:1 5:1 6:1", "8")]
    [InlineData(AttributeSrcType.Strengthen, "2:1,9 3:1 5:1 6:1", "7 8")]
    [InlineData(AttributeSrcType.SaveSingleEntry, "2:1,9 3:1 4:1", "7 8")]
    public void An_update_clears_what_its_source_names(AttributeSrcType source, string groups, string gems)
    {
        var entries = Enumerable.Range(2, 5).Select(from => Entry(from, 1));
        var item = BagInfo.ConvertFromPbInfo(new PbItemInfo { Attribute = { entries }, Diamonddata = { Gem(7) } });
        item.UpdateEquipAttribute(new PbItemInfo { Attrsrct = (int)source, Attribute = { Entry(2, 9) }, Diamonddata = { Gem(8) } });
        var left = item.pb_AttrMap.Select(group => $"{group.Key}:{string.Join(',', group.Value.Select(entry => entry.AttrValue))}");
        Assert.Equal(groups, string.Join(' ', left.Order()));
        Assert.Equal(gems, string.Join(' ', item.pb_DiamondList.Select(gem => gem.DiamondId)));
    }

    [Fact]
    public void Lookups_go_from_what_is_worn_through_the_bags_and_a_type_that_is_no_bag_finds_nothing()
    {
        // Items 1 share the guid 1001 with the piece worn below, and the blank one between them
        // has guid 0.
        Fill(RoleBagType.BagNormal, Item(0, 1, 2), new PbItemInfo(), Item(2, 1, 3));
        Fill(RoleBagType.BagTask, new PbItemInfo { Itemid = 4, Itemguid = 1L << 60, ExpireTime = 77 });
        Fill(RoleBagType.BagWarehouse, Item(0, 4));
        Fill(RoleBagType.BagMax, Item(0, 1));
        Wear(new PbEquipInfo { Subtype = 1, Itemguid = 1001, Itemid = 9, Equipscore = 5 });
        // Wearing the same guid again updates score and gems, but the item id stays 9.
        Wear(new PbEquipInfo { Subtype = 1, Itemguid = 1001, Itemid = 8, Equipscore = 6, Diamonddata = { Gem(7) } });

        var worn = Bag.GetItemByGuidInWholeBag(1001)!;
        Assert.Equal((9, 6, 1, 1), (worn.ItemId, worn.EquipScore, worn.ItemCount, worn.pb_DiamondList.Count));
        // A guid of 0 finds the blank place in the bag.
        Assert.Same(Bag.ItemList[1], Bag.GetItemByGuidInWholeBag(0));
        // Counts add up over places: 2 and 3 make 5.
        Assert.Equal((5, 0), (Bag.GetItemCountByItemID(1, RoleBagType.BagNormal), Bag.GetItemCountByItemID(1, RoleBagType.BagMax)));
        // The task bag is searched before the warehouse, whose item 4 has guid 1004. The large
        // guid shows that all 64 bits are kept, and an id that is nowhere gives 0.
        Assert.Equal((1L << 60, 0), (Bag.GetItemGuiByItemId(4), Bag.GetItemGuiByItemId(5)));
        // An item that is not in the bag gives -1, which differs from a time of 0.
        Assert.Equal([-1, 77, 0], new[] { 0, 1, 5 }.Select(type => Bag.GetItemExpireTimeByItemId(4, (RoleBagType)type)));
        Assert.All([(-1, 0), (3, 0), (0, 3), (0, -1)], at => Assert.Null(Bag.GetItemByIndex(at.Item1, (RoleBagType)at.Item2)));
    }

    [Fact]
    public void Each_message_raises_its_event_and_another_players_avatar_keeps_only_his_dresses()
    {
        // The table gives, for each message, the lines expected from the player's own avatar and
        // from another's. The rows run in order on the same two avatars, and one pair depends on
        // it: the first equipment change raises nothing but leaves the score at 30, which the
        // second reports as the old value beside 45. Empty messages print as { } and empty lists
        // as [ ].
        var other = new Avatar(ZqAvatarType.Player);
        (MsgId Id, IMessage Message, string Own, string Others)[] cases =
        [
            (MsgId.CcAllItemInBagSync, new CC_AllItemToClientSync(), "123", ""),
            (MsgId.CcItemChangeSync, new CC_ItemChangeToClientSync { ItemChanges = new() { Type = (RoleBagType)7 } }, "122 7", ""),
            (MsgId.CcBagEnlargeGrid, new CC_BagEnlargeGridSync(), "190", ""),
            (MsgId.CcNewItemToClientShow, new CC_NewItemToClientShowSync { NewIteminfo = { new PbNewItemToShowInfo() } }, "", ""),
            (MsgId.CcAssetChangeToClientShow, new CC_AssetChangeToClientShowSync(), "127 { }", "127 { }"),
            (MsgId.CcStoreLimitCountChange, new CC_StoreLimitCountChangeSync(), "133", ""),
            (MsgId.CcPresentItem, new CC_PresentItemResp { Ret = 4, PresentCountToday = 2 }, "222 4 2", "222 4 2"),
            (MsgId.CcEquipStrengthen, new CC_OperateResultResp { Ret = -1 }, "", ""),
            (MsgId.CcPlayerItemCompound, new CC_OperateResultResp { Ret = 3 }, "error 3", "error 3"),
            (MsgId.CcItemUsePrepare, new CC_ItemUsePrepareResp { Itemguid = 5 }, "", ""),
            (MsgId.CcItemUseDoEvent, new CC_ItemUseDoEventResp { Itemguid = 5, Itemid = 6, EventId = 7 }, "24 6 7", "24 6 7"),
            (MsgId.CcEquipBagSendEquipOff, new CC_EquipBagEquipOffSync { Subtype = 2 }, "129", ""),
            (MsgId.CcPlayerEquipAttrChange, new CC_PlayerEquipAttrChangeSync { NewEquipscore = 30 }, "", ""),
            (MsgId.CcPlayerEquipAttrChange, new CC_PlayerEquipAttrChangeSync { NewEquipscore = 45, ShowChange = true }, "144 30 { } 45 { }", ""),
            (MsgId.CcSkillLevelUpResult, new CC_SkillLevelUpResultResp { Ret = -1 }, "error -1", "error -1"),
            (MsgId.CcSkillLevelUpResult, new CC_SkillLevelUpResultResp(), "130 [ ]", "130 [ ]"),
            (MsgId.CcSkillSyncAllToClient, new CC_SkillAllSyncToClientSync(), "154", ""),
            (MsgId.CcPlayerLifeSkillSync, new CC_PlayerLifeSkillSync(), "125", ""),
            (MsgId.CcFashionDressOnRoleChange, new CC_FashionDressOnRoleChanegSync { ChangeDress = { Worn(1), Worn(2) } }, "162", "162"),
            (MsgId.CcFashionDressAllInfo, new CC_FashionDressAllInfoSync { LastMountId = 2 }, "160", "160"),
        ];
        Assert.All(cases, one => Assert.Equal((one.Own, one.Others), (Raised(_self, one.Id, one.Message), Raised(other, one.Id, one.Message))));
        // Both dresses were for part 4, so the later one stays.
        Assert.Equal((2, 2), (other.FashionDressData!.CurOnDressDict[4], other.FashionDressData.LastMountId));

        static PbFashionDressOnRoleInfo Worn(int dress) => new() { PartType = 4, DressId = dress };

        string Raised(Avatar avatar, MsgId id, IMessage message)
        {
            // Clearing first keeps the lines of one message apart from those of the one before.
            _raised.Clear();
            avatar.Receive(id, message);
            return string.Join(", ", _raised);
        }
    }

    [Fact]
    public void Items_that_come_from_the_pool_again_are_blank()
    {
        var rich = new PbItemInfo { Itemid = 3, Isbind = true, Useeventid = 2, Attribute = { Entry(1, 5) }, Diamonddata = { Gem(7) } };
        Fill(RoleBagType.BagNormal, [.. Enumerable.Repeat(rich, 150)]);
        // The second fill brings no attributes or gems, so any that show up are left over from the
        // first. A source of All could wipe them by itself and hide that.
        Fill(RoleBagType.BagNormal, [.. Enumerable.Repeat(new PbItemInfo { Attrsrct = (int)AttributeSrcType.Rune }, 150)]);
        // No object may stand in two places, which would happen if the pool held it twice.
        Assert.Distinct(Bag.ItemList);
        Assert.All(Bag.ItemList, item => Assert.Equal((0, 0), (item.pb_AttrMap.Count, item.pb_DiamondList.Count)));
    }

    /// <summary>
    /// A slash alone and a word without one are refused as illegal, the third as registered twice.
    /// </summary>
    [Theory]
    [InlineData("/", "非法")]
    [InlineData("additem", "非法")]
    [InlineData("/additem", "重复注册")]
    public void A_word_that_cannot_be_an_order_is_not_registered(string word, string reason)
    {
        // Touched first so that the game's own orders, additem among them, are registered, and
        // before Note listens, so that lines logged on the way are not counted.
        _ = Gate.Instance;
        Dbg.Out += Note;
        GmCmdManager.RegisterCellGMCmdKey(word);
        Dbg.Out -= Note;
        Assert.EndsWith($"{reason}Cell GM命令：[{word}]", Assert.Single(_raised));

        void Note(Dbg.LogLevel level, object? line) => _raised.Add($"{line}");
    }

    /// <summary>
    /// The guid follows from the id, so items of the same id share one.
    /// </summary>
    static PbItemInfo Item(int place, int id, int count = 1) => new() { Bagpos = place, Itemid = id, Itemguid = 1000 + id, Count = count };

    static PbEquipAttribute Entry(int source, int value) => new() { Attrsrct = source, Attrvalue = value };

    static PbEquipDiamond Gem(int id) => new() { Diamondid = id };

    void OnError(int code) => _raised.Add($"error {code}");

    void Push(MsgId id, IMessage message) => _self.Receive(id, message);

    void Wear(PbEquipInfo piece) => Push(MsgId.CcEquipBagSendEquipOn, new CC_EquipBagEquipOnSync { EquipChanges = { piece } });

    /// <summary>
    /// Sends the whole content of one bag with a size of 2, however many items there are.
    /// </summary>
    void Fill(RoleBagType type, params PbItemInfo[] items) =>
        Push(MsgId.CcAllItemInBagSync, new CC_AllItemToClientSync { MaxSize = 2, AllIteminfo = new() { Type = type, Bagitem = { items } } });
}

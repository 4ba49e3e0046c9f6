/*
 * Routes each call about items to one of three bags or to the worn equipment. Bag turns a type
 * into its bag, or into null, from which the callers make an empty result or do nothing. Avatar
 * feeds it with server pushes, and the bags replace and free their pooled items as they do so.
 * Item objects handed out here are therefore live and should be looked up again after a push.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The player's items: three bags and what he wears. A type that names no bag reads as an empty one and changes nothing.</summary>
public sealed class BagManager
{
    readonly Map<int, double> m_ItemUseColdDict = new();
    /// <summary>
    /// The number behind a RoleBagType is the index, so types 0 to 2 have a bag. A further type
    /// needs a further element here.
    /// </summary>
    readonly BagInfo[] BagList = [new(), new(), new()];
    readonly EquipBagInfo m_EquipBag = new();

    /// <summary>The cool-downs of use by item id, as the server has sent them.</summary>
    [ForOthers]
    public Map<int, double> ItemUseColdDict => m_ItemUseColdDict;

    public EquipBagInfo EquipBag => m_EquipBag;

    public List<ItemInfo> ItemList => BagList[(int)RoleBagType.BagNormal].ItemList;

    public List<ItemInfo>? GetItemList(RoleBagType type) => Bag(type)?.ItemList;

    public int GetMaxSize(RoleBagType type) => Bag(type)?.MaxSize ?? 0;

    /// <summary>
    /// A push without AllIteminfo goes to the bag with number 0, which is emptied and takes over
    /// the size.
    /// </summary>
    public void ResetWholeBag(CC_AllItemToClientSync msg) => Bag(msg.AllIteminfo?.Type ?? default)?.ResetWholeBag(msg);

    public void DoItemChange(CC_ItemChangeToClientSync msg) => Bag(msg.ItemChanges?.Type ?? default)?.DoItemChange(msg);

    public void DoBagMaxSizeChange(RoleBagType type, int size)
    {
        if (Bag(type) is { } bag)
            bag.MaxSize = size;
    }

    /// <summary>
    /// A negative or too large index gives null, but an empty place inside the list gives a blank
    /// item.
    /// </summary>
    public ItemInfo? GetItemByIndex(int index, RoleBagType type) => GetItemList(type)?.ElementAtOrDefault(index);

    [ForOthers]
    public ItemInfo? GetItemByGuid(long guid, RoleBagType type) => Bag(type)?.GetItemByGuid(guid);

    /// <summary>Looks at what is worn first, then into the bags.</summary>
    public ItemInfo? GetItemByGuidInWholeBag(long guid) =>
        GetEquipByGuid(guid) ?? BagList.Select(bag => bag.GetItemByGuid(guid)).FirstOrDefault(item => item != null);

    public ItemInfo? GetEquipByGuid(long guid) => m_EquipBag.GetEquipInfoByGUID(guid);

    /// <summary>
    /// Adds up the stacks: places with 20 and 5 of the item give 25.
    /// </summary>
    public int GetItemCountByItemID(int itemID, RoleBagType type) => Bag(type)?.GetItemCountByItemID(itemID) ?? 0;

    /// <summary>
    /// An unknown bag gives 0, while a known bag without the item gives -1.
    /// </summary>
    [ForOthers]
    public long GetItemExpireTimeByItemId(int itemID, RoleBagType type) => Bag(type)?.GetItemExpireTimeByItemId(itemID) ?? 0;

    /// <summary>The guid of the first such item in any bag; 0 when there is none.</summary>
    [ForOthers]
    public long GetItemGuiByItemId(int itemId)
    {
        long guid = 0;
        // Goes on while the guid is 0, which is what a bag without the item returns, and stops at
        // the first bag with a positive one.
        for (int i = 0; i < BagList.Length && guid <= 0; i++)
            guid = BagList[i].GetItemGuidByItemId(itemId);
        return guid;
    }

    public void DoEquipChange(CC_EquipBagEquipOnSync msg) => m_EquipBag.DoEquipChange(msg);

    public void DoEquipOff(CC_EquipBagEquipOffSync? msg) => m_EquipBag.DoEquipOff(msg);

    [ForOthers]
    public ItemInfo? GetEquipByType(int type) => m_EquipBag.GetEquipInfoByType(type);

    [ForOthers]
    public Map<int, ItemInfo> GetEquipDic() => m_EquipBag.EquipList;

    /// <summary>
    /// The list is a new one and may be changed freely, but its items are the worn objects
    /// themselves.
    /// </summary>
    public List<ItemInfo> GetEquipList() => [.. m_EquipBag.EquipList.Select(worn => worn.Value)];

    public void UpdateItemUseCold(CC_ItemUseColdTimeSync msg)
    {
        // Each push replaces the whole table, so an item that it leaves out has no cool-down any
        // more.
        m_ItemUseColdDict.Clear();
        foreach (var record in msg.Coldlist)
            m_ItemUseColdDict[record.Itemid] = record.Coldtime;
    }

    public void Reset()
    {
        m_ItemUseColdDict.Clear();
        foreach (var bag in BagList)
            bag.Reset();
        m_EquipBag.Reset();
    }

    /// <summary>
    /// The cast to uint covers both ends with one comparison: -1 becomes 4294967295 and fails like
    /// 3 does.
    /// </summary>
    BagInfo? Bag(RoleBagType type) => (uint)type < BagList.Length ? BagList[(int)type] : null;
}

using System.Diagnostics.CodeAnalysis;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>One bag. An item's position in the list is its place; an empty place holds a blank item.</summary>
public sealed class BagInfo
{
    const int NoSuchPlace = 20803;

    readonly List<ItemInfo> ItemLists = [];
    int m_MaxSize;

    /// <summary>The number of places as the server has announced it. The list may be shorter or longer.</summary>
    public int MaxSize { get => m_MaxSize; set => m_MaxSize = value; }

    public List<ItemInfo> ItemList => ItemLists;

    /// <summary>A new item, which belongs to the caller.</summary>
    [return: NotNullIfNotNull(nameof(record))]
    public static ItemInfo? ConvertFromPbInfo(PbItemInfo? record)
    {
        if (record == null)
            return null;
        var item = ItemInfoPool.Instance.NewData();
        (item.ItemGuid, item.ItemId, item.ItemCount, item.GridIndex) = (record.Itemguid, record.Itemid, record.Count, record.Bagpos);
        (item.IsBind, item.UseEventId, item.EquipScore, item.ExpireTime) = (record.Isbind, record.Useeventid, record.Equipscore, record.ExpireTime);
        item.UpdateEquipAttribute(record);
        return item;
    }

    public void ResetWholeBag(CC_AllItemToClientSync msg)
    {
        ClearItems();
        MaxSize = msg.MaxSize;
        for (int i = 0; i < msg.AllIteminfo?.Bagitem.Count; i++)
            ItemLists.Add(ConvertFromPbInfo(msg.AllIteminfo.Bagitem[i]));
    }

    public void DoItemChange(CC_ItemChangeToClientSync msg)
    {
        for (int i = 0; i < msg.ItemChanges?.Bagitem.Count; i++)
        {
            var record = msg.ItemChanges.Bagitem[i];
            if (record.Bagpos < 0)
                continue;
            if (record.Count > 0)
            {
                AddItem(ConvertFromPbInfo(record));
            }
            else if (record.Bagpos < ItemLists.Count)
            {
                ItemLists[record.Bagpos].Reset();
                ItemLists[record.Bagpos] = ItemInfoPool.Instance.NewData();
            }
        }
    }

    public ItemInfo? GetItemByGuid(long guid) => ItemLists.Find(item => item.ItemGuid == guid);

    public int GetItemCountByItemID(int itemID)
    {
        int count = 0;
        foreach (var item in ItemLists)
            count += item.ItemId == itemID ? item.ItemCount : 0;
        return count;
    }

    /// <summary>That of the first such item; -1 when there is none.</summary>
    public long GetItemExpireTimeByItemId(int itemID) => First(itemID)?.ExpireTime ?? -1;

    /// <summary>That of the first such item; 0 when there is none.</summary>
    public long GetItemGuidByItemId(int itemID) => First(itemID)?.ItemGuid ?? 0;

    public void Reset()
    {
        MaxSize = 0;
        ClearItems();
    }

    ItemInfo? First(int itemID) => ItemLists.Find(item => item.ItemId == itemID);

    int AddItem(ItemInfo item)
    {
        if (item.GridIndex < 0 || item.GridIndex > ItemLists.Count)
            return NoSuchPlace;
        if (item.GridIndex == ItemLists.Count)
        {
            ItemLists.Add(item);
        }
        else
        {
            ItemLists[item.GridIndex].Free();
            ItemLists[item.GridIndex] = item;
        }
        return 0;
    }

    void ClearItems()
    {
        foreach (var item in ItemLists)
            item.Free();
        ItemLists.Clear();
    }
}

using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The worn equipment.</summary>
public sealed class EquipBagInfo
{
    readonly Map<int, ItemInfo> m_EquipList = new();
    int m_TotalEquipScore;

    /// <summary>As the server has announced it; never added up here.</summary>
    public int TotalEquipScore { get => m_TotalEquipScore; set => m_TotalEquipScore = value; }

    /// <summary>The pieces by their <see cref="ZqMaterialSubType"/>.</summary>
    public Map<int, ItemInfo> EquipList => m_EquipList;

    /// <summary>A new item, which belongs to the caller.</summary>
    public static ItemInfo ConvertEquipFromPb(PbEquipInfo record)
    {
        var item = ItemInfoPool.Instance.NewData();
        (item.ItemGuid, item.ItemId, item.ItemCount, item.IsBind, item.EquipScore) = (record.Itemguid, record.Itemid, 1, record.Isbind, record.Equipscore);
        item.UpdateEquipAttribute(record);
        return item;
    }

    /// <summary>A piece that is worn already stays the same object, and takes over what its record says.</summary>
    public void DoEquipChange(CC_EquipBagEquipOnSync msg)
    {
        for (int i = 0; i < msg.EquipChanges.Count; i++)
        {
            var record = msg.EquipChanges[i];
            var worn = GetEquipInfoByType(record.Subtype);
            if (worn?.ItemGuid == record.Itemguid)
            {
                (worn.IsBind, worn.EquipScore) = (record.Isbind, record.Equipscore);
                worn.UpdateEquipAttribute(record);
                continue;
            }
            worn?.Free();
            m_EquipList[record.Subtype] = ConvertEquipFromPb(record);
        }
    }

    public void DoEquipOff(CC_EquipBagEquipOffSync? msg)
    {
        if (msg == null)
            return;
        GetEquipInfoByType(msg.Subtype)?.Free();
        m_EquipList.Remove(msg.Subtype);
    }

    public ItemInfo? GetEquipInfoByType(int type) => m_EquipList.TryGetValue(type, out var item) ? item : null;

    public ItemInfo? GetEquipInfoByGUID(long guid) => m_EquipList.FirstOrDefault(worn => worn.Value.ItemGuid == guid).Value;

    public void Reset()
    {
        TotalEquipScore = 0;
        foreach (var (_, item) in m_EquipList)
            item.Free();
        m_EquipList.Clear();
    }
}

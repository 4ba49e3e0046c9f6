using Google.Protobuf.Collections;
using Oxnyl.Client;
using Q7GameMessage;
using static System.FormattableString;

namespace ZqNetWork;

/// <summary>An item in a place of a bag, or a worn piece. Items are pooled: keep the guid, not the object.</summary>
public sealed class ItemInfo
{
    readonly List<DiamondInfo> m_DiamondList = [];
    readonly Map<int, List<EquipAttribute>> m_AttrMap = new();
    long m_ItemGuid, m_ExpireTime;
    int m_ItemId, m_ItemCount, m_GridIndex, m_EquipScore, m_UseEventId;
    bool m_IsBind;

    public long ItemGuid { get => m_ItemGuid; set => m_ItemGuid = value; }

    public int ItemId { get => m_ItemId; set => m_ItemId = value; }

    public int ItemCount { get => m_ItemCount; set => m_ItemCount = value; }

    /// <summary>Its place in the bag; 0 for worn pieces and empty places.</summary>
    public int GridIndex { get => m_GridIndex; set => m_GridIndex = value; }

    public bool IsBind { get => m_IsBind; set => m_IsBind = value; }

    public int EquipScore { get => m_EquipScore; set => m_EquipScore = value; }

    public long ExpireTime { get => m_ExpireTime; set => m_ExpireTime = value; }

    /// <summary>The event that the server has prepared for its use; 0 when there is none.</summary>
    public int UseEventId { get => m_UseEventId; set => m_UseEventId = value; }

    public List<DiamondInfo> pb_DiamondList => m_DiamondList;

    /// <summary>The attribute entries by their <see cref="AttributeSrcType"/>.</summary>
    public Map<int, List<EquipAttribute>> pb_AttrMap => m_AttrMap;

    /// <summary>Whether this stands for an empty place.</summary>
    public bool IsNullItem() => ItemId == 0;

    public void UpdateEquipAttribute(PbItemInfo record) => Update(record.Attrsrct, record.Attribute, record.Diamonddata);

    public void UpdateEquipAttribute(PbEquipInfo record) => Update((int)AttributeSrcType.All, record.Attribute, record.Diamonddata);

    public void AddSingleEquipAttribute(EquipAttribute entry)
    {
        if (!m_AttrMap.TryGetValue(entry.AttrSrc, out var group))
            m_AttrMap[entry.AttrSrc] = group = [];
        group.Add(entry);
    }

    public void Reset()
    {
        m_ItemGuid = m_ExpireTime = m_ItemId = m_ItemCount = m_GridIndex = m_EquipScore = m_UseEventId = 0;
        m_IsBind = false;
        foreach (var gem in m_DiamondList)
            gem.Free();
        foreach (var (_, group) in m_AttrMap)
        {
            foreach (var entry in group)
                entry.Free();
        }
        ClearAttributeBySrcType((int)AttributeSrcType.All);
    }

    /// <summary>Empties the item and gives it back to its pool.</summary>
    internal void Free()
    {
        Reset();
        ItemInfoPool.Instance.RecyleData(this);
    }

    /// <summary>All about the item, for a tester's eyes. It only looks like JSON.</summary>
    internal string ToJosn()
    {
        string gems = string.Concat(m_DiamondList.Select(gem => $"\n\t\t{gem.ToJson()},"));
        string groups = string.Concat(m_AttrMap.Select(group =>
            Invariant($"\n\t{{ AttrSrc:\t{group.Key}, Attrs: {string.Concat(group.Value.Select(entry => $"\n\t\t\t{entry.ToJson()},"))} \n\t}}")));
        return "{\n" + Line("index", GridIndex) + Line("guid", ItemGuid) + Line("id", ItemId) + Line("count", ItemCount) + Line("bind", IsBind)
            + Line("score", EquipScore) + (gems == "" ? "" : Line("diamond", gems)) + (groups == "" ? "" : $"\tattr:\t{groups}\n") + "}\n";

        static string Line(string key, object value) => Invariant($"\t{key}:\t{value},\n");
    }

    void Update(int source, RepeatedField<PbEquipAttribute> entries, RepeatedField<PbEquipDiamond> gems)
    {
        ClearAttributeBySrcType(source);
        for (int i = 0; i < entries.Count; i++)
            AddSingleEquipAttribute(EquipAttribute.ConvertFromPb(entries[i]));
        for (int i = 0; i < gems.Count; i++)
            m_DiamondList.Add(DiamondInfo.ConvertFromPb(gems[i]));
    }

    void ClearAttributeBySrcType(int source)
    {
        switch ((AttributeSrcType)source)
        {
            case AttributeSrcType.All:
                m_AttrMap.Clear();
                m_DiamondList.Clear();
                break;
            case AttributeSrcType.Diamond:
                m_DiamondList.Clear();
                break;
            // Only one refining of the entries can wait for the player's decision.
            case AttributeSrcType.SaveAllEntry or AttributeSrcType.SaveSingleEntry:
                m_AttrMap.Remove((int)AttributeSrcType.SaveAllEntry);
                m_AttrMap.Remove((int)AttributeSrcType.SaveSingleEntry);
                break;
            default:
                m_AttrMap.Remove(source);
                break;
        }
    }
}

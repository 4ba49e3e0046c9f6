using Q7GameMessage;

namespace ZqNetWork;

/// <summary>One attribute entry of an item, a gem or an arena rune.</summary>
public sealed class EquipAttribute
{
    int m_AttrSrc, m_AttrId, m_AttrAddType, m_AttrValue, m_AttrIndex;

    /// <summary>Where the entry comes from: an <see cref="AttributeSrcType"/>.</summary>
    public int AttrSrc { get => m_AttrSrc; set => m_AttrSrc = value; }

    public int AttrId { get => m_AttrId; set => m_AttrId = value; }

    public int AttrAddType { get => m_AttrAddType; set => m_AttrAddType = value; }

    public int AttrValue { get => m_AttrValue; set => m_AttrValue = value; }

    public int AttrIndex { get => m_AttrIndex; set => m_AttrIndex = value; }

    public void Reset() => m_AttrSrc = m_AttrId = m_AttrAddType = m_AttrValue = m_AttrIndex = 0;

    internal static EquipAttribute ConvertFromPb(PbEquipAttribute record)
    {
        var entry = EquipAttributePool.Instance.NewData();
        (entry.AttrSrc, entry.AttrId, entry.AttrAddType) = (record.Attrsrct, record.Attrid, record.Addtype);
        (entry.AttrValue, entry.AttrIndex) = (record.Attrvalue, record.Attrindex);
        return entry;
    }

    /// <summary>Empties the entry and gives it back to its pool.</summary>
    internal void Free()
    {
        Reset();
        EquipAttributePool.Instance.RecyleData(this);
    }

    internal string ToJson() => FormattableString.Invariant(
        $"{{ AttrIndex:\t{AttrIndex},\tAttrId: {AttrId},\tAttrAddType:\t{AttrAddType},\tAttrValue:\t{AttrValue} }}");
}

/*
 * Describes a gem by its id, its socket and a list of attribute entries. Gems and entries come
 * from separate pools: ConvertFromPb takes both out, and Free gives both back. Whoever receives a
 * gem has to free it once and not use it afterwards.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>A gem that is set into an item.</summary>
public sealed class DiamondInfo
{
    readonly List<EquipAttribute> m_AttrList = [];
    int m_DiamondId, m_InsetPos;

    public int DiamondId { get => m_DiamondId; set => m_DiamondId = value; }

    /// <summary>The socket that it sits in.</summary>
    public int InsetPos { get => m_InsetPos; set => m_InsetPos = value; }

    public List<EquipAttribute> GetAttrList() => m_AttrList;

    public void Reset()
    {
        m_DiamondId = m_InsetPos = 0;
        // The entries return to their own pool before the list forgets them.
        foreach (var entry in m_AttrList)
            entry.Free();
        m_AttrList.Clear();
    }

    internal static DiamondInfo ConvertFromPb(PbEquipDiamond record)
    {
        // The entries below are added without clearing the list, which relies on Free having
        // emptied the gem before it was pooled.
        var gem = DiamondInfoPool.Instance.NewData();
        (gem.DiamondId, gem.InsetPos) = (record.Diamondid, record.Insetpos);
        for (int i = 0; i < record.Addattr.Count; i++)
            gem.m_AttrList.Add(EquipAttribute.ConvertFromPb(record.Addattr[i]));
        return gem;
    }

    /// <summary>Empties the gem and gives it back to its pool.</summary>
    internal void Free()
    {
        // Emptying comes first, because once the gem is in the pool another caller may be given
        // it.
        Reset();
        DiamondInfoPool.Instance.RecyleData(this);
    }

    internal string ToJson() => FormattableString.Invariant(
        $"{{ Pos:\t{InsetPos},\tDiamondId:\t{DiamondId},\tAttr:\t{string.Concat(m_AttrList.Select(entry => entry.ToJson() + ",\t"))} }}");
}

using Q7GameMessage;

namespace ZqNetWork;

/// <summary>An entry of the exchange market.</summary>
public sealed class BourseItemInfo
{
    ItemInfo? m_Item;
    int m_PerPrice, m_AttentNum;
    ZqBourseItemState m_CurState;
    bool m_IsAttent;
    double m_PublicEndTime;

    public ItemInfo? ItemData { get => m_Item; set => m_Item = value; }

    public int PerPrice { get => m_PerPrice; set => m_PerPrice = value; }

    /// <summary>How many players follow it.</summary>
    public int AttentNum { get => m_AttentNum; set => m_AttentNum = value; }

    public ZqBourseItemState CurState { get => m_CurState; set => m_CurState = value; }

    /// <summary>Whether this player follows it.</summary>
    public bool IsAttent { get => m_IsAttent; set => m_IsAttent = value; }

    /// <summary>Until then it is only shown.</summary>
    public double PublicEndTime { get => m_PublicEndTime; set => m_PublicEndTime = value; }

    /// <summary>Records without an item are left out.</summary>
    internal static IEnumerable<BourseItemInfo> From(IEnumerable<PbBourseItemInfo> records, bool withPublicEnd) =>
        records.Where(record => record.ItemData != null).Select(record => new BourseItemInfo
        {
            ItemData = BagInfo.ConvertFromPbInfo(record.ItemData),
            PerPrice = record.PerPrice,
            AttentNum = record.AttentNum,
            CurState = record.CurState,
            IsAttent = record.InAttent,
            PublicEndTime = withPublicEnd ? record.PublicEndtime : 0,
        });
}

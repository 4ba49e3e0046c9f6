/*
 * Keeps the market page shown last, with the query that led to it, so that Gate can ask for the
 * same page again. SetData replaces the page as a whole, while the update methods change single
 * entries found by item guid. The sell counts are separate: Gate fills them, and a new page leaves
 * them alone.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The page of the exchange market that came last, and how much of each kind is on sale.</summary>
public sealed class BourseSystem
{
    readonly List<BourseItemInfo> m_BourseItemList = [];
    readonly Dictionary<int, int> m_BourseItemSellCount = [];
    ZqBourseItemPageType m_PageType;
    ZqBourseItemSortType m_SortType;
    int m_ItemId, m_PageIndex, m_TotalPageNum;

    public List<BourseItemInfo> BourseItemList => m_BourseItemList;

    public Dictionary<int, int> BourseItemSellCount => m_BourseItemSellCount;

    public ZqBourseItemPageType PageType => m_PageType;

    public int ItemId => m_ItemId;

    public int PageIndex => m_PageIndex;

    public ZqBourseItemSortType SortType => m_SortType;

    [ForOthers]
    public int TotalPageNum => m_TotalPageNum;

    public void SetData(BC_BourseItemListResp page)
    {
        (m_PageType, m_ItemId, m_PageIndex, m_SortType, m_TotalPageNum) = (page.PageType, page.ItemId, page.PageIndex, page.SortType, page.TotalPageNum);
        m_BourseItemList.Clear();
        m_BourseItemList.AddRange(BourseItemInfo.From(page.ItemData, withPublicEnd: true));
    }

    public void UpdateBourseItemAttent(long itemGuid, bool isAttent)
    {
        // The item may be on another page than the one held; then there is nothing to change.
        if (Find(itemGuid) is not { } entry)
            return;
        entry.IsAttent = isAttent;
        entry.AttentNum += isAttent ? 1 : -1;
    }

    /// <summary>
    /// A count of 0 does not remove the entry. ItemData cannot be null after Find, because an entry
    /// without an item matches no guid.
    /// </summary>
    public void UpdateBourseItemCount(long itemGuid, int count) => Find(itemGuid)?.ItemData!.ItemCount = count;

    internal void Reset()
    {
        SetData(new());
        // Needs its own step, since SetData does not touch the counts.
        m_BourseItemSellCount.Clear();
    }

    BourseItemInfo? Find(long itemGuid) => m_BourseItemList.Find(entry => entry.ItemData?.ItemGuid == itemGuid);
}

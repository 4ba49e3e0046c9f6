/*
 * Keeps the player's stall and his sales, which arrive in two separate messages. SetStallData
 * replaces the entries and SetDealRecordData the records, so either can come first. Both refill
 * the same collections, whose references therefore stay valid.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The player's own stall at the exchange market, and what it has sold.</summary>
public sealed class BourseStallInfo
{
    readonly Dictionary<int, BourseItemInfo> m_StallItemDict = [];
    readonly List<BourseRecordInfo> m_RecordList = [];
    int m_StallNum, m_TotalDealCurrency;
    double m_FirstSaleItemTime;

    /// <summary>How many entries he may have.</summary>
    public int StallNum { get => m_StallNum; set => m_StallNum = value; }

    public int TotalDealCurrency => m_TotalDealCurrency;

    [ForOthers]
    public double FirstSaleItemTime => m_FirstSaleItemTime;

    /// <summary>Numbered from 1.</summary>
    public Dictionary<int, BourseItemInfo> StallItemDict => m_StallItemDict;

    /// <summary>The oldest first.</summary>
    public List<BourseRecordInfo> RecordList => m_RecordList;

    /// <summary>
    /// Times 100 and 250 give -1. A comparison with null is false both ways, so a null record
    /// counts as equal to any other.
    /// </summary>
    public static int RecordSortRule(BourseRecordInfo? first, BourseRecordInfo? second) =>
        first?.SaleTime < second?.SaleTime ? -1 : first?.SaleTime > second?.SaleTime ? 1 : 0;

    public void SetStallData(CB_BourseGetSelfStallInfoSync stall)
    {
        (m_StallNum, m_FirstSaleItemTime) = (stall.StallNum, stall.FirstSaleitemTime);
        m_StallItemDict.Clear();
        // The count is read before the entry is added, so the first gets 1. Records without an
        // item are dropped beforehand and leave no gap in the numbers.
        foreach (var entry in BourseItemInfo.From(stall.StallItem, withPublicEnd: false))
            m_StallItemDict[m_StallItemDict.Count + 1] = entry;
    }

    public void SetDealRecordData(CB_BourseGetSelfDealRecordSync deals)
    {
        m_TotalDealCurrency = deals.TotalSaleCurrency;
        m_RecordList.Clear();
        m_RecordList.AddRange(deals.RecordData.Select(deal =>
            new BourseRecordInfo { ItemId = deal.ItemId, Count = deal.Count, TotalPrice = deal.TotalPrice, SaleTime = deal.SaleTime, CurState = deal.CurState }));
        m_RecordList.Sort(RecordSortRule);
    }

    /// <summary>
    /// Empty messages run through the usual setters, which zeroes the numbers and empties both
    /// collections.
    /// </summary>
    internal void Reset()
    {
        SetStallData(new());
        SetDealRecordData(new());
    }
}

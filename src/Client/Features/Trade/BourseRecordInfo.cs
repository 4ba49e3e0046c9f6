/*
 * Holds one past sale as plain values; BourseStallInfo.SetDealRecordData creates it and sorts by
 * SaleTime, so a later change of that time does not move it in the list.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>A sale at the player's stall.</summary>
public sealed class BourseRecordInfo
{
    int m_ItemId, m_Count, m_TotalPrice;
    double m_SaleTime;
    ZqBourseRecordState m_CurState;

    public int ItemId { get => m_ItemId; set => m_ItemId = value; }

    public int Count { get => m_Count; set => m_Count = value; }

    public int TotalPrice { get => m_TotalPrice; set => m_TotalPrice = value; }

    public double SaleTime { get => m_SaleTime; set => m_SaleTime = value; }

    public ZqBourseRecordState CurState { get => m_CurState; set => m_CurState = value; }
}

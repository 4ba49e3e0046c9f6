/*
 * Sends bids and keeps one BidDeskInfo in step with the server's pushes. Item and record pushes
 * change the held desk piece by piece; HandleBidDeskSync rebuilds it whole. Each handler first
 * calls Watch, which empties the desk when the push is for another one, and raises its events
 * last.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The bid desk for loot. When a push does not fit what is held, the whole desk is asked for, and its answer brings the events.</summary>
public partial class Gate
{
    readonly BidDeskInfo m_CurBidDesk = new();

    public BidDeskInfo CurBidDesk => m_CurBidDesk;

    /// <param name="handCount">By how many steps the price is raised.</param>
    public void BidItemGivePrice(long deskId, long itemGuid, int handCount) =>
        BaseRPC<CB_BidItemReq>(MsgId.CbBidItemGivePrice, m => (m.BidDeskId, m.ItemGuid, m.HandCount) = (deskId, itemGuid, handCount));

    public void BidItemGiveUp(long deskId, long itemGuid) =>
        BaseRPC<CB_BidItemGiveUpReq>(MsgId.CbBidItemGiveUp, m => (m.BidDeskId, m.ItemGuid) = (deskId, itemGuid));

    /// <summary>
    /// Request and answer share one MsgId; the answer arrives in HandleBidDeskSync.
    /// </summary>
    public void GetBidDeskInfo(long deskId) => BaseRPC<CB_GetBidDeskInfo>(MsgId.BcGetBidDeskInfo, m => m.BidDeskId = deskId);

    void RegisterBidMsg()
    {
        On<BC_BidItemsSync>(MsgId.BcBidItemSync, HandleBidItemSync);
        On<BC_BidRecordSync>(MsgId.BcBidRecordSync, HandleBidRecordSync);
        On<BC_BidDeskInfoSync>(MsgId.BcGetBidDeskInfo, HandleBidDeskSync);
        Resetting += m_CurBidDesk.Reset;
    }

    void HandleBidItemSync(BC_BidItemsSync push)
    {
        m_CurBidDesk.Watch(push.BidDeskId, push.ClearOld);
        foreach (var item in push.BidItems)
        {
            // Unknown items may be added only when the push has just cleared the desk. Otherwise
            // one unknown guid stops the loop: items before it are already updated, but no event
            // is raised until the whole desk arrives.
            if (!m_CurBidDesk.Update(item, push.ClearOld))
            {
                GetBidDeskInfo(push.BidDeskId);
                return;
            }
        }
        AnnounceBidItems();
    }

    void HandleBidRecordSync(BC_BidRecordSync push)
    {
        m_CurBidDesk.Watch(push.BidDeskId, false);
        foreach (var record in push.BidRecords)
        {
            // Indexes start at 0, so the count is the next one expected. With 3 records held,
            // index 3 fits, while index 5 shows that some are missing.
            if (record.Index > m_CurBidDesk.BidRecords.Count)
            {
                GetBidDeskInfo(push.BidDeskId);
                return;
            }
            m_CurBidDesk.Add(record);
        }
        AnnounceBidRecords();
    }

    void HandleBidDeskSync(BC_BidDeskInfoSync push)
    {
        // Emptied even for the same desk, because Add appends and would double the records.
        m_CurBidDesk.Watch(push.BidDeskId, true);
        foreach (var item in push.BidItems)
            m_CurBidDesk.Update(item, true);
        foreach (var record in push.BidRecords)
            m_CurBidDesk.Add(record);
        AnnounceBidItems();
        AnnounceBidRecords();
    }

    void AnnounceBidItems() => Raise(EntityEventType.CustomBidChange, m_CurBidDesk);

    void AnnounceBidRecords() => Raise(EntityEventType.CustomBidRecord, m_CurBidDesk.BidRecords);
}

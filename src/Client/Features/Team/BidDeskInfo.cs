using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The one desk of loot that this client watches, with all that has happened at it.</summary>
public sealed class BidDeskInfo
{
    /// <summary>0 for none.</summary>
    public long BidDeskId;
    public readonly List<BidItemInfo> BidItems = [];
    public readonly List<BidItemRecord> BidRecords = [];
    readonly Dictionary<long, BidItemInfo> byGuid = [];

    public void Reset()
    {
        BidDeskId = 0;
        BidItems.Clear();
        byGuid.Clear();
        BidRecords.Clear();
    }

    /// <summary>Turns to this desk: what is held of another one is forgotten.</summary>
    internal void Watch(long deskId, bool anew)
    {
        if (anew || deskId != BidDeskId)
            Reset();
        BidDeskId = deskId;
    }

    /// <returns>False when the item is not held and may not be added.</returns>
    internal bool Update(PbBidItem info, bool mayAdd)
    {
        var item = byGuid.GetValueOrDefault(info.ItemGuid);
        if (item == null && mayAdd)
            BidItems.Add(item = byGuid[info.ItemGuid] = new BidItemInfo());
        item?.UpdateFromPb(info);
        return item != null;
    }

    internal void Add(PbBidRecord info)
    {
        var record = new BidItemRecord();
        record.ConvertFromPb(info);
        BidRecords.Add(record);
    }
}

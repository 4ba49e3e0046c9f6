/*
 * Holds one item of the bid desk as the last record described it. BidDeskInfo keeps one object for
 * each item guid and calls UpdateFromPb on it again, so references to it stay valid.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>An item on the bid desk.</summary>
public sealed class BidItemInfo
{
    public long ItemGuid;
    public int ItemId, ItemCount, FloorPrice;
    public long FinalOwner;
    public string FinalNick = "";
    public int FinalPrice;
    public bool IsBiding, IsSold;
    public ZqCurrencyType BidCurrencyType;

    /// <summary>By this device's clock.</summary>
    public DateTime BidEndTime;
    public readonly List<long> GiveUpList = [];

    /// <summary>
    /// Never negative: an end 5 seconds ago gives 0, as does an item that was never updated.
    /// </summary>
    public double SecondsLeft => Math.Max(0, (BidEndTime - DateTime.Now).TotalSeconds);

    public void UpdateFromPb(PbBidItem info)
    {
        (ItemGuid, ItemId, ItemCount, BidCurrencyType) = (info.ItemGuid, info.ItemId, info.ItemCount, (ZqCurrencyType)info.CnyType);
        (FloorPrice, FinalPrice, FinalOwner, FinalNick) = (info.FloorPrice, info.FinalPrice, info.FinalOwner, info.FinalNick);
        (BidEndTime, IsBiding, IsSold) = (DateTime.Now.AddMilliseconds(info.LastBidTime), info.IsBiding, info.IsSold);
        // Replaced, not merged, or earlier guids would be listed twice.
        GiveUpList.Clear();
        GiveUpList.AddRange(info.GiveupList);
    }
}

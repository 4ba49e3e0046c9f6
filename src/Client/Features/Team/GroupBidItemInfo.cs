using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Loot that the members of a gold group bid on.</summary>
public sealed class GroupBidItemInfo
{
    public long ItemGuid;
    public int ItemId, ItemCount;

    /// <summary>In the order of their arrival, each index once.</summary>
    public readonly List<GroupBidItemRecord> BidRecords = [];

    /// <summary>Each bidder's highest bid.</summary>
    public readonly Map<long, GroupBidItemRecord> PersonalTopPrice = new();
    public readonly List<long> GiveUpList = [];
    public int FloorPrice;
    public long FinalOwner;
    public int FinalPrice;

    /// <summary>By this device's clock.</summary>
    public DateTime BidEndTime;
    public bool IsBiding, IsSold;
    public int BossId;
    readonly Dictionary<int, GroupBidItemRecord> byIndex = [];

    public double SecondsLeft => Math.Max(0, (BidEndTime - DateTime.Now).TotalSeconds);

    /// <summary>Bids add up; all else is replaced.</summary>
    public void UpdateFromPbInfo(PbGroupBidItemInfo? info)
    {
        if (info == null)
            return;
        (ItemGuid, ItemId, ItemCount, BossId) = (info.ItemGuid, info.ItemId, info.ItemCount, info.BossId);
        (FloorPrice, FinalPrice, FinalOwner, IsBiding, IsSold) = (info.FloorPrice, info.FinalPrice, info.FinalOwner, info.IsBiding, info.IsSold);
        BidEndTime = DateTime.Now.AddMilliseconds(info.LastBidTime);
        foreach (var bid in info.BidRecords)
            Add(new GroupBidItemRecord(bid.Index, bid.RoleGuid, bid.NickName, bid.Price, bid.Final, bid.ForKnight));
        GiveUpList.Clear();
        GiveUpList.AddRange(info.GiveUpList);
    }

    /// <summary>The bid that is held under the same index, if any.</summary>
    [ForOthers]
    public GroupBidItemRecord? GetContainsRecord(GroupBidItemRecord? record) => record == null ? null : byIndex.GetValueOrDefault(record.Index);

    void Add(GroupBidItemRecord record)
    {
        if (!byIndex.TryAdd(record.Index, record))
            return;
        BidRecords.Add(record);
        if (!PersonalTopPrice.TryGetValue(record.RoleGuid, out var top) || top.Price < record.Price)
            PersonalTopPrice[record.RoleGuid] = record;
    }
}

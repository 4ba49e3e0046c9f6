using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>One piece of loot on a bid desk.</summary>
/// <param name="shares">The members when it was won, with their percent: only they bid on it, and only they share what it brings.</param>
public sealed class Lot(long guid, Goods goods, int bossId, int floorPrice, Dictionary<Role, int> shares)
{
    public long Guid { get; } = guid;

    public Goods Goods { get; } = goods;

    public int FloorPrice { get; } = floorPrice;

    public Dictionary<Role, int> Shares { get; } = shares;

    /// <summary>Who had paid a deposit on the item when its turn came.</summary>
    public List<Role> Lords { get; } = [];

    public bool IsForLords { get; set; }

    public List<PbGroupBidRecord> Bids { get; } = [];

    public HashSet<Role> Passed { get; } = [];

    /// <summary>Who has bid most. The desk holds his gold.</summary>
    public Role? Leader { get; set; }

    public int Price { get; set; }

    /// <summary>None before its turn and after it.</summary>
    public DateTimeOffset? End { get; set; }

    public bool IsOver { get; set; }

    public PbBidItem Describe(DateTimeOffset now) => new()
    {
        ItemGuid = Guid,
        ItemId = Goods.ItemId,
        ItemCount = (int)Goods.Count,
        CnyType = (int)ZqCurrencyType.GambleGold,
        FloorPrice = FloorPrice,
        FinalPrice = Price,
        FinalOwner = Leader?.Guid ?? 0,
        FinalNick = Leader?.Name ?? "",
        LastBidTime = MillisecondsLeft(now),
        IsBiding = End != null,
        IsSold = IsOver && Leader != null,
        GiveupList = { Passed.Select(role => role.Guid) },
    };

    public PbGroupBidItemInfo DescribeForGroup(DateTimeOffset now) => new()
    {
        ItemGuid = Guid,
        ItemId = Goods.ItemId,
        ItemCount = (int)Goods.Count,
        BossId = bossId,
        FloorPrice = FloorPrice,
        FinalPrice = Price,
        FinalOwner = Leader?.Guid ?? 0,
        LastBidTime = MillisecondsLeft(now),
        IsBiding = End != null,
        IsSold = IsOver && Leader != null,
        BidRecords = { Bids },
        GiveUpList = { Passed.Select(role => role.Guid) },
    };

    /// <summary>Notes a bid of the leader; the final one says that he has won.</summary>
    public void Note(bool isFinal) => Bids.Add(new PbGroupBidRecord
    {
        Index = Bids.Count,
        RoleGuid = Leader!.Guid,
        NickName = Leader.Name,
        Price = Price,
        Final = isFinal,
        ForKnight = !Lords.Contains(Leader),
    });

    int MillisecondsLeft(DateTimeOffset now) => (int)Math.Max(0, (End - now)?.TotalMilliseconds ?? 0);
}

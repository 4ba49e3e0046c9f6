namespace ZqNetWork;

/// <summary>A bid on loot of a gold group.</summary>
public sealed class GroupBidItemRecord(int index, long guid, string nick, int price, bool isFinal, bool isKnight)
{
    /// <summary>Its number among the bids on this item.</summary>
    public int Index = index;
    public long RoleGuid = guid;
    public string NickName = nick;
    public int Price = price;
    public bool IsFinal = isFinal, IsForKnight = isKnight;
}

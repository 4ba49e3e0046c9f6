using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>An item at a stall. It is shown from its beginning, and can be bought from its opening to its end.</summary>
/// <param name="price">In gold, for one.</param>
public sealed class Offer(Role seller, Item item, int price, DateTimeOffset begin, DateTimeOffset opening, DateTimeOffset end)
{
    public Role Seller { get; } = seller;

    public Item Item { get; } = item;

    public int Price { get; } = price;

    public DateTimeOffset Begin { get; } = begin;

    public DateTimeOffset Opening { get; } = opening;

    internal HashSet<Role> Followers { get; } = [];

    public ZqBourseItemState StateAt(DateTimeOffset now) =>
        now < Opening ? ZqBourseItemState.Public : now < end ? ZqBourseItemState.OnSale : ZqBourseItemState.OutDate;

    internal PbBourseItemInfo Record(Role reader, DateTimeOffset now) => new()
    {
        ItemData = Item.Record(),
        PerPrice = Price,
        AttentNum = Followers.Count,
        CurState = StateAt(now),
        InAttent = Followers.Contains(reader),
        PublicEndtime = Opening.ToUnixTimeSeconds(),
    };
}

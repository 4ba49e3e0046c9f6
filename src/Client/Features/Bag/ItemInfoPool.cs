namespace ZqNetWork;

public sealed class ItemInfoPool : BaseDataPool<ItemInfo>
{
    ItemInfoPool() => Init(100);

    public static ItemInfoPool Instance { get; } = new();
}

/*
 * Keeps the one shared pool that ItemInfo.Free gives items back to.
 */
namespace ZqNetWork;

public sealed class ItemInfoPool : BaseDataPool<ItemInfo>
{
    ItemInfoPool() { }

    public static ItemInfoPool Instance { get; } = new();
}

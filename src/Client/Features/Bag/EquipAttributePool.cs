/*
 * Shares one pool of attribute entries between items, gems and runes.
 */
namespace ZqNetWork;

public sealed class EquipAttributePool : BaseDataPool<EquipAttribute>
{
    EquipAttributePool() { }

    public static EquipAttributePool Instance { get; } = new();
}

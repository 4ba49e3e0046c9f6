namespace ZqNetWork;

public sealed class EquipAttributePool : BaseDataPool<EquipAttribute>
{
    EquipAttributePool() => Init(200);

    public static EquipAttributePool Instance { get; } = new();
}

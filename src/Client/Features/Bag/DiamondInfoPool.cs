namespace ZqNetWork;

public sealed class DiamondInfoPool : BaseDataPool<DiamondInfo>
{
    DiamondInfoPool() => Init(64);

    public static DiamondInfoPool Instance { get; } = new();
}

/*
 * Shares one pool of gems, as the private constructor prevents others.
 */
namespace ZqNetWork;

public sealed class DiamondInfoPool : BaseDataPool<DiamondInfo>
{
    DiamondInfoPool() { }

    public static DiamondInfoPool Instance { get; } = new();
}

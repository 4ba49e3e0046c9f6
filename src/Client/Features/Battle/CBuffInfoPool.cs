/*
 * Shares one pool of buffs between CBuffInfo.ConvertFromPb, which takes, and Free, which returns.
 */
namespace ZqNetWork;

public sealed class CBuffInfoPool : BaseDataPool<CBuffInfo>
{
    CBuffInfoPool() { }

    public static CBuffInfoPool Instance { get; } = new();
}

/*
 * Shares one pool of magic entries, to which CBuffInfo.Reset returns them.
 */
namespace ZqNetWork;

public sealed class CBuffMagicInfoPool : BaseDataPool<CBuffMagicInfo>
{
    CBuffMagicInfoPool() { }

    public static CBuffMagicInfoPool Instance { get; } = new();
}

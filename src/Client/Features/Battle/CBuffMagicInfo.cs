/*
 * Copies one effect of a buff from its message into a pooled object. The CBuffInfo that lists it
 * also returns it, so a reference must not be kept beyond that buff's life.
 */
using System.Diagnostics.CodeAnalysis;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>One of the things that a buff on an avatar does.</summary>
public sealed class CBuffMagicInfo
{
    public int MagicId, CurIndex, DurTime;

    [return: NotNullIfNotNull(nameof(pbInfo))]
    public static CBuffMagicInfo? ConvertFromPb(PbBuffMagicInfo? pbInfo)
    {
        if (pbInfo == null)
            return null;
        var magic = CBuffMagicInfoPool.Instance.NewData();
        (magic.MagicId, magic.CurIndex, magic.DurTime) = (pbInfo.MagicId, pbInfo.CurIndex, pbInfo.DurTime);
        return magic;
    }

    /// <summary>
    /// Only zeroes the fields; CBuffInfo.Reset hands the object back afterwards.
    /// </summary>
    public void Reset() => MagicId = CurIndex = DurTime = 0;
}

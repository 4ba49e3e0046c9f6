/*
 * Takes the first pool item of a message through a shared static holder.
 */
using Oxnyl.Protocol;

namespace Q7GameMessage;

public partial class CC_GambleDataSync : IFrequent
{
    static readonly Refilled<BonusPoolDataItem> _pool = new();

    /// <summary>A table has one pool.</summary>
    bool IFrequent.Take(int field, ReadOnlySpan<byte> content)
    {
        // A further item is left to the parser, since the holder already serves the first.
        if (field != BonusPooDataFieldNumber || BonusPooData.Count > 0)
            return false;
        BonusPooData.Add(_pool.Parse(content));
        return true;
    }
}

/*
 * Fills both attribute parts of a message through static holders that all messages of this type
 * share.
 */
using Oxnyl.Protocol;

namespace Q7GameMessage;

public partial class CC_CharacterAttrSync : IFrequent
{
    /// <summary>
    /// One message can carry both parts, so each needs its own holder.
    /// </summary>
    static readonly Refilled<PbAttrInfo> _present = new(), _base = new();

    bool IFrequent.Take(int field, ReadOnlySpan<byte> content)
    {
        if (field == AttrInfoFieldNumber && AttrInfo == null)
            AttrInfo = _present.Parse(content);
        else if (field == AttrBaseInfoFieldNumber && AttrBaseInfo == null)
            AttrBaseInfo = _base.Parse(content);
        else
            return false;
        return true;
    }
}

/*
 * Parses the direction through a static holder shared by all messages of this type.
 */
using Oxnyl.Protocol;

namespace Q7GameMessage;

public partial class CastSkillResp : IFrequent
{
    static readonly Refilled<Vector3> _direction = new();

    bool IFrequent.Take(int field, ReadOnlySpan<byte> content)
    {
        // A repeated field goes to the parser, which merges it.
        if (field != DirectionFieldNumber || Direction != null)
            return false;
        Direction = _direction.Parse(content);
        return true;
    }
}

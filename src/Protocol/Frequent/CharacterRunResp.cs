/*
 * Parses direction and place through static holders, in whichever order the fields arrive.
 */
using Oxnyl.Protocol;

namespace Q7GameMessage;

public partial class CharacterRunResp : IFrequent
{
    /// <summary>
    /// Both are Vector3, but one holder could not serve two parts of the same message.
    /// </summary>
    static readonly Refilled<Vector3> _direction = new(), _place = new();

    bool IFrequent.Take(int field, ReadOnlySpan<byte> content)
    {
        if (field == DirectionFieldNumber && Direction == null)
            Direction = _direction.Parse(content);
        else if (field == PostionFieldNumber && Postion == null)
            Postion = _place.Parse(content);
        else
            return false;
        return true;
    }
}

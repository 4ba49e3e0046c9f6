using static Google.Protobuf.WireFormat;

namespace Oxnyl.Protocol;

/// <summary>Finds the fields of a serialised message that have a length. It stops at what it cannot read: that is for the parser to judge.</summary>
ref struct WireParts(ReadOnlySpan<byte> bytes)
{
    readonly ReadOnlySpan<byte> _bytes = bytes;

    /// <summary>The number of the field.</summary>
    public int Field { get; private set; }

    /// <summary>Where the field lies, with its tag and length.</summary>
    public int Start { get; private set; }

    public int End { get; private set; }

    public ReadOnlySpan<byte> Content { get; private set; }

    public bool Next()
    {
        for (Start = End; ReadNumber(out ulong tag) && tag <= uint.MaxValue; Start = End)
        {
            switch (GetTagWireType((uint)tag))
            {
                case WireType.Varint when ReadNumber(out _): break;
                case WireType.Fixed32: End += 4; break;
                case WireType.Fixed64: End += 8; break;
                case WireType.LengthDelimited when ReadNumber(out ulong length) && length <= (ulong)(_bytes.Length - End):
                    Field = GetTagFieldNumber((uint)tag);
                    Content = _bytes.Slice(End, (int)length);
                    End += (int)length;
                    return true;
                default: return false;
            }
        }
        return false;
    }

    bool ReadNumber(out ulong number)
    {
        number = 0;
        for (int shift = 0; shift < 64 && End < _bytes.Length; shift += 7)
        {
            byte next = _bytes[End++];
            number |= (ulong)(next & 0x7f) << shift;
            if (next < 0x80)
                return true;
        }
        return false;
    }
}

using System.Buffers.Binary;

namespace Oxnyl.Protocol;

/// <summary>A packet on a connection: the body's length (int32), the transport id (uint16), both little-endian, then the body.</summary>
public static class Packet
{
    public const int HeaderSize = 6;

    /// <summary>The longest body; a header that names more ends the connection.</summary>
    public const int MaxBody = 4 << 20;

    public static void WriteHeader(Span<byte> target, int id, int bodyLength)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThan(bodyLength, MaxBody);
        BinaryPrimitives.WriteInt32LittleEndian(target, bodyLength);
        BinaryPrimitives.WriteUInt16LittleEndian(target[4..], checked((ushort)id));
    }

    internal static (int Id, int BodyLength) ReadHeader(ReadOnlySpan<byte> source)
    {
        int length = BinaryPrimitives.ReadInt32LittleEndian(source), id = BinaryPrimitives.ReadUInt16LittleEndian(source[4..]);
        return length is >= 0 and <= MaxBody
            ? (id, length)
            : throw new InvalidDataException($"packet {id} claims a body of {length} bytes, allowed are 0 to {MaxBody}");
    }
}

/*
 * Serialises a message into an array from CircularData and keeps it until Reset or the next
 * WriteTo gives it back; a view from Written must not outlive that.
 */
using Google.Protobuf;

namespace ZqNetWork;

/// <summary>A serialised message in a pooled array.</summary>
public sealed class CircularCodedOutputStream
{
    /// <summary>It may be longer than the message.</summary>
    public byte[]? Buffer { get; private set; }

    public int Length { get; private set; }

    public ReadOnlyMemory<byte> Written => Buffer.AsMemory(0, Length);

    public void WriteTo(IMessage message)
    {
        ArgumentNullException.ThrowIfNull(message);
        Reset();
        int size = message.CalculateSize();
        Buffer = CircularData.Instance.AllocBytes(size);
        // Cut to the exact size, which Protobuf demands: 100 bytes get a 256-byte array.
        message.WriteTo(Buffer.AsSpan(0, size));
        Length = size;
    }

    public void Reset()
    {
        if (Buffer != null)
            CircularData.Instance.FreeBytes(Buffer);
        Buffer = null;
        Length = 0;
    }
}

using Google.Protobuf;
using Oxnyl.Protocol;

namespace ZqNetWork;

/// <summary>One outgoing packet. The main thread fills it, the connection's worker sends it and gives it back.</summary>
public sealed class CircularSendData
{
    /// <summary>The transport id that the packet goes out under.</summary>
    public ushort MsgType { get; set; }

    /// <summary>The body of a service or entity call, which the outer message embeds.</summary>
    public CircularBytes BufByteString { get; } = new();

    /// <summary>The outer message: what is sent.</summary>
    public CircularBytes BufStream { get; } = new();

    public static CircularSendData Alloc()
    {
        if (CircularData.Instance.SendQueue.Dequeue() is { } data)
            return data;
        Dbg.LogWarn("CircularSendData pool empty");
        return new CircularSendData();
    }

    public static void Free(CircularSendData data)
    {
        data.MsgType = 0;
        data.BufByteString.Reset();
        data.BufStream.Reset();
        CircularData.Instance.SendQueue.Enquene(data);
    }

    public override string ToString() => $"<{MsgType}>{BufStream.Length}{{{BitConverter.ToString(BufStream.Written.ToArray())}}}";
}

/// <summary>A serialised message in a pooled array.</summary>
public sealed class CircularBytes
{
    static readonly ByteViews _views = new();

    byte[]? _bytes;

    public int Length { get; private set; }

    public ReadOnlySpan<byte> Written => _bytes.AsSpan(0, Length);

    /// <summary>Writes the message and gives its bytes as a field for another one: a view, valid until the next field is written.</summary>
    public ByteString WriteField(IMessage message)
    {
        Write(message);
        return _views.Of(Written) ?? UnsafeByteOperations.UnsafeWrap(_bytes.AsMemory(0, Length));
    }

    public void Write(IMessage message)
    {
        Reset();
        int size = message.CalculateSize();
        _bytes = CircularData.Instance.AllocBytes(size);
        message.WriteTo(_bytes.AsSpan(0, size));
        Length = size;
    }

    public void Reset()
    {
        if (_bytes != null)
            CircularData.Instance.FreeBytes(_bytes);
        _bytes = null;
        Length = 0;
    }
}

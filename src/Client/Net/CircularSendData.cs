namespace ZqNetWork;

/// <summary>One outgoing packet. The main thread fills it, the connection's worker sends it and gives it back.</summary>
public sealed class CircularSendData
{
    /// <summary>The transport id that the packet goes out under.</summary>
    public ushort MsgType { get; set; }

    /// <summary>The body of a service or entity call, which the outer message embeds.</summary>
    public CircularByteString BufByteString { get; } = new();

    /// <summary>The outer message: what is sent.</summary>
    public CircularCodedOutputStream BufStream { get; } = new();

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

    public override string ToString() => $"<{MsgType}>{BufStream.Length}{{{BitConverter.ToString(BufStream.Buffer ?? [], 0, BufStream.Length)}}}";
}

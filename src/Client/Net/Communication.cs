namespace ZqNetWork;

/// <summary>What an incoming packet holds.</summary>
public sealed class Communication(CircularReceiveData receiveData)
{
    /// <summary>The transport id.</summary>
    public ushort MesgType { get; private set; }

    /// <summary>A pooled array that begins with the body; none for an empty one.</summary>
    public byte[]? MsgBytes { get; private set; }

    public int MsgBytesSize { get; private set; }

    public CircularReceiveData ReceiveData => receiveData;

    public void InitializeData(int id, byte[]? body, int bodySize)
    {
        MesgType = (ushort)id;
        MsgBytes = bodySize > 0 ? body : null;
        MsgBytesSize = Math.Max(bodySize, 0);
    }
}

namespace ZqNetWork;

/// <summary>One incoming packet. The connection's worker fills it, the main thread handles it and gives it back.</summary>
public sealed class CircularReceiveData
{
    public CircularReceiveData() => CommunicationData = new Communication(this);

    public Communication CommunicationData { get; }

    public static CircularReceiveData Alloc()
    {
        if (CircularData.Instance.ReceiveDataQueue.Dequeue() is { } data)
            return data;
        Dbg.LogWarn("ReceiveDataQueue pool empty");
        return new CircularReceiveData();
    }

    /// <summary>Give back the array of its body before: afterwards a worker may fill the record again at once.</summary>
    public static void Free(CircularReceiveData data) => CircularData.Instance.ReceiveDataQueue.Enquene(data);
}

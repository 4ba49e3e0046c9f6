namespace ZqNetWork;

/// <summary>The handlers of a connection by transport id.</summary>
public sealed class Protocol : IProtocolHandler
{
    readonly Dictionary<uint, PacketHandler> protocol = [];

    /// <summary>Told when a handler throws.</summary>
    public Action<Exception>? ErrorHandler { get; set; }

    /// <summary>The last handler of an id counts.</summary>
    public void AddProtocol(uint id, PacketHandler? handler)
    {
        if (handler != null)
            protocol[id] = handler;
    }

    public void Implementation(uint id, ReadOnlySpan<byte> body)
    {
        if (!protocol.TryGetValue(id, out var handler))
            return;
        try
        {
            handler(body);
        }
        catch (Exception e)
        {
            ErrorHandler?.Invoke(e);
        }
    }
}

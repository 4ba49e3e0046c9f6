namespace ZqNetWork;

/// <summary>Takes the packets of one connection by their transport id.</summary>
public delegate void PacketHandler(ReadOnlySpan<byte> body);

public interface IProtocolHandler
{
    void AddProtocol(uint id, PacketHandler? handler);

    void Implementation(uint id, ReadOnlySpan<byte> body);
}

using System.Net.Sockets;
using System.Threading.Channels;
using Google.Protobuf;
using Oxnyl.Protocol;

namespace Oxnyl.Server;

/// <summary>What stands behind a connection: takes its packets and learns of its end.</summary>
interface IPeer
{
    void Receive(int id, ReadOnlySpan<byte> body);

    void Left();
}

/// <summary>
/// One client's connection. Sending never waits: a client that does not read is dropped once too much waits for it, and one that sends nothing whole
/// for too long is dropped as well. One that sends without end has to wait, so that the others get their turn.
/// </summary>
sealed class Connection(Socket socket, TimeSpan silenceLimit, Turns turns)
{
    const int MaxWaiting = 8 << 20;

    /// <summary>So many packets are taken from a client at a turn of so many milliseconds.</summary>
    const int MaxPackets = 200, TurnMs = 100;

    /// <summary>How long a closed connection may take to hand over what was sent last.</summary>
    static readonly TimeSpan _farewell = TimeSpan.FromSeconds(3);

    readonly Channel<byte[]> _outgoing = Channel.CreateUnbounded<byte[]>(new() { SingleReader = true });
    readonly CancellationTokenSource _end = new();
    int _waiting;
    volatile bool _isClosing;

    public void Send(int id, IMessage message)
    {
        int size = message.CalculateSize();
        byte[] packet = new byte[Packet.HeaderSize + size];
        Packet.WriteHeader(packet, id, size);
        message.WriteTo(packet.AsSpan(Packet.HeaderSize));
        if (Interlocked.Add(ref _waiting, packet.Length) > MaxWaiting)
            _ = _end.CancelAsync();
        else
            _outgoing.Writer.TryWrite(packet);
    }

    /// <summary>Ends the connection once the client has everything that was sent.</summary>
    public void Close()
    {
        _isClosing = true;
        _outgoing.Writer.TryComplete();
        _end.CancelAfter(_farewell);
    }

    /// <summary>Serves the connection to its end.</summary>
    public async Task Run(IPeer peer, Action<string> log, CancellationToken stop)
    {
        using var stopping = stop.Register(_end.Cancel);
        var writing = Write();
        try
        {
            await Read(peer);
        }
        catch (Exception e)
        {
            if (e is not (OperationCanceledException or SocketException))
                log($"dropped a client: {(e is InvalidDataException or InvalidProtocolBufferException ? e.Message : e)}");
            _end.Cancel();
        }
        Close();
        await writing;
        socket.Dispose();
    }

    async Task Read(IPeer peer)
    {
        var reader = new PacketReader();
        var share = new Turns.Share(turns);
        int packets = 0;
        long start = Environment.TickCount64;
        _end.CancelAfter(silenceLimit);
        while (true)
        {
            int count = await socket.ReceiveAsync(reader.Free, _end.Token);
            if (count == 0)
                return;
            reader.Commit(count);
            int before = packets;
            while (await share.Take(ReceiveNext))
                packets++;
            if (packets > before && !_isClosing)
                _end.CancelAfter(silenceLimit);

            int rest = TurnMs - (int)(Environment.TickCount64 - start);
            if (rest > 0 && packets < MaxPackets)
                continue;
            if (rest > 0)
                await Task.Delay(rest, _end.Token);
            (packets, start) = (0, Environment.TickCount64);
        }

        bool ReceiveNext()
        {
            if (!reader.TryRead(out int id, out var body))
                return false;
            peer.Receive(id, body);
            return true;
        }
    }

    async Task Write()
    {
        try
        {
            await foreach (byte[] packet in _outgoing.Reader.ReadAllAsync(_end.Token))
            {
                for (int sent = 0; sent < packet.Length;)
                    sent += await socket.SendAsync(packet.AsMemory(sent), _end.Token);
                Interlocked.Add(ref _waiting, -packet.Length);
            }
            // Only half is closed here: input still unread at a full close would make the system throw away what the client has not fetched yet.
            socket.Shutdown(SocketShutdown.Send);
        }
        catch (Exception e) when (e is OperationCanceledException or SocketException)
        {
            _end.Cancel();
        }
    }
}

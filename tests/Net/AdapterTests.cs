/*
 * Plays the server by hand on a loopback listener and checks what one client adapter reports. The
 * adapter's events and the packets it hands to the handler all go into one list, so a test
 * compares their order as well as their content. They are delivered when Update is called, which
 * the tests do themselves, either once or repeatedly while they wait. Each test has its own
 * listener, adapter and list.
 */
using System.Net;
using System.Net.Sockets;
using ox.vez;
using Oxnyl.Protocol;
using Xunit;
using ZqNetWork;

namespace Oxnyl.Tests.Net;

/// <summary>One connection against a server that does as it is told.</summary>
public sealed class AdapterTests : IDisposable
{
    /// <summary>
    /// Port 0 has the system choose a free one, which Port reads back after the start.
    /// </summary>
    readonly TcpListener _listener = new(IPAddress.Loopback, 0);
    /// <summary>
    /// Kept short because one test waits it out in full.
    /// </summary>
    readonly ClientNetAdapter _adapter = new() { AnswerLimit = TimeSpan.FromSeconds(1) };
    readonly List<string> _seen = [];

    public AdapterTests()
    {
        _listener.Start();
        _adapter.ProtocolHandler = new Handler(_seen);
        _adapter.OnConnected += () => _seen.Add("connected");
        _adapter.OnError += e => _seen.Add(e.Message);
        _adapter.OnClosed += () => _seen.Add("closed");
    }

    int Port => ((IPEndPoint)_listener.LocalEndpoint).Port;

    public void Dispose()
    {
        _adapter.Close();
        _listener.Stop();
    }

    [Fact]
    public void The_last_words_of_a_server_come_before_its_end()
    {
        using var socket = Connect();
        for (int i = 0; i < 100; i++)
            socket.Send(Bytes(i, 2000));
        socket.Close();
        // The main thread is busy meanwhile, until long after the connection has ended.
        Wait.Until(() => _adapter.HasEnded);
        // This single call has to deliver the connect, all 100 packets and the end, in this order.
        _adapter.Update();
        Assert.Equal(["connected", .. Enumerable.Range(0, 100).Select(i => $"{i}: 2000"), "closed"], _seen);
    }

    [Fact]
    public void Messages_of_any_size_arrive_on_both_sides()
    {
        // Includes an empty body, sizes just past 64 and 4096, and one of a mebibyte, which a
        // single Receive need not return whole.
        int[] sizes = [0, 1, 64, 65, 4096, 4097, 1 << 20];
        using var socket = Connect();
        foreach (int size in sizes)
            Send(size);
        var reader = new PacketReader();
        foreach (int size in sizes)
        {
            // TryRead stays false until a whole packet is in; Commit tells the reader how many
            // bytes were put into its free space.
            while (!reader.TryRead(out int id, out _))
                reader.Commit(socket.Receive(reader.Free.Span));
            socket.Send(Bytes(6, size));
        }
        Wait.Until(() => _seen.Count > sizes.Length, _adapter.Update);
        Assert.Equal(["connected", .. sizes.Select(size => $"6: {size}")], _seen);
    }

    [Fact]
    public void A_length_that_lies_ends_the_connection_with_a_clear_error()
    {
        using var socket = Connect();
        // The first four bytes, lowest first, are the length 2147483647, the next two the id 1.
        // The header alone must be enough for the refusal, since no body follows.
        socket.Send([255, 255, 255, 127, 1, 0]);
        Wait.Until(() => _seen.Contains("closed"), _adapter.Update);
        Assert.Equal(["connected", "packet 1 claims a body of 2147483647 bytes, allowed are 0 to 4194304", "closed"], _seen);
    }

    [Fact]
    public void A_server_that_answers_nothing_counts_as_lost()
    {
        using var socket = Connect();
        Send(10);
        Wait.Until(() => _seen.Contains("closed"), _adapter.Update);
        Assert.Equal(["connected", "vez io error: no answer", "closed"], _seen);
    }

    [Fact]
    public void A_failed_attempt_is_an_error_and_an_end_at_once()
    {
        _listener.Stop();
        Assert.True(_adapter.Connect("127.0.0.1", Port));
        // The first attempt is still under way, so a second one is turned down.
        Assert.False(_adapter.Connect("127.0.0.1", Port));
        Wait.Until(() => _seen.Count > 0, _adapter.Update);
        // The rest of the text depends on the system, so only its beginning is compared.
        Assert.StartsWith("vez connect failed: ", _seen[0]);
        Assert.Equal("closed", _seen[1]);
    }

    [Fact]
    public void Nothing_follows_the_clients_own_close()
    {
        using var socket = Connect();
        socket.Send(Bytes(1, 10));
        socket.Close();
        Wait.Until(() => _adapter.HasEnded);
        // The packet and the end have arrived but no Update has delivered them yet; closing
        // discards them, even the "connected".
        _adapter.Close();
        _adapter.Update();
        Assert.Empty(_seen);
    }

    static byte[] Bytes(int id, int size)
    {
        byte[] packet = new byte[Packet.HeaderSize + size];
        Packet.WriteHeader(packet, id, size);
        return packet;
    }

    /// <summary>
    /// The bytes travel inside a ClientPush, whose own encoding adds to the body on the wire.
    /// </summary>
    void Send(int size)
    {
        var data = CircularSendData.Alloc();
        data.MsgType = 5;
        data.BufStream.WriteTo(new Front.Gate.ClientPush { PshBody = Google.Protobuf.ByteString.CopyFrom(new byte[size]) });
        _adapter.SendMessage(data);
    }

    Socket Connect()
    {
        _adapter.Connect("127.0.0.1", Port);
        // Blocks until the client's attempt arrives. The adapter still notes "connected" only at
        // its next Update.
        return _listener.AcceptSocket();
    }

    sealed class Handler(List<string> seen) : IProtocolHandler
    {
        public void AddProtocol(uint id, PacketHandler? handler) { }

        public void Implementation(uint id, ReadOnlySpan<byte> body) => seen.Add($"{id}: {body.Length}");
    }
}

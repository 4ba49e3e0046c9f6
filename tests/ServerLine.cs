using System.Net;
using System.Net.Sockets;
using System.Threading.Channels;
using Google.Protobuf;
using Oxnyl.Protocol;
using Q7GameMessage;

namespace Oxnyl.Tests;

/// <summary>
/// A line between clients and a server, which a test can slow down, stall and cut. Who logs in over it reaches the gate over it, too.
/// <see cref="ClientFixture.LayLine"/> lays one for the whole game.
/// </summary>
public sealed class ServerLine : IDisposable
{
    readonly TcpListener _login = new(IPAddress.Loopback, 0), _gate = new(IPAddress.Loopback, 0);
    readonly List<Socket> _ends = [];
    int _gatePort;

    public ServerLine(int loginPort)
    {
        _login.Start();
        _gate.Start();
        _ = Serve(_login, () => loginPort);
        _ = Serve(_gate, () => _gatePort);
    }

    /// <summary>Where clients log in.</summary>
    public int Port => PortOf(_login);

    /// <summary>How long everything takes, each way.</summary>
    public TimeSpan Delay { get; set; }

    /// <summary>What clients send waits on the line. Nothing is lost.</summary>
    public bool HoldsRequests { get; set; }

    /// <summary>What the servers send waits on the line: they may have done already what they were asked for.</summary>
    public bool HoldsAnswers { get; set; }

    /// <summary>Nothing moves, either way.</summary>
    public bool IsStalled { set => HoldsRequests = HoldsAnswers = value; }

    /// <summary>May change the login server's answer.</summary>
    public Action<LoginRep>? OnLogin { get; set; }

    /// <summary>Ends all connections, as a crash does. What was on its way is lost; new ones may come.</summary>
    public void Cut()
    {
        lock (_ends)
        {
            _ends.ForEach(static end => end.Close(0));
            _ends.Clear();
        }
    }

    public void Dispose()
    {
        _login.Stop();
        _gate.Stop();
        Cut();
        IsStalled = false;
    }

    static int PortOf(TcpListener listener) => ((IPEndPoint)listener.LocalEndpoint).Port;

    async Task Serve(TcpListener listener, Func<int> port)
    {
        while (true)
        {
            var client = await listener.AcceptSocketAsync();
            var server = new Socket(SocketType.Stream, ProtocolType.Tcp);
            lock (_ends)
                _ends.AddRange(client, server);
            try
            {
                await server.ConnectAsync(IPAddress.Loopback, port());
                _ = Carry(client, server, areAnswers: false);
                _ = Carry(server, client, areAnswers: true);
            }
            catch (SocketException)
            {
                client.Close();
            }
        }
    }

    async Task Carry(Socket from, Socket to, bool areAnswers)
    {
        var underWay = Channel.CreateUnbounded<(long Due, byte[] Packet)>();
        to.NoDelay = true;
        _ = Deliver();
        var reader = new PacketReader();
        try
        {
            for (int count; (count = await from.ReceiveAsync(reader.Free)) > 0;)
            {
                reader.Commit(count);
                while (reader.TryRead(out int id, out var body))
                {
                    byte[] packet = areAnswers && id == (int)MsgId.ClClientLogin ? LeadOver(body) : Pack(id, body);
                    underWay.Writer.TryWrite((Environment.TickCount64 + (long)Delay.TotalMilliseconds, packet));
                }
            }
        }
        finally
        {
            underWay.Writer.Complete();
        }

        async Task Deliver()
        {
            await foreach (var (due, packet) in underWay.Reader.ReadAllAsync())
            {
                while ((areAnswers ? HoldsAnswers : HoldsRequests) || Environment.TickCount64 < due)
                    await Task.Delay(1);
                await to.SendAsync(packet);
            }
            to.Shutdown(SocketShutdown.Send);
        }
    }

    static byte[] Pack(int id, ReadOnlySpan<byte> body)
    {
        byte[] packet = new byte[Packet.HeaderSize + body.Length];
        Packet.WriteHeader(packet, id, body.Length);
        body.CopyTo(packet.AsSpan(Packet.HeaderSize));
        return packet;
    }

    /// <summary>The login server's answer with this line in the place of the gate.</summary>
    byte[] LeadOver(ReadOnlySpan<byte> body)
    {
        var answer = LoginRep.Parser.ParseFrom(body);
        (_gatePort, answer.GatePort) = (answer.GatePort, PortOf(_gate));
        OnLogin?.Invoke(answer);
        return Pack((int)MsgId.ClClientLogin, answer.ToByteArray());
    }
}

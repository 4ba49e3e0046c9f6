/*
 * Times the way of one push message from bytes to handler at three depths: plain protobuf parsing,
 * the protocol with its dispatcher, and a loopback socket in front of both. Setup picks the packet
 * named by Message, registers handlers that add to _handled, and connects the adapter to a socket
 * of its own. A packet is wrapped twice, as a ClientPush whose body is the real message, so each
 * path parses two layers.
 */
using System.Net;
using System.Net.Sockets;
using BenchmarkDotNet.Attributes;
using Front.Gate;
using Google.Protobuf;
using ox.vez;
using Oxnyl.Protocol;
using Q7GameMessage;
using ZqNetWork;

namespace Oxnyl.Benchmarks;

/// <summary>A received message from packet to handler, against the bare runtime parsing the same bytes.</summary>
[MemoryDiagnoser]
public class MessageBenchmarks
{
    const int Burst = 10_000;

    readonly Dictionary<string, byte[]> _packets = new()
    {
        ["position"] = Pack(MsgId.CcPshOnUpdatePosDir, new CC_UpdatePostionSync { EntityId = 10_000_000_001, Postion = new() { X = 1, Z = 2 }, Dir = 90 }),
        ["player"] = Pack(MsgId.CcPshOnPlayerEnterWorld, new PlayerEnter
        {
            PlayerInfo = new()
            {
                Guid = 10_000_000_001,
                RoleType = 1011,
                NickName = "Visitor 100001",
                Level = 12,
                Positon = new() { X = 1, Z = 2 },
                Rotaion = new() { Y = 90 },
                AttrInfo = new() { MaxHp = 1000, Hp = 900, MaxMp = 100, Mp = 100, WalkSpd = 2000, RunSpd = 5000 },
                AttrBaseInfo = new() { MaxHp = 1000, Hp = 900, MaxMp = 100, Mp = 100, WalkSpd = 2000, RunSpd = 5000 },
                EquipSkills = { new PbEquipSkillInfo { SkillId = 1, SkillCd = 2 } },
                Seat = 2,
                GunId = 3,
            },
        }),
    };

    readonly ZqNetWork.Protocol _protocol = new();
    readonly ClientNetAdapter _adapter = new();
    Socket? _server;
    byte[] _packet = [], _burst = [];
    /// <summary>
    /// Sums ids out of the parsed messages, so the handlers read a field and the benchmark has a
    /// result to return.
    /// </summary>
    long _handled;
    /// <summary>
    /// Counts pushes that went through the dispatcher; SocketToHandler uses it to tell when the
    /// burst is over.
    /// </summary>
    int _count;

    [Params("position", "player")]
    public string Message { get; set; } = "";

    [GlobalSetup]
    public void Setup()
    {
        _packet = _packets[Message];
        var dispatcher = new MsgDispatcher();
        dispatcher.On<CC_UpdatePostionSync>(MsgId.CcPshOnUpdatePosDir, m => _handled += m.EntityId);
        dispatcher.On<PlayerEnter>(MsgId.CcPshOnPlayerEnterWorld, m => _handled += m.PlayerInfo.Guid);
        // The outer message is parsed here, and its id and still packed body go to the dispatcher,
        // which chooses the handler.
        _protocol.AddProtocol((uint)MsgId.CgClientPush, body =>
        {
            var push = Received<ClientPush>.Parse(body);
            dispatcher.OnServerMsg((MsgId)push.PshId, push.PshBody);
            _count++;
        });
        Connect();
    }

    [GlobalCleanup]
    public void Cleanup()
    {
        _adapter.Close();
        _server?.Dispose();
    }

    [Benchmark(Baseline = true)]
    public long BareRuntime()
    {
        var push = ClientPush.Parser.ParseFrom(_packet);
        // The id decides which parser fits the body, as the dispatcher does on the other paths.
        return push.PshId == (int)MsgId.CcPshOnUpdatePosDir
            ? CC_UpdatePostionSync.Parser.ParseFrom(push.PshBody).EntityId
            : PlayerEnter.Parser.ParseFrom(push.PshBody).PlayerInfo.Guid;
    }

    [Benchmark]
    public long PacketToHandler()
    {
        _protocol.Implementation((uint)MsgId.CgClientPush, _packet);
        return _handled;
    }

    /// <summary>The same over a real connection, from the server's socket to the handler.</summary>
    [Benchmark(OperationsPerInvoke = Burst)]
    public void SocketToHandler()
    {
        _count = 0;
        // The send is not awaited, so this thread goes on to Update while the burst is still on
        // its way. The loop ends only when all 10,000 have been handled; a lost packet would keep
        // it spinning.
        _server!.SendAsync(_burst);
        while (_count < Burst)
            _adapter.Update();
    }

    void Connect()
    {
        // One framed packet is a header, which carries the body's length, followed by the body.
        // The burst is 10,000 of these end to end, prepared here so that the benchmark does not
        // pay for it.
        byte[] one = new byte[Packet.HeaderSize + _packet.Length];
        Packet.WriteHeader(one, (int)MsgId.CgClientPush, _packet.Length);
        _packet.CopyTo(one, Packet.HeaderSize);
        _burst = [.. Enumerable.Repeat(one, Burst).SelectMany(bytes => bytes)];

        // Port 0 lets the system choose a free one, which can be read from LocalEndpoint only
        // after Start. The listener is closed on return, but the accepted socket stays open until
        // Cleanup.
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        _adapter.ProtocolHandler = _protocol;
        _adapter.Connect("127.0.0.1", ((IPEndPoint)listener.LocalEndpoint).Port);
        _server = listener.AcceptSocket();
    }

    static byte[] Pack(MsgId id, IMessage message) => new ClientPush { PshId = (int)id, PshBody = message.ToByteString() }.ToByteArray();
}

using System.Collections.Concurrent;

namespace ZqNetWork;

/// <summary>Takes the packets of one connection by their transport id.</summary>
public delegate void PacketHandler(ReadOnlySpan<byte> body);

public interface IProtocolHandler
{
    void AddProtocol(uint id, PacketHandler? handler);

    void Implementation(uint id, ReadOnlySpan<byte> body);
}

/// <summary>
/// One connection to one server. A worker thread moves the packets; everything that happened on it reaches the owner inside <see cref="Update"/>,
/// in the order in which it happened. So the last words of a server come before the end of its connection.
/// </summary>
public sealed class ClientNetAdapter
{
    readonly ConcurrentQueue<Event> _events = new();
    readonly ConcurrentQueue<CircularSendData> _outgoing = new();
    Worker? _worker;

    public event Action? OnConnected;

    /// <summary>The connection has ended by itself, after <see cref="OnError"/> when it failed. Not raised for the owner's own <see cref="Close"/>.</summary>
    public event Action? OnClosed;

    public event Action<Exception>? OnError;

    public IProtocolHandler? ProtocolHandler { get; set; }

    /// <summary>
    /// How long the peer may leave everything unanswered. The system itself would take many minutes to notice that a network is gone.
    /// </summary>
    public TimeSpan AnswerLimit { get; init; } = TimeSpan.FromSeconds(30);

    /// <summary>The connection has ended; there may be more to deliver.</summary>
    public bool HasEnded => _worker is { HasEnded: true };

    enum EventKind
    {
        Connected,
        Packet,
        Closed,
    }

    /// <summary>Starts to connect; how that ends is told by the events. An adapter serves one connection.</summary>
    public bool Connect(string host, int port)
    {
        if (_worker != null)
            return false;
        _worker = new Worker(this, host, port);
        return true;
    }

    /// <summary>Queues the record; what is queued before the connection stands goes out once it does. The record belongs to the adapter from here on.</summary>
    /// <param name="replyId">The transport id of the answer; 0 for the record's own.</param>
    public void SendMessage(CircularSendData data, ushort replyId = 0, PacketHandler? onReply = null)
    {
        if (_worker == null)
        {
            CircularSendData.Free(data);
            return;
        }
        if (onReply != null)
            ProtocolHandler?.AddProtocol(replyId == 0 ? data.MsgType : replyId, onReply);
        _outgoing.Enqueue(data);
        if (HasEnded)
            FreeOutgoing();
    }

    /// <summary>Delivers what has happened since the last call, on the calling thread. A handler may close the adapter.</summary>
    public void Update()
    {
        for (int count = _events.Count; count > 0 && _worker != null && _events.TryDequeue(out var e); count--)
        {
            switch (e.Kind)
            {
                case EventKind.Connected:
                    OnConnected?.Invoke();
                    break;
                case EventKind.Packet:
                    ProtocolHandler?.Implementation(e.Id, e.Body.AsSpan(0, e.Size));
                    Free(e);
                    break;
                case EventKind.Closed:
                    if (e.Exception != null)
                        OnError?.Invoke(e.Exception);
                    OnClosed?.Invoke();
                    break;
            }
        }
    }

    /// <summary>Ends the connection without waiting for it. No event follows.</summary>
    public void Close()
    {
        _worker?.Stop();
        if (HasEnded)
            FreeEvents();
        _worker = null;
        OnConnected = null;
        OnClosed = null;
        OnError = null;
    }

    static void Free(Event e)
    {
        if (e.Body != null)
            CircularData.Instance.FreeBytes(e.Body);
    }

    /// <summary>Gives back what a finished connection can no longer send.</summary>
    void FreeOutgoing()
    {
        while (_outgoing.TryDequeue(out var data))
            CircularSendData.Free(data);
    }

    /// <summary>Gives back what a closed adapter no longer delivers.</summary>
    void FreeEvents()
    {
        while (_events.TryDequeue(out var e))
            Free(e);
    }

    readonly record struct Event(EventKind Kind, uint Id = 0, byte[]? Body = null, int Size = 0, Exception? Exception = null);

    sealed class Worker
    {
        const int FrameMs = 30, MaxOutgoing = 256, MaxIncoming = 64;

        readonly ClientNetAdapter _adapter;
        readonly string _host;
        readonly int _port;
        volatile bool _run = true;
        volatile bool _ended;

        public Worker(ClientNetAdapter adapter, string host, int port)
        {
            (_adapter, _host, _port) = (adapter, host, port);
            new Thread(Run) { IsBackground = true, Name = $"network {host}:{port}" }.Start();
        }

        public bool HasEnded => _ended;

        public void Stop() => _run = false;

        void Run()
        {
            Exception? failure = null;
            try
            {
                using var client = new VezClient(_adapter.AnswerLimit);
                client.Connect(_host, _port);
                _adapter._events.Enqueue(new(EventKind.Connected));
                while (_run && !client.Ended)
                {
                    long start = Environment.TickCount64;
                    Send(client);
                    bool more = Receive(client);
                    int rest = FrameMs - (int)(Environment.TickCount64 - start);
                    if (!more && !client.Ended && rest > 0)
                        Thread.Sleep(rest);
                }
            }
            catch (Exception e)
            {
                Dbg.LogError($"network exception <{_host}:{_port}>:{e.Message}\n{e.StackTrace}");
                failure = e;
            }
            _adapter._events.Enqueue(new(EventKind.Closed, Exception: failure));
            _ended = true;
            _adapter.FreeOutgoing();
            if (!_run)
                _adapter.FreeEvents();
        }

        void Send(VezClient client)
        {
            for (int i = 0; i < MaxOutgoing && _adapter._outgoing.TryDequeue(out var data); i++)
            {
                client.Write(data.MsgType, data.BufStream.Written);
                CircularSendData.Free(data);
            }
            client.Flush();
        }

        /// <summary>Whether more may be waiting, so that a burst does not have to wait for the next frame.</summary>
        bool Receive(VezClient client)
        {
            for (int i = 0; i < MaxIncoming; i++)
            {
                if (!client.TryRead(out int id, out var body))
                    return false;
                var bytes = body.IsEmpty ? null : CircularData.Instance.AllocBytes(body.Length);
                body.CopyTo(bytes);
                _adapter._events.Enqueue(new(EventKind.Packet, (uint)id, bytes, body.Length));
            }
            return true;
        }
    }
}

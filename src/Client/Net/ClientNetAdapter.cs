using System.Collections.Concurrent;
using ZqNetWork;

namespace ox.vez;

/// <summary>
/// One connection to one server. A worker thread moves the packets; everything that happened on it reaches the owner inside <see cref="Update"/>,
/// in the order in which it happened. So the last words of a server come before the end of its connection.
/// </summary>
public sealed class ClientNetAdapter : IDisposable
{
    readonly ConcurrentQueue<Event> mWorkerEventQueue = new();
    readonly ConcurrentQueue<CircularSendData> mWorkerSendDataQueue = new();
    Worker? mWorker;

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
    public bool HasEnded => mWorker is { HasEnded: true };

    /// <summary>How long the peer has left everything unanswered, the attempt to connect included.</summary>
    public TimeSpan Silence => mWorker?.Silence ?? default;

    enum EventKind
    {
        Connected,
        Packet,
        Closed,
    }

    /// <summary>Starts to connect; how that ends is told by the events. An adapter serves one connection.</summary>
    public bool Connect(string host, int port)
    {
        if (mWorker != null)
            return false;
        mWorker = new Worker(this, host, port);
        return true;
    }

    /// <summary>Queues the record; what is queued before the connection stands goes out once it does. The record belongs to the adapter from here on.</summary>
    /// <param name="replyId">The transport id of the answer; 0 for the record's own.</param>
    public void SendMessage(CircularSendData data, ushort replyId = 0, PacketHandler? onReply = null)
    {
        if (mWorker == null)
        {
            CircularSendData.Free(data);
            return;
        }
        if (onReply != null)
            ProtocolHandler?.AddProtocol(replyId == 0 ? data.MsgType : replyId, onReply);
        mWorkerSendDataQueue.Enqueue(data);
        if (HasEnded)
            FreeOutgoing();
    }

    /// <summary>Delivers what has happened since the last call, on the calling thread. A handler may close the adapter.</summary>
    public void Update()
    {
        for (int count = mWorkerEventQueue.Count; count > 0 && mWorker != null && mWorkerEventQueue.TryDequeue(out var e); count--)
        {
            switch (e.Kind)
            {
                case EventKind.Connected:
                    OnConnected?.Invoke();
                    break;
                case EventKind.Packet:
                    ProtocolHandler?.Implementation(e.Packet!.MesgType, e.Packet.MsgBytes.AsSpan(0, e.Packet.MsgBytesSize));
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
        mWorker?.Stop();
        if (HasEnded)
            FreeEvents();
        mWorker = null;
        OnConnected = null;
        OnClosed = null;
        OnError = null;
    }

    public void Dispose() => Close();

    static void Free(Event e)
    {
        if (e.Packet is not { } packet)
            return;
        if (packet.MsgBytes != null)
            CircularData.Instance.FreeBytes(packet.MsgBytes);
        CircularReceiveData.Free(packet.ReceiveData);
    }

    /// <summary>Gives back what a finished connection can no longer send.</summary>
    void FreeOutgoing()
    {
        while (mWorkerSendDataQueue.TryDequeue(out var data))
            CircularSendData.Free(data);
    }

    /// <summary>Gives back what a closed adapter no longer delivers.</summary>
    void FreeEvents()
    {
        while (mWorkerEventQueue.TryDequeue(out var e))
            Free(e);
    }

    readonly record struct Event(EventKind Kind, Communication? Packet = null, Exception? Exception = null);

    sealed class Worker
    {
        const int FrameMs = 30, MaxOutgoing = 256, MaxIncoming = 64;

        readonly ClientNetAdapter mParent;
        readonly string _host;
        readonly int _port;
        volatile bool mRun = true;
        volatile bool _ended;
        volatile ClientNetCore? _client;

        public Worker(ClientNetAdapter adapter, string host, int port)
        {
            (mParent, _host, _port) = (adapter, host, port);
            new Thread(Run) { IsBackground = true, Name = $"network {host}:{port}" }.Start();
        }

        public bool HasEnded => _ended;

        public TimeSpan Silence => _client?.Silence ?? default;

        public void Stop() => mRun = false;

        void Run()
        {
            Exception? failure = null;
            try
            {
                using var client = _client = new ClientNetCore(mParent.AnswerLimit);
                client.Connect(_host, _port);
                mParent.mWorkerEventQueue.Enqueue(new(EventKind.Connected));
                while (mRun && !client.Ended)
                {
                    long start = Environment.TickCount64;
                    PrepareInput(client);
                    bool more = HandleOutput(client);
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
            mParent.mWorkerEventQueue.Enqueue(new(EventKind.Closed, Exception: failure));
            _ended = true;
            mParent.FreeOutgoing();
            if (!mRun)
                mParent.FreeEvents();
        }

        void PrepareInput(ClientNetCore client)
        {
            for (int i = 0; i < MaxOutgoing && mParent.mWorkerSendDataQueue.TryDequeue(out var data); i++)
            {
                client.Write(data.MsgType, data.BufStream.Written.Span);
                CircularSendData.Free(data);
            }
            client.Flush();
        }

        /// <summary>Whether more may be waiting, so that a burst does not have to wait for the next frame.</summary>
        bool HandleOutput(ClientNetCore client)
        {
            for (int i = 0; i < MaxIncoming; i++)
            {
                if (!client.TryRead(out int id, out var body))
                    return false;
                var bytes = body.IsEmpty ? null : CircularData.Instance.AllocBytes(body.Length);
                body.CopyTo(bytes);
                var packet = CircularReceiveData.Alloc().CommunicationData;
                packet.InitializeData(id, bytes, body.Length);
                mParent.mWorkerEventQueue.Enqueue(new(EventKind.Packet, packet));
            }
            return true;
        }
    }
}

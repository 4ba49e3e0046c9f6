using System.Buffers;
using System.Net.Sockets;
using Oxnyl.Protocol;

namespace ox.vez;

/// <summary>One TCP connection that carries packets. It belongs to the worker thread that made it; once connected, no call waits.</summary>
sealed class ClientNetCore(TimeSpan answerLimit) : IDisposable
{
    /// <summary>A host that does not answer at all counts as failed after this time, so that the next one gets its turn.</summary>
    static readonly TimeSpan _connectLimit = TimeSpan.FromSeconds(10);

    /// <summary>The peer owes no sign.</summary>
    const long Answered = long.MaxValue;

    readonly Socket _socket = new(SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
    readonly PacketReader _reader = new();
    readonly ArrayBufferWriter<byte> _unsent = new(16 * 1024);
    int _sent;

    /// <summary>Since when the peer owes a sign: since the call, and then since the first packet after its last one.</summary>
    long _asked = Environment.TickCount64;

    /// <summary>The peer has ended the connection, and every packet that it sent before has been read.</summary>
    public bool Ended { get; private set; }

    /// <summary>How long the peer has left everything unanswered. Any thread may ask.</summary>
    public TimeSpan Silence => TimeSpan.FromMilliseconds(Math.Max(0, Environment.TickCount64 - Volatile.Read(ref _asked)));

    public void Connect(string host, int port)
    {
        using var limit = new CancellationTokenSource(_connectLimit);
        try
        {
            _socket.ConnectAsync(host, port, limit.Token).AsTask().GetAwaiter().GetResult();
        }
        catch (Exception e) when (e is SocketException or OperationCanceledException or ArgumentException)
        {
            throw new IOException($"vez connect failed: {(e is OperationCanceledException ? "no answer" : e.Message)}", e);
        }
        _socket.Blocking = false;
        _asked = Answered;
    }

    /// <summary>Queues a packet for the next <see cref="Flush"/>.</summary>
    public void Write(int id, ReadOnlySpan<byte> body)
    {
        _asked = Math.Min(_asked, Environment.TickCount64);
        Packet.WriteHeader(_unsent.GetSpan(Packet.HeaderSize), id, body.Length);
        _unsent.Advance(Packet.HeaderSize);
        _unsent.Write(body);
    }

    /// <summary>Sends as much as the connection takes now. A broken one is reported by <see cref="TryRead"/>, after the peer's last packets.</summary>
    public void Flush()
    {
        while (_sent < _unsent.WrittenCount)
        {
            _sent += _socket.Send(_unsent.WrittenSpan[_sent..], SocketFlags.None, out var error);
            if (error != SocketError.Success)
                return;
        }
        _unsent.ResetWrittenCount();
        _sent = 0;
    }

    /// <summary>Takes the next packet that has arrived whole. The body is valid until the next call.</summary>
    public bool TryRead(out int id, out ReadOnlySpan<byte> body)
    {
        while (!_reader.TryRead(out id, out body))
        {
            int count = _socket.Receive(_reader.Free.Span, SocketFlags.None, out var error);
            if (error is not (SocketError.Success or SocketError.WouldBlock))
                throw new IOException($"vez io error: {new SocketException((int)error).Message}");
            _reader.Commit(count);
            Ended = count == 0 && error == SocketError.Success;
            if (count > 0)
                _asked = Answered;
            else if (!Ended && Silence > answerLimit)
                throw new IOException("vez io error: no answer");
            else
                return false;
        }
        return true;
    }

    public void Dispose() => _socket.Dispose();
}

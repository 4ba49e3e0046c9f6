namespace Oxnyl.Protocol;

/// <summary>
/// Makes packets of what arrives on a connection: read into <see cref="Free"/>, <see cref="Commit"/> the count, then <see cref="TryRead"/> until it says no.
/// The buffer grows with the bytes that really came, never with a length that was only claimed.
/// </summary>
public sealed class PacketReader
{
    byte[] _buffer = new byte[16 * 1024];
    int _start, _end;

    /// <summary>Room for the next bytes, never empty. Bodies handed out before are void from here on.</summary>
    public Memory<byte> Free
    {
        get
        {
            if (_start == _end)
                _start = _end = 0;
            if (_end == _buffer.Length)
                MakeRoom();
            return _buffer.AsMemory(_end);
        }
    }

    public void Commit(int count) => _end += count;

    /// <summary>Takes the next whole packet. The body is a view, valid until <see cref="Free"/> is read again.</summary>
    /// <exception cref="InvalidDataException">The packet claims an impossible length.</exception>
    public bool TryRead(out int id, out ReadOnlySpan<byte> body)
    {
        id = 0;
        body = default;
        var waiting = _buffer.AsSpan(_start, _end - _start);
        if (waiting.Length < Packet.HeaderSize)
            return false;
        (id, int length) = Packet.ReadHeader(waiting);
        if (waiting.Length - Packet.HeaderSize < length)
            return false;
        body = waiting.Slice(Packet.HeaderSize, length);
        _start += Packet.HeaderSize + length;
        return true;
    }

    void MakeRoom()
    {
        var target = _start > 0 ? _buffer : new byte[_buffer.Length * 2];
        _buffer.AsSpan(_start, _end - _start).CopyTo(target);
        (_buffer, _start, _end) = (target, 0, _end - _start);
    }
}

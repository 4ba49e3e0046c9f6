using Google.Protobuf;

namespace Oxnyl.Protocol;

/// <summary>
/// The one received message of each type: every parse fills it anew, so a handler copies what it keeps.
/// Fields that the type does not know are dropped. For one thread only.
/// </summary>
public static class Received<T> where T : class, IMessage<T>, new()
{
    static readonly T _message = new();
    static readonly MessageParser<T> _parser = new MessageParser<T>(() => _message).WithDiscardUnknownFields(true);

    public static T Parse(ReadOnlySpan<byte> bytes)
    {
        _message.Clear();
        return bytes.IsEmpty ? _message : _parser.ParseFrom(bytes);
    }
}

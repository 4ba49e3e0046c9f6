using Google.Protobuf;

namespace Oxnyl.Protocol;

/// <summary>The one received message of each type: every parse fills it anew, so a handler copies what it keeps. For one thread only.</summary>
public static class Received<T> where T : class, IMessage<T>, new()
{
    static readonly Refilled<T> _message = new();

    public static T Parse(ReadOnlySpan<byte> bytes) => _message.Parse(bytes);
}

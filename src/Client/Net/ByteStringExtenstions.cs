using Google.Protobuf;
using Oxnyl.Protocol;

namespace ZqNetWork;

public static class ByteStringExtenstions
{
    /// <summary>The one received message of the type, filled from the bytes. The next of its type overwrites it.</summary>
    public static T Unpack<T>(this ByteString bytes) where T : class, IMessage<T>, new() => bytes.Span.Unpack<T>();

    /// <summary>The same from an array, or a part of one.</summary>
    public static T Unpack<T>(this ReadOnlySpan<byte> bytes) where T : class, IMessage<T>, new() => Received<T>.Parse(bytes);
}

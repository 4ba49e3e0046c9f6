using Google.Protobuf;

namespace Oxnyl.Protocol;

/// <summary>Short byte strings without garbage: views of one array, one for each length. Each is valid until the next is asked for.</summary>
public sealed class ByteViews
{
    const int Longest = 256;

    readonly byte[] _bytes = new byte[Longest];
    readonly ByteString?[] _views = new ByteString?[Longest + 1];

    /// <summary>None for long ones.</summary>
    public ByteString? Of(ReadOnlySpan<byte> bytes) =>
        bytes.TryCopyTo(_bytes) ? _views[bytes.Length] ??= UnsafeByteOperations.UnsafeWrap(_bytes.AsMemory(0, bytes.Length)) : null;
}

using Google.Protobuf;
using Oxnyl.Protocol;

namespace ZqNetWork;

/// <summary>A serialised message that another one embeds as a field.</summary>
public sealed class CircularByteString
{
    static readonly ByteViews _views = new();

    readonly CircularCodedOutputStream mStream = new();

    /// <summary>Gives a view, valid until the next field is written.</summary>
    public ByteString WriteTo(IMessage message)
    {
        mStream.WriteTo(message);
        return _views.Of(mStream.Written.Span) ?? UnsafeByteOperations.UnsafeWrap(mStream.Written);
    }

    public void Reset() => mStream.Reset();
}

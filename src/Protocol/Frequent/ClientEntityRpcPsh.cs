/*
 * Takes the body as a view of a shared buffer, which the next body overwrites.
 */
using Google.Protobuf;
using Oxnyl.Protocol;

namespace Front.Gate;

public partial class ClientEntityRpcPsh : IFrequent
{
    static readonly ByteViews _body = new();

    bool IFrequent.Take(int field, ReadOnlySpan<byte> content)
    {
        // A body over 256 bytes gets no view and is copied.
        if (field == RpcBodyFieldNumber)
            RpcBody = _body.Of(content) ?? ByteString.CopyFrom(content);
        return field == RpcBodyFieldNumber;
    }
}

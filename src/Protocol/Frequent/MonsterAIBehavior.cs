/*
 * Takes the arguments as a view of a shared buffer; whoever needs them past the next message must
 * copy them.
 */
using Google.Protobuf;
using Oxnyl.Protocol;

namespace Q7GameMessage;

public partial class MonsterAIBehavior : IFrequent
{
    static readonly ByteViews _arguments = new();

    bool IFrequent.Take(int field, ReadOnlySpan<byte> content)
    {
        // For 300 bytes Of gives null, so they are copied.
        if (field == BehaviorArgsFieldNumber)
            BehaviorArgs = _arguments.Of(content) ?? ByteString.CopyFrom(content);
        return field == BehaviorArgsFieldNumber;
    }
}

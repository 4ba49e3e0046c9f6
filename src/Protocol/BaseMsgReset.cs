using Google.Protobuf;

namespace Q7GameMessage;

/// <summary>A message that can be emptied for its next use. The build makes every message of the protocol files one.</summary>
public interface BaseMsgReset : IMessage
{
    /// <inheritdoc cref="Oxnyl.Protocol.MessageReset.Clear"/>
    void Reset();
}

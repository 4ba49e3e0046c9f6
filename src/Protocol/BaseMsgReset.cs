using Google.Protobuf;

namespace Q7GameMessage;

/// <summary>A message that can be emptied for its next use. The build makes every message of the protocol files one.</summary>
public interface BaseMsgReset : IMessage
{
    /// <summary>Sets every field to its default. Sub-messages that are present stay so, emptied in place: their objects serve the next request again.</summary>
    void Reset();
}

using Google.Protobuf;

namespace Oxnyl.Protocol;

/// <summary>Empties messages for their next use. One routine over the descriptor serves every type.</summary>
public static class MessageReset
{
    /// <summary>
    /// Sets every field to its default and lets go of the sub-messages: the next use shows only what it really carries, and a caller's record that went
    /// out with a request stays as it is.
    /// </summary>
    public static void Clear(this IMessage message)
    {
        var fields = message.Descriptor.Fields.InFieldNumberOrder();
        for (int i = 0; i < fields.Count; i++)
            fields[i].Accessor.Clear(message);
    }
}

using Google.Protobuf;
using Google.Protobuf.Reflection;
using Q7GameMessage;

namespace Oxnyl.Protocol;

/// <summary>Empties messages for their next use. One routine over the descriptor serves every type.</summary>
public static class MessageReset
{
    /// <inheritdoc cref="BaseMsgReset.Reset"/>
    internal static void Reset(IMessage message)
    {
        var fields = message.Descriptor.Fields.InFieldNumberOrder();
        for (int i = 0; i < fields.Count; i++)
        {
            var field = fields[i];
            if (field.FieldType != FieldType.Message || field.IsRepeated)
                field.Accessor.Clear(message);
            else if (field.Accessor.GetValue(message) is BaseMsgReset part)
                part.Reset();
        }
    }

    /// <summary>Sets every field to its default and drops the sub-messages, so that the next input shows what it really carries.</summary>
    public static void Clear(this IMessage message)
    {
        var fields = message.Descriptor.Fields.InFieldNumberOrder();
        for (int i = 0; i < fields.Count; i++)
            fields[i].Accessor.Clear(message);
    }
}

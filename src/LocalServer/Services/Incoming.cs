using Google.Protobuf;
using Google.Protobuf.Collections;

namespace Oxnyl.Server;

/// <summary>Reads what clients send.</summary>
static class Incoming
{
    /// <summary>Far above what anybody writes. Features have narrower limits of their own where players read it.</summary>
    const int LongestText = 1000;

    /// <summary>
    /// Longer texts are cut. Fields that the message does not know are dropped: passed on to others, they could be as long as a packet may be.
    /// </summary>
    public static T Parse<T>(ReadOnlySpan<byte> body) where T : class, IMessage<T>, new()
    {
        var message = new MessageParser<T>(static () => new T()).WithDiscardUnknownFields(true).ParseFrom(body);
        if (body.Length > LongestText)
            CutTexts(message);
        return message;
    }

    static void CutTexts(IMessage message)
    {
        foreach (var field in message.Descriptor.Fields.InDeclarationOrder())
        {
            object value = field.Accessor.GetValue(message);
            if (value is string text)
                field.Accessor.SetValue(message, Cut(text));
            else if (value is RepeatedField<string> texts)
            {
                for (int i = 0; i < texts.Count; i++)
                    texts[i] = Cut(texts[i]);
            }
            else if (value is IMessage inner)
                CutTexts(inner);
            else if (value is IEnumerable<IMessage> all)
            {
                foreach (var one in all)
                    CutTexts(one);
            }
        }
    }

    static string Cut(string text) => text.Length > LongestText ? text[..LongestText] : text;
}

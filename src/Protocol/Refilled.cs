/*
 * Fills its single message from bytes: a type that is IFrequent may take length-delimited fields
 * itself, and the parser merges the stretches between them.
 */
using Google.Protobuf;

namespace Oxnyl.Protocol;

/// <summary>A message that every parse fills anew. Fields that the type does not know are dropped.</summary>
sealed class Refilled<T> where T : class, IMessage<T>, new()
{
    readonly T _message = new();
    readonly MessageParser<T> _parser;

    public Refilled() => _parser = new MessageParser<T>(() => _message).WithDiscardUnknownFields(true);

    public T Parse(ReadOnlySpan<byte> bytes)
    {
        // Parsing merges into what is there, so old values must go first.
        _message.Clear();
        int done = 0;
        if (_message is IFrequent frequent)
        {
            for (var parts = new WireParts(bytes); parts.Next();)
            {
                Merge(bytes[done..parts.Start]);
                // A taken field is skipped; a refused one stays in the stretch the parser gets
                // next.
                done = frequent.Take(parts.Field, parts.Content) ? parts.End : parts.Start;
            }
        }
        Merge(bytes[done..]);
        return _message;
    }

    void Merge(ReadOnlySpan<byte> fields)
    {
        if (!fields.IsEmpty)
            _parser.ParseFrom(fields);
    }
}

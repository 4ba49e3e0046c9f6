/*
 * Fills messages of any type with random, extreme or previously heard values and remembers how it
 * did so. Each field and each count has a path, under which Fields keeps a function that yields
 * its value. Tell walks through the message, reuses the kept functions or draws new ones, and
 * returns the message with a new Lie, while the old one stays as it was. Draw chooses among the
 * kinds of values, and As turns them into the type that the field needs.
 */
using System.Collections;
using System.Collections.Immutable;
using Google.Protobuf;
using Google.Protobuf.Reflection;

namespace Oxnyl.Tests.Server;

/// <summary>
/// A way to fill a message with random and extreme values. A field holds a number, or the name under which its sender has heard one, so a lie that
/// has got far gets as far in another's mouth.
/// </summary>
sealed record Lie(Type Message, ImmutableDictionary<string, Func<Hearsay, object?>> Fields)
{
    const int Deepest = 3;

    /// <summary>
    /// Some of these do not fit into 32 bits and are cut down by As: 1L &lt;&lt; 32 becomes 0 and
    /// long.MaxValue becomes -1.
    /// </summary>
    static readonly long[] _extremes = [-1, -7, 99, 1000, 100_000, int.MaxValue, int.MaxValue - 1, int.MinValue, 1L << 32, long.MaxValue, long.MinValue];
    static readonly double[] _fractions = [0, 0.5, 1, -1, 3, -6, 90, 1e9, -1e30, double.MaxValue, double.NaN, double.PositiveInfinity];

    static readonly string[] _texts =
    [
        "", " ", "Finn (bot)", "Visitor 100001", "100002", "123456", "secret 12", "Reef", "<b><size=900><a href=1>x</a>", "{0}{9}%s%", "a\0\n\u001fitem:1:2\u202e",
        "深海捕鱼🐟", "../../x", new('W', 10_000),
    ];

    public Lie(Type message)
        : this(message, ImmutableDictionary<string, Func<Hearsay, object?>>.Empty) { }

    /// <summary>Makes the message, and the lie that makes it again.</summary>
    /// <param name="change">The share of the fields that is drawn anew.</param>
    public (IMessage Message, Lie Lie) Tell(Hearsay known, Random chance, double change)
    {
        var fields = Fields;
        // The order matters: Fill replaces the local fields while it runs, and only then does the
        // new Lie take them over.
        return (Fill((IMessage)Activator.CreateInstance(Message)!, "", 0), this with { Fields = fields });

        object? Value(string path, Func<Func<Hearsay, object?>> draw)
        {
            // A path without a value is always drawn. Otherwise a change of 0 keeps everything and
            // a change of 1 draws everything anew.
            if (!fields.TryGetValue(path, out var value) || chance.NextDouble() < change)
                fields = fields.SetItem(path, value = draw());
            return value(known);
        }

        // The mark keeps the count apart from the values at the same path. Repeated entries are
        // weights: 0, 1, 1, 1, 1 means present four times in five.
        int Count(string path, params int[] counts) => (int)Value(path + "#", () => Always(counts[chance.Next(counts.Length)]))!;

        object One(FieldDescriptor field, string path, int depth) => field.FieldType == FieldType.Message
            ? Fill(field.MessageType.Parser.ParseFrom([]), path, depth + 1)
            : As(field, Value(path, () => Draw(field, known, chance)));

        IMessage Fill(IMessage message, string parent, int depth)
        {
            // Messages within messages end at the third level, so types that contain themselves
            // come to an end.
            foreach (var field in message.Descriptor.Fields.InFieldNumberOrder().Where(field => depth < Deepest || field.FieldType != FieldType.Message))
            {
                // Field 1 in the second element of list field 3 gets "/3.2/1". Paths use numbers,
                // so they are the same each time the lie is told.
                string path = $"{parent}/{field.FieldNumber}";
                if (!field.IsRepeated && (field.FieldType != FieldType.Message || Count(path, 0, 1, 1, 1, 1) > 0))
                    field.Accessor.SetValue(message, One(field, path, depth));
                for (int i = field.IsRepeated ? Count(path, 0, 1, 1, 2, 3) : 0; i > 0; i--)
                {
                    // A map is a repeated message whose field 1 is the key and field 2 the value.
                    // A key drawn twice overwrites, so the map may hold fewer entries than
                    // counted.
                    if (field.Accessor.GetValue(message) is IDictionary map)
                        map[One(field.MessageType.Fields[1], $"{path}k{i}", depth)] = One(field.MessageType.Fields[2], $"{path}v{i}", depth);
                    else
                        ((IList)field.Accessor.GetValue(message)).Add(One(field, $"{path}.{i}", depth));
                }
            }
            return message;
        }
    }

    static Func<Hearsay, object?> Always(object value) => _ => value;

    static Func<Hearsay, object?> Draw(FieldDescriptor field, Hearsay known, Random chance)
    {
        int lot = chance.Next(10);
        bool isWide = field.FieldType is FieldType.Int64 or FieldType.UInt64 or FieldType.SInt64;
        // The name test is broad: "width" contains "id" too.
        bool isId = isWide || field.IsRepeated || Hearsay.NameOf(field).Contains("id");
        // The order of the cases sets the odds for whole numbers. One in ten is extreme. An id of
        // 32 bits is then small for lot 1, from a table for 2 to 5 and heard for 6 to 9. A wide
        // one is heard from 2 on. Other numbers are small for 1 to 6 and heard for 7 to 9.
        return field.FieldType switch
        {
            FieldType.String => Always(Any(_texts)),
            FieldType.Bytes => Always(ByteString.CopyFrom(chance.GetItems<byte>([0, 1, 8, 16, 18, 255], lot))),
            FieldType.Bool => Always(lot < 5),
            FieldType.Float or FieldType.Double => Always(Any(_fractions)),
            _ when lot == 0 => Always(Any(_extremes)),
            FieldType.Enum => Always((long)Any([.. field.EnumType.Values]).Number),
            _ when lot < (isId ? 2 : 7) => Always(Any([0L, 1, 1, 1, 2, 3, 4, 10, 50])),
            _ when isId && !isWide && lot < 6 => Always((long)Any(Any(known.Tables))),
            _ => Heard(known.NameFor(field, isGuid: isWide, chance)),
        };

        // The list must not be empty, and so neither may the tables nor any one of them.
        T Any<T>(IReadOnlyList<T> all) => all[chance.Next(all.Count)];

        // Keeps the name and not the number, so another Hearsay puts in what it has heard itself.
        Func<Hearsay, object?> Heard(string name) => hearsay => hearsay.Any(name, chance);
    }

    /// <summary>
    /// Draw gives whole numbers and enum values as long and fractions as double, and unboxing must
    /// name exactly that type before the value is narrowed.
    /// </summary>
    static object As(FieldDescriptor field, object? value) => field.FieldType switch
    {
        FieldType.Float => (float)(double)value!,
        FieldType.Int32 or FieldType.SInt32 or FieldType.SFixed32 => (int)(long)value!,
        FieldType.UInt32 or FieldType.Fixed32 => (uint)(long)value!,
        FieldType.UInt64 or FieldType.Fixed64 => (ulong)(long)value!,
        FieldType.Enum => Enum.ToObject(field.EnumType.ClrType, (int)(long)value!),
        _ => value!,
    };
}

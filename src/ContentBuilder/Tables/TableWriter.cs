/*
 * Turns rows into bytes in two passes, first the header and then the values. Describe looks
 * through all rows and builds a tree of HeadNodes, which WriteHeader puts out ahead of the row
 * count. WriteRecord then walks that same tree, not the fields of the type, so a column left out
 * of the header is left out of each row too, and the order agrees.
 */
using Oxnyl.Client;

namespace Oxnyl.ContentBuilder;

/// <summary>
/// Writes records as the game reads them (<see cref="RecordFile"/>). Numbers that are zero in all of them are left out; texts, lists
/// and records are always there, so that the game finds none missing.
/// </summary>
public static class TableWriter
{
    public static byte[] Write(Type rowType, IReadOnlyList<object> rows)
    {
        using var bytes = new MemoryStream();
        using var writer = new BinaryWriter(bytes);
        writer.Write(rowType.Name);
        var header = Describe(rowType, rows);
        WriteHeader(writer, header);
        writer.Write(rows.Count);
        foreach (object row in rows)
            WriteRecord(writer, header, rowType, row);
        return bytes.ToArray();
    }

    static List<HeadNode> Describe(Type record, IReadOnlyList<object?> records)
    {
        var nodes = new List<HeadNode>();
        foreach (var column in Columns.Of(record))
        {
            object?[] values = [.. records.Select(one => one == null ? null : column.GetValue(one))];
            // Stays null for texts, arrays and other classes, which keeps their columns in. An int
            // column with 0, 0, 5 is kept, one with 0, 0, 0 is dropped; null records have no say.
            object? zero = column.FieldType.IsValueType ? Activator.CreateInstance(column.FieldType) : null;
            if (zero == null || values.Any(value => value != null && !value.Equals(zero)))
                nodes.Add(Describe(column.Name, column.FieldType, values));
        }
        return nodes;
    }

    static HeadNode Describe(string name, Type type, IReadOnlyList<object?> values)
    {
        if (type.IsArray)
        {
            var arrays = values.OfType<Array>().ToList();
            // One description made from the elements of all arrays together, so a number that is
            // zero in one array but not in another stays in.
            var element = Describe(name, type.GetElementType()!, [.. arrays.SelectMany(array => array.Cast<object?>())]);
            int longest = arrays.Count == 0 ? 0 : arrays.Max(array => array.Length);
            // WriteValue takes children[i] for element i, so there must be as many as the longest
            // array has: lengths 2 and 3 give three.
            return new HeadNode(name, "", HeadNode.Kind.Array) { children = [.. Enumerable.Repeat(element, longest)] };
        }
        if (Columns.IsRecord(type))
            return new HeadNode(name, "", HeadNode.Kind.Struct) { children = Describe(type, values) };
        return new HeadNode(name, TypeName(type), HeadNode.Kind.Primitive);
    }

    static string TypeName(Type type) =>
        type == typeof(int) ? "int" : type == typeof(float) ? "float" : type == typeof(bool) ? "bool" : type == typeof(string) ? "string" : type.Name;

    static void WriteHeader(BinaryWriter writer, List<HeadNode> nodes)
    {
        writer.Write(nodes.Count);
        foreach (var node in nodes)
        {
            writer.Write(node.name);
            writer.Write(node.typename);
            writer.Write((byte)node.kind);
            WriteHeader(writer, node.children);
        }
    }

    static void WriteRecord(BinaryWriter writer, List<HeadNode> header, Type type, object? record)
    {
        // A null record must still fill each column of the header, so a new instance lends its
        // values.
        record ??= Activator.CreateInstance(type)!;
        foreach (var node in header)
        {
            var column = type.GetField(node.name)!;
            WriteValue(writer, node, column.FieldType, column.GetValue(record));
        }
    }

    static void WriteValue(BinaryWriter writer, HeadNode node, Type type, object? value)
    {
        switch (node.kind)
        {
            case HeadNode.Kind.Array:
                var array = (Array?)value ?? Array.Empty<object>();
                writer.Write(array.Length);
                for (int i = 0; i < array.Length; i++)
                    WriteValue(writer, node.children[i], type.GetElementType()!, array.GetValue(i));
                break;
            case HeadNode.Kind.Struct: WriteRecord(writer, node.children, type, value); break;
            // From here the value's own type picks the form, not the typename in the header; a
            // null text is written as "".
            case var _ when value is int number: writer.Write(number); break;
            case var _ when value is float number: writer.Write(number); break;
            case var _ when value is bool flag: writer.Write(flag); break;
            default: writer.Write(value?.ToString() ?? ""); break;
        }
    }
}

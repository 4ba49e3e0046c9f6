using System.Reflection;
using System.Runtime.CompilerServices;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// The header of a file of records: a tree that names the columns in the order in which their values follow. Records are read against it, so
/// that a file still serves when the game's own records have gained or lost columns since.
/// </summary>
public sealed class HeadNode
{
    public string name = "";

    /// <summary>For a single value: "int", "float", "string", "bool", or the name of an enumeration, whose values are stored by name.</summary>
    public string typename = "";
    public Kind kind;

    /// <summary>The columns of a record; for an array one node an element, as many as the longest array has.</summary>
    public List<HeadNode> children = [];
    Type? _owner;
    FieldInfo? _column;

    /// <summary>The members of the column's enumeration, by the names met so far: to parse each anew would take a sixth of the time.</summary>
    Dictionary<string, object?>? _members;
    bool _isReported;

    public HeadNode() { }

    public HeadNode(string name, string typename, Kind kind)
    {
        this.name = name;
        this.typename = typename;
        this.kind = kind;
    }

    public enum Kind : byte
    {
        Primitive, Array, Struct,
    }

    /// <summary>Reads a header into this node, its root.</summary>
    public void Construct(BinaryReader reader)
    {
        children = [];
        for (int left = reader.ReadInt32(); left > 0; left--)
        {
            var child = new HeadNode();
            child.construct(reader);
            children.Add(child);
        }
    }

    /// <summary>Reads one node with those below it.</summary>
    public void construct(BinaryReader reader)
    {
        RuntimeHelpers.EnsureSufficientExecutionStack();
        name = reader.ReadString();
        typename = reader.ReadString();
        kind = (Kind)reader.ReadByte();
        Construct(reader);
    }

    /// <summary>Reads the next record into a row.</summary>
    public void Read(BinaryReader br, object row)
    {
        foreach (var child in children)
        {
            object value = child.ReadRecursively(br, row, out bool isEnum);
            child.Assign(value, row, isEnum);
        }
    }

    /// <summary>Reads this node's value for a column of the record that is being filled.</summary>
    public object ReadRecursively(BinaryReader br, object record, out bool isEnum)
    {
        isEnum = false;
        return kind switch
        {
            Kind.Primitive => ReadPrimitive(br, out isEnum),
            Kind.Array => ReadArray(br, record),
            Kind.Struct => ReadStruct(br, record),
            _ => throw new InvalidDataException($"Column {name} is of no known kind: {kind}"),
        };
    }

    public static void SetPropValue(string name, object? value, object record, bool isEnum) =>
        new HeadNode { name = name }.Assign(value, record, isEnum);

    object ReadPrimitive(BinaryReader br, out bool isEnum)
    {
        isEnum = false;
        switch (typename)
        {
            case "int": return br.ReadInt32();
            case "float": return br.ReadSingle();
            case "bool": return br.ReadBoolean();
            case "string": return br.ReadString();
            default:
                isEnum = true;
                return br.ReadString();
        }
    }

    Array ReadArray(BinaryReader br, object record)
    {
        int count = br.ReadInt32();
        if (count < 0 || count > children.Count)
            throw new InvalidDataException($"Column {name} holds {count} values, its header has room for {children.Count}");
        var array = Array.CreateInstance(TypeIn(record) ?? typeof(object), count);
        for (int i = 0; i < count; i++)
            array.SetValue(children[i].ReadRecursively(br, record, out _), i);
        return array;
    }

    object ReadStruct(BinaryReader br, object record)
    {
        if (TypeIn(record) is not { } type)
        {
            foreach (var child in children)
                child.ReadRecursively(br, record, out _);
            return "";
        }
        object inner = Activator.CreateInstance(type)!;
        Read(br, inner);
        return inner;
    }

    /// <summary>The type of this node's column; for an array, and for each element within it, that of one element. Null for an unknown column.</summary>
    Type? TypeIn(object record)
    {
        var type = ColumnOf(record)?.FieldType;
        return type?.GetElementType() ?? type;
    }

    FieldInfo? ColumnOf(object record)
    {
        if (_owner != record.GetType())
        {
            _owner = record.GetType();
            _column = _owner.GetField(name);
        }
        return _column;
    }

    /// <summary>An empty name leaves an enumeration as it is.</summary>
    void Assign(object? value, object record, bool isEnum)
    {
        var column = ColumnOf(record);
        if (column != null && !isEnum)
            column.SetValue(record, value);
        else if (column != null && MemberOf(column.FieldType, value?.ToString() ?? "") is { } member)
            column.SetValue(record, member);
        else if (!_isReported && (column == null || value is not (null or "")))
        {
            // Once: a newer table may bring thousands of rows with the same surprise.
            _isReported = true;
            Log.Error($"{name}\t{value}\t{record}");
        }
    }

    /// <summary>The member of an enumeration by its name; null when it has none.</summary>
    object? MemberOf(Type type, string text)
    {
        if ((_members ??= []).TryGetValue(text, out object? member))
            return member;
        return _members[text] = type.IsEnum && text.Length > 0 && Enum.TryParse(type, text, out member) ? member : null;
    }
}

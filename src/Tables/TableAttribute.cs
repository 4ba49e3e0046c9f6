using System.Reflection;

namespace Oxnyl.Client;

/// <summary>What a table's class says about the table as a whole.</summary>
/// <param name="rows">How many rows the table has room for before it grows.</param>
/// <param name="more">A second set of rows, which wins where both have an id.</param>
[AttributeUsage(AttributeTargets.Class)]
public sealed class TableAttribute(int rows, string? more = null) : Attribute
{
    public int Rows => rows;

    public string? More => more;

    /// <summary>The names of the assets that hold a table's rows.</summary>
    public static string[] AssetsOf(Type table)
    {
        string first = ZqBaseDataSerializer.AssetName(table.Name);
        return table.GetCustomAttribute<TableAttribute>()?.More is { } more ? [first, ZqBaseDataSerializer.AssetName(more)] : [first];
    }
}

/// <summary>The column names rows of another table. Zero or less names none.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class IdOfAttribute<TRow> : IdOfAttribute
    where TRow : NetBaseDataReader
{
    public override Type Table => typeof(TRow);
}

public abstract class IdOfAttribute : Attribute
{
    public abstract Type Table { get; }
}

/// <summary>No two rows have the same value in this column.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class UniqueAttribute : Attribute;

using System.Reflection;

namespace Oxnyl.ContentBuilder;

/// <summary>The columns of a record class, in the order in which they are declared.</summary>
public static class Columns
{
    static readonly Dictionary<Type, FieldInfo[]> _columns = [];

    public static FieldInfo[] Of(Type record)
    {
        if (!_columns.TryGetValue(record, out var columns))
        {
            columns = [.. record.GetFields(BindingFlags.Public | BindingFlags.Instance)
                .OrderBy(field => field.DeclaringType == record).ThenBy(field => field.MetadataToken)];
            _columns.Add(record, columns);
        }
        return columns;
    }

    /// <summary>All plain values of a record, also those in its lists and in the records within it, each with a name like "Reward.ItemId".</summary>
    public static IEnumerable<(FieldInfo Column, string Name, object? Value)> Values(object record, string within = "") =>
        from column in Of(record.GetType())
        let value = column.GetValue(record)
        from object? item in value as Array ?? new[] { value }
        from found in item != null && IsRecord(item.GetType()) ? Values(item, $"{within}{column.Name}.") : [(column, within + column.Name, item)]
        select found;

    public static bool IsRecord(Type type) => type is { IsPrimitive: false, IsEnum: false, IsArray: false } && type != typeof(string);
}

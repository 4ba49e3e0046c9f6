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

    public static bool IsRecord(Type type) => type is { IsPrimitive: false, IsEnum: false, IsArray: false } && type != typeof(string);
}

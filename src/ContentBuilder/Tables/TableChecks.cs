using System.Reflection;
using Oxnyl.Client;

namespace Oxnyl.ContentBuilder;

/// <summary>What the tables say about each other: ids that name a row of another table, values that must differ.</summary>
public static class TableChecks
{
    public static void Run(IReadOnlyList<TableText> tables)
    {
        var ids = tables.ToLookup(table => table.RowType).ToDictionary(
            table => table.Key, table => table.SelectMany(text => text.Rows).Select(entry => (entry.Row as NetBaseDataReader)?.UID ?? 0).ToHashSet());
        foreach (var table in tables)
        {
            foreach (var (row, line) in table.Rows)
                CheckIds(row, "", (column, id, target) =>
                {
                    if (!ids.TryGetValue(target, out var known) || !known.Contains(id))
                        table.Report(line, $"{column}: {target.Name} has no row {id}");
                });
            foreach (var column in Columns.Of(table.RowType).Where(column => column.IsDefined(typeof(UniqueAttribute))))
                CheckUnique(table, column);
        }
    }

    static void CheckIds(object record, string path, Action<string, int, Type> report)
    {
        foreach (var column in Columns.Of(record.GetType()))
        {
            object? value = column.GetValue(record);
            var target = column.GetCustomAttribute<IdOfAttribute>()?.Table;
            foreach (object? item in value as Array ?? new[] { value })
            {
                if (item is int id and > 0 && target != null)
                    report(path + column.Name, id, target);
                else if (item != null && Columns.IsRecord(item.GetType()))
                    CheckIds(item, $"{path}{column.Name}.", report);
            }
        }
    }

    static void CheckUnique(TableText table, FieldInfo column)
    {
        var lines = new Dictionary<object, int>();
        foreach (var (row, line) in table.Rows)
        {
            if (column.GetValue(row) is { } value && !value.Equals("") && !lines.TryAdd(value, line))
                table.Report(line, $"{column.Name}: {value} is taken by line {lines[value]}");
        }
    }
}

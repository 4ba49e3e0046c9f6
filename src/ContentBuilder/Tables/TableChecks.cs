/*
 * Checks rows against each other once all tables are read, since an id may point to a table that
 * comes later. Attributes on the columns say what to check: first the ids that refer to other
 * tables, then the values that must not repeat. Mistakes are reported at their line and do not
 * stop the run.
 */
using System.Reflection;
using Oxnyl.Client;

namespace Oxnyl.ContentBuilder;

/// <summary>What the tables say about each other: ids that name a row of another table, values that must differ.</summary>
public static class TableChecks
{
    public static void Run(IReadOnlyList<TableText> tables)
    {
        // Files with the same row class pool their ids. Rows without a UID count as 0, which is
        // never looked up below.
        var ids = tables.ToLookup(table => table.RowType).ToDictionary(
            table => table.Key, table => table.SelectMany(text => text.Rows).Select(entry => (entry.Row as NetBaseDataReader)?.UID ?? 0).ToHashSet());
        foreach (var table in tables)
        {
            foreach (var (row, line) in table.Rows)
            {
                foreach (var (column, name, value) in Columns.Values(row))
                {
                    // Zero and negative values refer to nothing. A target class without any table
                    // gives null here, and that counts as a missing row.
                    if (value is int id and > 0 && column.GetCustomAttribute<IdOfAttribute>()?.Table is { } target
                        && ids.GetValueOrDefault(target)?.Contains(id) != true)
                        table.Report(line, $"{name}: {target.Name} has no row {id}");
                }
            }
        }
        // Files of one name become one asset, so their values must differ across folders; tables
        // of the same class under other names may repeat them.
        foreach (var table in tables.GroupBy(text => (Path.GetFileName(text.File), text.RowType)))
        {
            foreach (var column in Columns.Of(table.Key.RowType).Where(column => column.IsDefined(typeof(UniqueAttribute))))
                CheckUnique(table, column);
        }
    }

    static void CheckUnique(IEnumerable<TableText> texts, FieldInfo column)
    {
        var places = new Dictionary<object, (TableText Text, int Line)>();
        foreach (var text in texts)
        {
            foreach (var (row, line) in text.Rows)
            {
                // Null and empty texts may repeat. TryAdd keeps the first place of a value, so
                // each later one is reported against that.
                if (column.GetValue(row) is not { } value || value.Equals("") || places.TryAdd(value, (text, line)))
                    continue;
                var first = places[value];
                text.Report(line, $"{column.Name}: {value} is taken by line {first.Line}{(first.Text == text ? "" : " of " + first.Text.File)}{Free(value)}");
            }
        }

        // The last three digits of a long id tell its table.
        string Free(object value)
        {
            if (value is not int id)
                return "";
            // Later rows count as well. If 12005 and 13005 are taken, the search goes on to 14005.
            var taken = texts.SelectMany(text => text.Rows).Select(entry => column.GetValue(entry.Row)).ToHashSet();
            while (taken.Contains(id))
                id += id < 1000 ? 1 : 1000;
            return $"; {id} is free";
        }
    }
}

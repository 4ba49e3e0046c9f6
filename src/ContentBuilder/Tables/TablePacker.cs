using System.Reflection;
using Oxnyl.Client;

namespace Oxnyl.ContentBuilder;

/// <summary>Turns the texts of a folder, one a table, into the assets of the configuration bundle.</summary>
static class TablePacker
{
    const string Bundle = "explorer_serializer";

    /// <summary>Adds each mistake to the errors, with its file and line.</summary>
    public static List<BuiltEntry> Pack(string folder, List<string> errors)
    {
        var rowTypes = FindRowTypes();
        var tables = new List<TableText>();
        foreach (string file in Directory.GetFiles(folder, "*.txt").Order(StringComparer.Ordinal))
        {
            if (rowTypes.TryGetValue(TableOf(file), out var rowType))
                tables.Add(new TableText(file, File.ReadAllLines(file), rowType, errors));
            else
                errors.Add($"{file}(1): error: there is no table {TableOf(file)}");
        }
        TableChecks.Run(tables);
        return [.. tables.Select(table => new BuiltEntry(
            Bundle,
            $"content/tables/{ZqBaseDataSerializer.AssetName(TableOf(table.File)).ToLowerInvariant()}.data",
            "",
            TableWriter.Write(table.RowType, [.. table.Rows.Select(entry => entry.Row)])))];
    }

    static string TableOf(string file) => "Config_" + Path.GetFileNameWithoutExtension(file);

    /// <summary>The class of the rows for each set of rows; a table may have two.</summary>
    static Dictionary<string, Type> FindRowTypes()
    {
        var types = new Dictionary<string, Type>();
        foreach (var type in typeof(NetBaseDataReader).Assembly.GetTypes())
        {
            if (type.GetCustomAttribute<TableAttribute>() is not { } table)
                continue;
            types.Add(type.Name, type);
            if (table.More != null)
                types.Add(table.More, type);
        }
        return types;
    }
}

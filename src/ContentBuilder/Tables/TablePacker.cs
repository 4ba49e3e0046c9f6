using System.Reflection;
using Oxnyl.Client;

namespace Oxnyl.ContentBuilder;

/// <summary>Turns the texts of a folder, one a table, into the assets of the configuration bundle.</summary>
public static class TablePacker
{
    /// <returns>The assets by name, or what is wrong, each mistake with its file and line.</returns>
    public static (Dictionary<string, byte[]> Assets, List<string> Errors) Pack(string folder)
    {
        var errors = new List<string>();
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
        if (errors.Count > 0)
            return ([], errors);
        return (tables.ToDictionary(
            table => ZqBaseDataSerializer.AssetName(TableOf(table.File)),
            table => TableWriter.Write(table.RowType, [.. table.Rows.Select(entry => entry.Row)])), errors);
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

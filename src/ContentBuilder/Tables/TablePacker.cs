using System.Reflection;
using Oxnyl.Client;

namespace Oxnyl.ContentBuilder;

/// <summary>
/// Turns the texts of the tables, and those of the scenes' triggers, into the assets that the game loads rows and records from: one file, one
/// asset.
/// </summary>
static class TablePacker
{
    /// <summary>Adds each mistake to the errors, with its file and line.</summary>
    public static List<BuiltEntry> Pack(string content, List<string> errors)
    {
        var types = typeof(NetBaseDataReader).Assembly.GetTypes();
        var triggers = types.Where(type => type.IsDefined(typeof(ZqTriggerAttribute))).ToDictionary(type => type.Name);
        var tables = ReadAll(content, "tables", "Config_", FindRowTypes(types), errors);
        var actions = ReadAll(content, "triggers/actions", "Zq", triggers, errors);
        var conditions = ReadAll(content, "triggers/conditions", "Zq", triggers, errors);
        TableChecks.Run([.. tables, .. actions, .. conditions]);
        return [
            .. tables.Select(table => Pack(table, "explorer_serializer", ZqBaseDataSerializer.AssetName("Config_" + NameOf(table.File)))),
            .. actions.Select(table => Pack(table, "explorer_triggerserializer", NameOf(table.File))),
            .. conditions.Select(table => Pack(table, "explorer_conditionserializer", NameOf(table.File))),
        ];
    }

    static List<TableText> ReadAll(string content, string folder, string prefix, Dictionary<string, Type> types, List<string> errors)
    {
        string path = Path.Combine(content, folder);
        var texts = new List<TableText>();
        string[] files = Directory.Exists(path) ? Directory.GetFiles(path, "*.txt") : [];
        foreach (string file in files.Order(StringComparer.Ordinal))
        {
            if (types.TryGetValue(prefix + NameOf(file), out var type))
                texts.Add(new TableText(file, File.ReadAllLines(file), type, errors));
            else
                errors.Add($"{file}(1): error: there is no class {prefix}{NameOf(file)}");
        }
        return texts;
    }

    static BuiltEntry Pack(TableText text, string bundle, string name)
    {
        string? tag = text.RowType.GetCustomAttribute<ZqTriggerAttribute>()?.Serializer;
        foreach (var record in text.Rows.Select(entry => entry.Row).OfType<ZqTriggerDataBase>())
            record.DataTag = tag ?? "";
        byte[] bytes = TableWriter.Write(text.RowType, [.. text.Rows.Select(entry => entry.Row)]);
        return new BuiltEntry(bundle, $"content/{name.ToLowerInvariant()}.data", "", bytes);
    }

    static string NameOf(string file) => Path.GetFileNameWithoutExtension(file);

    /// <summary>The class of the rows for each set of rows; a table may have two.</summary>
    static Dictionary<string, Type> FindRowTypes(Type[] types)
    {
        var found = new Dictionary<string, Type>();
        foreach (var type in types)
        {
            if (type.GetCustomAttribute<TableAttribute>() is not { } table)
                continue;
            found.Add(type.Name, type);
            if (table.More != null)
                found.Add(table.More, type);
        }
        return found;
    }
}

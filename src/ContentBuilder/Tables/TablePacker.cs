/*
 * Reads three folders of texts, checks their rows together and writes one asset for each file
 * name. ReadAll matches each file with its row class by prefix and name, TableChecks and
 * PathChecks then look at the rows, and the private Pack turns each group into bytes. Mistakes
 * only add to the shared list of errors, and entries are returned all the same, so a caller has to
 * look at that list before using them.
 */
using System.Reflection;
using Oxnyl.Client;

namespace Oxnyl.ContentBuilder;

/// <summary>
/// Turns the texts of the tables, and those of the scenes' triggers, into the assets that the game loads rows and records from: all files of
/// one name, in whichever subject's folder, become one asset.
/// </summary>
static class TablePacker
{
    /// <summary>Adds each mistake to the errors, with its file and line.</summary>
    public static List<BuiltEntry> Pack(string content, PathChecks paths, List<string> errors)
    {
        var types = typeof(NetBaseDataReader).Assembly.GetTypes();
        var triggers = types.Where(type => type.IsDefined(typeof(ZqTriggerAttribute))).ToDictionary(type => type.Name);
        var tables = ReadAll(content, "tables", "Config_", FindRowTypes(types), errors);
        var actions = ReadAll(content, "triggers/actions", "Zq", triggers, errors);
        var conditions = ReadAll(content, "triggers/conditions", "Zq", triggers, errors);
        // The three sets are checked in one call, so that ids in triggers can be found among the
        // rows of the tables.
        TableChecks.Run([.. tables, .. actions, .. conditions]);
        paths.Run([.. tables, .. actions, .. conditions]);
        return [
            .. ByName(tables).Select(table => Pack(table, "explorer_serializer", ZqBaseDataSerializer.AssetName("Config_" + table.Key))),
            .. ByName(actions).Select(table => Pack(table, "explorer_triggerserializer", table.Key)),
            .. ByName(conditions).Select(table => Pack(table, "explorer_conditionserializer", table.Key)),
        ];
    }

    static List<TableText> ReadAll(string content, string folder, string prefix, Dictionary<string, Type> types, List<string> errors)
    {
        string path = Path.Combine(content, folder);
        var texts = new List<TableText>();
        // A folder that does not exist counts as one without tables.
        string[] files = Directory.Exists(path) ? Directory.GetFiles(path, "*.txt", SearchOption.AllDirectories) : [];
        // Ordinal sorting by folder, then name, fixes the order of the rows in an asset, whatever
        // order the file system or culture would give.
        foreach (string file in files.OrderBy(file => Path.GetDirectoryName(file), StringComparer.Ordinal).ThenBy(NameOf, StringComparer.Ordinal))
        {
            // Item.txt below "tables" needs the name Config_Item among the types. A file without a
            // match is reported at its first line and left out.
            if (types.TryGetValue(prefix + NameOf(file), out var type))
                texts.Add(new TableText(file, File.ReadAllLines(file), type, errors));
            else
                errors.Add($"{file}(1): error: there is no class {prefix}{NameOf(file)} with [{(prefix == "Zq" ? "ZqTrigger" : "Table")}]");
        }
        return texts;
    }

    static IEnumerable<IGrouping<string, TableText>> ByName(IEnumerable<TableText> texts) => texts.GroupBy(text => NameOf(text.File));

    static BuiltEntry Pack(IEnumerable<TableText> texts, string bundle, string name)
    {
        // The first text speaks for all: files of one name in one set were given their class by
        // the same lookup.
        var type = texts.First().RowType;
        object[] rows = [.. texts.SelectMany(text => text.Rows).Select(entry => entry.Row)];
        // The tag comes from the attribute of the class and replaces what the record held, so it
        // has to be set before the rows are written. Rows of other kinds are passed over.
        foreach (var record in rows.OfType<ZqTriggerDataBase>())
            record.DataTag = type.GetCustomAttribute<ZqTriggerAttribute>()?.Serializer ?? "";
        byte[] bytes = TableWriter.Write(type, rows);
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
            // Add throws if a name is there already, so no set of rows can belong to two classes.
            found.Add(type.Name, type);
            // The second name leads to the same class, so files under either name are read with
            // the same columns but packed as separate assets.
            if (table.More != null)
                found.Add(table.More, type);
        }
        return found;
    }
}

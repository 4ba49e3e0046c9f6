/*
 * Run leads the whole build: it converts plain sources in parallel, then templates one by one,
 * then packs tables and checks scripts, while mistakes gather in one shared list. Only if that
 * list is empty does it copy the data, write the bundles to "Res" and clear out the cache, so a
 * failed build leaves the bundles of the one before. The same key enciphers the scripts and goes
 * into the boot record, which is why it is fetched before either is made.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using Oxnyl.Client;
using Oxnyl.Engine;

namespace Oxnyl.ContentBuilder;

/// <summary>
/// Turns the content folder into the game's data folder. Every folder below "resourcesx" becomes a bundle; what lies in "data" is copied.
/// A mistake is one line with file and line number; the bundles are written only when there is none.
/// </summary>
public sealed class ContentBuild(string contentFolder, string dataFolder)
{
    internal const string BootRecordName = "HeadCode.json";

    readonly string _content = Path.GetFullPath(contentFolder);
    readonly string _data = Path.GetFullPath(dataFolder);
    readonly List<string> _errors = [];

    public IReadOnlyList<string> Errors => _errors;

    public void Run()
    {
        GameTypes.Register();
        string key = ScriptKey.ReadOrCreate(_data + ".key");
        var files = SourceFile.FindAll(_content);
        var assets = new AssetIndex(files);
        var templates = new TemplateConverter(assets);
        var cache = new ConversionCache(_data + ".cache");
        var entries = new List<BuiltEntry>[files.Count];
        // Each file fills its own slot, so the slots need no lock and the entries keep the order
        // of the files, however the threads run. Templates get an empty list here, which the next
        // loop replaces.
        Parallel.For(0, files.Count, i => entries[i] = Try(files[i], () => Convert(files[i], cache, key)));
        for (int i = 0; i < files.Count; i++)
        {
            if (TemplateConverter.Takes(files[i]))
                entries[i] = Try(files[i], () => templates.Convert(files[i]) is { } entry ? [entry] : []);
        }
        var tables = TablePacker.Pack(_content, new PathChecks(assets, templates), _errors);
        var scripts = files.FindAll(file => file.Ending == ".lua");
        _errors.AddRange([.. scripts.SelectMany(new ScriptPaths(assets).Mistakes), .. scripts.SelectMany(ScriptNames.Mistakes)]);
        string bootRecord = BootRecord(key);
        // The checks above have all run by now, so one build reports the mistakes of every step.
        // Returning here also skips DropUnused, which keeps finished conversions for the next try.
        if (_errors.Count > 0)
            return;
        var built = entries.SelectMany(list => list).Concat(tables).ToList();
        CopyData(bootRecord);
        Write(built, templates.Needs);
        cache.DropUnused();
    }

    static List<BuiltEntry> Convert(SourceFile file, ConversionCache cache, string key)
    {
        if (TemplateConverter.Takes(file))
            return [];
        var converter = Converters.Find(file.Ending) ?? throw new ContentException($"no kind of content ends with \"{file.Ending}\"");
        var (bytes, settings) = cache.GetOrConvert(file, converter, key);
        // With the result ending ".png", "icon.svg" becomes "icon.png"; a converter without one
        // leaves the ending as it is.
        return [new BuiltEntry(file.Bundle, Path.ChangeExtension(file.AssetName, converter.ResultEnding ?? file.Ending), settings, bytes)];
    }

    List<BuiltEntry> Try(SourceFile file, Func<List<BuiltEntry>> convert)
    {
        try
        {
            return convert();
        }
        catch (ContentException e)
        {
            // Run comes here from several threads at once, and a List does not bear that.
            lock (_errors)
                _errors.Add(e.At(file.FullPath));
            return [];
        }
    }

    void Write(List<BuiltEntry> built, Dictionary<string, HashSet<string>> needs)
    {
        string folder = Path.Combine(_data, "Res");
        Directory.CreateDirectory(folder);
        var bundles = built.GroupBy(entry => entry.Bundle).ToDictionary(group => group.Key, group => group.ToList());
        // A bundle without recorded needs gets an empty set, so that the manifest lists it too.
        // "Res" joins the bundles only afterwards.
        foreach (string bundle in bundles.Keys)
            needs.TryAdd(bundle, []);
        bundles["Res"] = [new BuiltEntry("Res", "assetbundlemanifest.data", "", BundleManifest.Write(needs))];
        foreach (var (bundle, entries) in bundles)
            BundleFile.Write(Path.Combine(folder, bundle), entries.Select(entry => (entry.Name, entry.Settings, entry.Bytes)));
        // Removes bundles that this build no longer makes. The manifest stays, since "Res" is a
        // key as well.
        foreach (string old in Directory.EnumerateFiles(folder))
        {
            if (!bundles.ContainsKey(Path.GetFileName(old)))
                File.Delete(old);
        }
    }

    /// <summary>The boot record with the key under which this build's scripts are enciphered.</summary>
    string BootRecord(string key)
    {
        string path = Path.Combine(_content, "data", BootRecordName);
        try
        {
            var record = JsonSerializer.Deserialize<JsonObject>(File.ReadAllBytes(path)) ?? [];
            record["HeadCodePassword"] = key;
            return record.ToJsonString(new JsonSerializerOptions { WriteIndented = true });
        }
        catch (JsonException e)
        {
            // JsonException counts lines from zero and may have none: 4 is reported as 5, null as
            // 1.
            _errors.Add(new ContentException(e.Message, (int)(e.LineNumber ?? 0) + 1).At(path));
            return "";
        }
    }

    void CopyData(string bootRecord)
    {
        Directory.CreateDirectory(_data);
        foreach (string file in Directory.EnumerateFiles(Path.Combine(_content, "data")))
            File.Copy(file, Path.Combine(_data, Path.GetFileName(file)), overwrite: true);
        // Must follow the copying, which puts the content's unchanged record under this same name.
        File.WriteAllText(Path.Combine(_data, BootRecordName), bootRecord);
    }
}

/// <summary>An entry on its way into a bundle.</summary>
sealed record BuiltEntry(string Bundle, string Name, string Settings, byte[] Bytes);

/*
 * Measures how long a new process needs to load all tables. Run writes an enlarged item table to a
 * temporary file and starts this program nine times with its path; each of those ends up in Load,
 * which prints its own time. ManyItems makes the rows by cloning the real ones.
 */
using System.Diagnostics;
using Oxnyl.Client;
using Oxnyl.ContentBuilder;
using Oxnyl.Engine;

namespace Oxnyl.Benchmarks;

/// <summary>All tables of the game, the one of the items grown to 10,000 rows, as a process loads them that has just started.</summary>
static class TableLoading
{
    const int RowCount = 10_000, Starts = 9;
    const string Items = "Config_Props_SerializerSet";

    /// <summary>Writing the items warms this process up, so others load them.</summary>
    public static void Run()
    {
        string file = Path.GetTempFileName();
        File.WriteAllBytes(file, TableWriter.Write(typeof(Config_Props), [.. ManyItems()]));
        for (int i = 0; i < Starts; i++)
        {
            using var process = Process.Start(Environment.ProcessPath!, ["rows", file]);
            // One process at a time, so that they do not compete and the file outlives them all.
            process.WaitForExit();
        }
        File.Delete(file);
    }

    public static void Load(string file)
    {
        // Opened before the clock starts, so only reading and deserializing count.
        var bundle = OpenTables();
        long start = Stopwatch.GetTimestamp();
        var items = new ZqBaseDataSerializer();
        items.Read(File.ReadAllBytes(file));
        items.Deserializer();
        foreach (string name in bundle.AssetNames)
        {
            // The bundle's own item table is skipped, since the large one has taken its place.
            if (!name.Contains(Items, StringComparison.OrdinalIgnoreCase))
                bundle.Load<ZqBaseDataSerializer>(Path.GetFileNameWithoutExtension(name))!.Deserializer();
        }
        Console.WriteLine($"{Stopwatch.GetElapsedTime(start).TotalMilliseconds:F0} ms for all tables, with {Config_Props.Datas.Count} items");
    }

    static Bundle OpenTables() => new BundleStore().Open(Path.Combine(AppContext.BaseDirectory, "Data", "Res", "explorer_serializer"))!;

    static IEnumerable<Config_Props> ManyItems()
    {
        OpenTables().Load<ZqBaseDataSerializer>(Items)!.Deserializer();
        int[] ids = [.. Config_Props.Datas.Keys];
        for (int i = 0; i < RowCount; i++)
        {
            // Goes round the real rows and numbers the copies from 1: with four ids, i = 5 clones
            // the second and gets UID 6.
            var row = Config_Props.ClonedData(ids[i % ids.Length])!;
            row.UID = i + 1;
            yield return row;
        }
    }
}

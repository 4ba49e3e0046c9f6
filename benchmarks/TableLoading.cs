using BenchmarkDotNet.Attributes;
using BenchmarkDotNet.Engines;
using Oxnyl.Client;
using Oxnyl.ContentBuilder;
using Oxnyl.Engine;

namespace Oxnyl.Benchmarks;

/// <summary>All tables of the game, the one of the items grown to 10,000 rows, as a process loads them that has just started.</summary>
[SimpleJob(RunStrategy.ColdStart, launchCount: 15, warmupCount: 0, iterationCount: 1)]
public class TableLoading
{
    const int RowCount = 10_000;
    const string Items = "Config_Props_SerializerSet";

    static readonly string _items = Path.Combine(Path.GetTempPath(), "oxnyl-benchmark-items");
    Bundle _bundle = null!;

    [GlobalSetup]
    public void Prepare()
    {
        _bundle = new BundleStore().Open(Path.Combine(FindData(AppContext.BaseDirectory), "Res", "explorer_serializer"))!;
        // The first process writes them, which warms it up; the others only read.
        if (!File.Exists(_items))
            File.WriteAllBytes(_items, TableWriter.Write(typeof(Config_Props), [.. ManyItems()]));
    }

    [Benchmark]
    public void AllTables()
    {
        var items = new ZqBaseDataSerializer();
        items.Read(File.ReadAllBytes(_items));
        items.Deserializer();
        foreach (string name in _bundle.AssetNames)
        {
            if (!name.Contains(Items, StringComparison.OrdinalIgnoreCase))
                _bundle.Load<ZqBaseDataSerializer>(Path.GetFileNameWithoutExtension(name))!.Deserializer();
        }
    }

    IEnumerable<Config_Props> ManyItems()
    {
        _bundle.Load<ZqBaseDataSerializer>(Items)!.Deserializer();
        int[] ids = [.. Config_Props.Datas.Keys];
        for (int i = 0; i < RowCount; i++)
        {
            var row = Config_Props.ClonedData(ids[i % ids.Length])!;
            row.UID = i + 1;
            yield return row;
        }
    }

    static string FindData(string folder)
    {
        string data = Path.Combine(folder, "build", "data");
        return Directory.Exists(data) ? data : FindData(Path.GetDirectoryName(folder)!);
    }
}

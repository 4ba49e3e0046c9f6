using Oxnyl.Client;
using Oxnyl.Engine;

namespace Oxnyl.Server;

/// <summary>The rows that the client reads, from the same data: a price stands once. Each server has its own copy, read at first use.</summary>
public sealed class Tables(string dataFolder)
{
    readonly Dictionary<Type, object> _tables = [];

    /// <summary>All rows of a table, in the order in which they were written.</summary>
    public IReadOnlyList<T> Rows<T>() where T : NetBaseDataReader => Table<T>().Values;

    public T? Row<T>(int id) where T : NetBaseDataReader => Table<T>().GetValueOrDefault(id);

    /// <summary>A row of the constants, which each subject names in an enumeration of its own.</summary>
    public int Value(Enum constant) => (int)Row<Config_Constant>(Convert.ToInt32(constant))!.Value;

    /// <summary>The same for one that is a list.</summary>
    public int[] Values(Enum constant) => Array.ConvertAll(Row<Config_Constant>(Convert.ToInt32(constant))!.StrValue.Split(' '), int.Parse);

    /// <summary>What a row of the rewards holds.</summary>
    public Goods[] Reward(int id) => [.. Row<Config_WelfareReward>(id)!.Rewards.Unit.Select(unit => new Goods(unit.ItemId, unit.ItemNum))];

    /// <summary>All that a row of the drop units holds, whatever the chances; nothing where there is no such row.</summary>
    public Goods[] Award(int id) => [.. Row<Config_DropUnit>(id)?.DropItemList.DropItem.Select(item => new Goods(item.ItemId, item.Count)) ?? []];

    /// <summary>The highest VIP level that he has reached.</summary>
    public Config_Vip? VipOf(Role role) => Rows<Config_Vip>().LastOrDefault(row => row.VipLv <= role.VipLevel);

    /// <summary>Adds a row for this server alone, or replaces one.</summary>
    public void Set<T>(T row) where T : NetBaseDataReader => Table<T>()[row.UID] = row;

    /// <summary>What the triggers of all scenes do.</summary>
    public IReadOnlyList<ZqTriggerDataBase> TriggerActions => field ??= Read<ZqTriggerDataBase>("explorer_triggerserializer", ".data");

    OrderedDictionary<int, T> Table<T>() where T : NetBaseDataReader
    {
        if (_tables.TryGetValue(typeof(T), out object? known))
            return (OrderedDictionary<int, T>)known;
        var table = new OrderedDictionary<int, T>();
        foreach (string asset in TableAttribute.AssetsOf(typeof(T)))
        {
            foreach (var row in Read<NetBaseDataReader>("explorer_serializer", $"/{asset}.data"))
                table[row.UID] = (T)row;
        }
        _tables[typeof(T)] = table;
        return table;
    }

    List<T> Read<T>(string bundle, string nameEnd) where T : class
    {
        using var file = File.OpenRead(Path.Combine(dataFolder, "Res", bundle));
        return [.. BundleFile.ReadTable(file)
            .Where(entry => entry.Name.EndsWith(nameEnd, StringComparison.OrdinalIgnoreCase))
            .SelectMany(entry => RecordFile.Read<T>(BundleFile.Read(file, entry)))];
    }
}

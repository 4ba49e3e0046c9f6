using System.Reflection;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>A set of rows as it lies in the configuration bundle.</summary>
public class ZqBaseDataSerializer : DataAsset
{
    NetBaseDataReader[] mDatas = [];

    /// <summary>Loads the asset of this name and lets it fill its table. The resource manager provides it.</summary>
    public static Action<string>? Load { get; set; }

    public static string AssetName(string table) => table + "_SerializerSet";

    /// <summary>The name of the table that the rows go to; empty without rows.</summary>
    public virtual string SerializerPath() => mDatas is [var row, ..] ? row.GetType().Name : "";

    /// <summary>The name of the rows themselves: that of their table, or for its second set what tells that apart ("Config_Monster").</summary>
    public virtual string DataPath() =>
        mDatas is [var row, ..] && row.GetType().GetCustomAttribute<TableAttribute>()?.More is { } more
        && Name.Equals(AssetName(more), StringComparison.OrdinalIgnoreCase)
            ? more.Replace(SerializerPath(), "Config")
            : SerializerPath();

    /// <summary>Moves the rows into their table.</summary>
    public virtual void Deserializer()
    {
        foreach (var row in mDatas)
            row.Keep();
    }

    /// <summary>Empties the table that the rows went to.</summary>
    public virtual void OnCleanData()
    {
        if (mDatas.Length > 0)
            mDatas[0].CleanTable();
    }

    public override void Read(ReadOnlySpan<byte> bytes) => mDatas = RecordFile.Read<NetBaseDataReader>(bytes);
}

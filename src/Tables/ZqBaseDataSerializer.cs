using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>A set of rows as it lies in the configuration bundle.</summary>
public class ZqBaseDataSerializer : DataAsset
{
    NetBaseDataReader[] mDatas = [];

    /// <summary>Loads the asset of this name and lets it fill its table. The resource manager provides it.</summary>
    public static Action<string>? Load { get; set; }

    public static string AssetName(string table) => table + "_SerializerSet";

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

using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// A set of rows as it lies in the configuration bundle: the name of the rows' class, the header that describes them, their number, and the
/// rows.
/// </summary>
public class ZqBaseDataSerializer : DataAsset
{
    NetBaseDataReader[] mDatas = [];
    NetBaseDataReader? _anyRow;

    /// <summary>Loads the asset of this name and lets it fill its table. The resource manager provides it.</summary>
    public static Action<string>? Load { get; set; }

    public static string AssetName(string table) => table + "_SerializerSet";

    /// <summary>Moves the rows into their table.</summary>
    public virtual void Deserializer()
    {
        foreach (var row in mDatas)
            row.Keep();
    }

    public virtual void OnCleanData() => _anyRow?.CleanTable();

    public override void Read(ReadOnlySpan<byte> bytes)
    {
        using var reader = new BinaryReader(new MemoryStream(bytes.ToArray()));
        string table = reader.ReadString();
        var type = typeof(NetBaseDataReader).Assembly.GetType($"{typeof(NetBaseDataReader).Namespace}.{table}");
        if (type == null || !type.IsSubclassOf(typeof(NetBaseDataReader)))
            throw new InvalidDataException($"there is no table {table}");
        var header = new HeadNode();
        header.Construct(reader);
        int count = reader.ReadInt32();
        if (count < 0 || count > bytes.Length)
            throw new InvalidDataException($"{table} cannot hold {count} rows");
        mDatas = new NetBaseDataReader[count];
        for (int i = 0; i < count; i++)
            header.Read(reader, mDatas[i] = NewRow());
        _anyRow = NewRow();

        NetBaseDataReader NewRow() => (NetBaseDataReader)Activator.CreateInstance(type)!;
    }
}

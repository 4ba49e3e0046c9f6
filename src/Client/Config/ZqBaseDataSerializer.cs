namespace Oxnyl.Client;

/// <summary>
/// A set of rows as it lies in the configuration bundle: the name of the rows' class, the header that describes them, their number, and the
/// rows.
/// </summary>
public class ZqBaseDataSerializer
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

    public void Fill(Stream bytes)
    {
        using var reader = new BinaryReader(bytes);
        string table = reader.ReadString();
        var type = typeof(NetBaseDataReader).Assembly.GetType($"{typeof(NetBaseDataReader).Namespace}.{table}");
        if (type == null || !type.IsSubclassOf(typeof(NetBaseDataReader)))
            throw new InvalidDataException($"There is no table {table}");
        var header = new HeadNode();
        header.Construct(reader);
        mDatas = new NetBaseDataReader[reader.ReadInt32()];
        for (int i = 0; i < mDatas.Length; i++)
        {
            var row = (NetBaseDataReader)Activator.CreateInstance(type)!;
            header.Read(reader, row);
            mDatas[i] = row;
        }
        _anyRow = (NetBaseDataReader)Activator.CreateInstance(type)!;
    }
}

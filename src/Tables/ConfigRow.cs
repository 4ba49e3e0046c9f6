using System.Reflection;

namespace Oxnyl.Client;

/// <summary>
/// A row, and through its static members the table of all such rows: <c>Config_FishGun.GetData(id)</c>. A table loads its rows when it is
/// first read, and again whenever it is read while empty. Columns are the public fields; rows are shared by all who read them.
/// </summary>
public abstract class ConfigRow<T> : NetBaseDataReader
    where T : ConfigRow<T>
{
    protected static readonly Map<int, T> mDatas;
    static readonly string[] SerializerPath;

    static ConfigRow()
    {
        var table = typeof(T).GetCustomAttribute<TableAttribute>() ?? throw new InvalidOperationException($"{typeof(T)} lacks its table attribute");
        mDatas = new Map<int, T>(table.Rows);
        SerializerPath = [.. TableAttribute.AssetsOf(typeof(T)).Append("").Take(2)];
    }

    public static string DataFileName => typeof(T).Name;

    public static string HeaderFileName => DataFileName + "_hdr";

    /// <summary>All rows by id, in the order in which they were written.</summary>
    public static Map<int, T> Datas
    {
        get
        {
            if (mDatas.Count < 1)
            {
                foreach (string path in SerializerPath)
                    ZqBaseDataSerializer.Load?.Invoke(path);
            }
            return mDatas;
        }
    }

    public static bool HasData(int id) => Datas.ContainsKey(id);

    public static T? GetData(int id) => Datas.TryGetValue(id, out var row) ? row : null;

    public static void SetData(int id, T row) => mDatas[id] = row;

    public static void CleanData() => mDatas.Clear();

    /// <summary>A copy whose columns can be changed. Nested records and arrays are still those of the table.</summary>
    public static T? ClonedData(int id) => (T?)GetData(id)?.MemberwiseClone();

    public void ReadFile(string filePath) { }

    protected void ReadHeader() { }

    internal override void Keep() => SetData(UID, (T)this);

    internal override void CleanTable() => CleanData();
}

/*
 * Fills tables in two separate ways: LoadAllDatas reads a new instance of each concrete table
 * class in the base class's assembly and keeps none here, while LoadData reads a table for one
 * path and remembers it until UnLoadData removes that path.
 */
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Tables that read files of their own, each file once.</summary>
public class ZqDataReader
{
    protected static ZqDataReader? mInstance;
    readonly Map<string, NetBaseDataReader> dataMap = new();

    public ZqDataReader() => mInstance = this;

    /// <summary>The one made last.</summary>
    public static ZqDataReader? Instance => mInstance;

    /// <summary>Lets every table read what it has to.</summary>
    [ForOthers]
    public void LoadAllDatas()
    {
        foreach (var type in typeof(NetBaseDataReader).Assembly.GetTypes())
        {
            if (!type.IsAbstract && type.IsSubclassOf(typeof(NetBaseDataReader)))
                ((NetBaseDataReader)Activator.CreateInstance(type)!).Read();
        }
    }

    [ForOthers]
    public void LoadData<T>(string path)
        where T : NetBaseDataReader, new()
    {
        if (dataMap.ContainsKey(path))
            return;
        var table = new T();
        NylEngineCommon.AppendDebugInfo("读取数据.\n" + table);
        // Added before Read, so a request for the same path from within Read returns at once. The
        // path alone is the key, whatever T is.
        dataMap.Add(path, table);
        table.Read(path);
    }

    [ForOthers]
    public void UnLoadData<T>(string path)
        where T : NetBaseDataReader => dataMap.Remove(path);
}

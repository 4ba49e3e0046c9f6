using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The scripts' side of the data manager.</summary>
public interface IData
{
    void OnInit();

    void ResetData();

    object? GetData(int id);

    void SetData(int id, int value);
}

/// <summary>Makes the scripts' data manager: "DataMgr.New".</summary>
public delegate IData? DataNew();

/// <summary>Names of data. Those above 999 live with the scripts only.</summary>
public enum DataID
{
    RealNameLevel = 10,
    Package = 1000,
    BattleScene = 10024,
    BattleCopy = 10025,
}

/// <summary>A record of native data.</summary>
public class ZqDataBase;

/// <summary>The bridge to the data that the scripts keep.</summary>
public sealed class NylDataMgr : NylSingleton<NylDataMgr>
{
    const int LastNative = 999;

    readonly Map<DataID, ZqDataBase> data = new();
    IData? dataMgr;

    /// <summary>Kept for scripts.</summary>
    public int InitialVipLevel { get; set; }

    public override void OnInit()
    {
        var scripts = NylLuaMgr.Instance.luaEnv;
        scripts.Run("require 'DataMgr'", "chunk");
        dataMgr = scripts.Get<DataNew>("DataMgr.New")?.Invoke();
        if (dataMgr == null)
            Log.Error("DataMgr.New path is illegal!!!");
        else
            dataMgr.OnInit();
    }

    public ZqDataBase? GetData(DataID id)
    {
        if ((int)id <= LastNative)
            return data.TryGetValue(id, out var record) ? record : CreateScript(id);
        Log.Warning("访问lua层数据，请用GetDataset接口！");
        return null;
    }

    /// <summary>No kind of native record exists yet.</summary>
    public ZqDataBase? CreateScript(DataID id)
    {
        Log.Warning($"未找到相应id类型:{id}");
        return null;
    }

    [ForOthers]
    public ScriptTable? GetDataset(DataID id) => GetLuaData(id) as ScriptTable;

    public object? GetLuaData(DataID id) => dataMgr?.GetData((int)id);

    public void ResetData() => dataMgr?.ResetData();

    public void SetData(int id, int value) => dataMgr?.SetData(id, value);
}

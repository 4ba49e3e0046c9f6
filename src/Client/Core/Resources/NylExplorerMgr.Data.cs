using System.Text.Json;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The data that the game needs from its start on: tables, scripts, the records of scene triggers, fonts, and when skills take effect.</summary>
public sealed partial class NylExplorerMgr
{
    readonly Queue<ZqBaseDataSerializer?> Serializers = [];

    readonly Dictionary<int, List<ZqTriggerDataBase>> TriggerDataSerializers = new(50);
    readonly Dictionary<int, List<ZqTriggerDataBase>> ConditionDataSerializers = new(10);

    public Bundle? GameConfig { get; private set; }

    public Dictionary<int, ZqSkillData> SkillDatas { get; } = new(200);

    public Dictionary<int, ZqSkillData> ExpressionDatas { get; } = new(200);

    /// <summary>Opens the bundle from which the tables fill themselves.</summary>
    public void OnLoadGameConfig(string name) => GameConfig = World.Current.Bundles.Find(BundleFile(Root + name));

    /// <summary>Fills a table with the rows of this name.</summary>
    public void OnGameConfigLoading(string name)
    {
        if (name.Length == 0 || GameConfig == null)
            return;
        var rows = GameConfig.Load<ZqBaseDataSerializer>(name);
        rows?.Deserializer();
        Serializers.Enqueue(rows);
    }

    /// <summary>Turns to the new files after an update: the game begins anew, for what it has loaded and made by now may not fit them.</summary>
    public void OnResetConfig() => MainThread.Post(NylGameCore.Begin);

    /// <summary>Reads all scripts, and which bundles need which others.</summary>
    public void LoadingLua()
    {
        if (World.Current.Bundles.Find("lua") is { } bundle)
            KeepAll<TextAsset>("lua", bundle, unload: true);
        OnLoadAssetManifest();
    }

    /// <summary>Begins to load what scene triggers do, and when.</summary>
    public void OnDeserializerTrigger()
    {
        LoadTriggerData("TriggerSerializer", TriggerDataSerializers);
        LoadTriggerData("ConditionSerializer", ConditionDataSerializers);
    }

    /// <summary>What a scene trigger does; null when it does nothing.</summary>
    public List<ZqTriggerDataBase>? GetTriggerData(int id) => TriggerDataSerializers.GetValueOrDefault(id);

    /// <summary>When it does so; null for always.</summary>
    public List<ZqTriggerDataBase>? GetConditionData(int id) => ConditionDataSerializers.GetValueOrDefault(id);

    /// <summary>The times of a skill; all zero for one without.</summary>
    public ZqSkillData GetSkillData(int id)
    {
        if (!SkillDatas.TryGetValue(id, out var data))
            SkillDatas[id] = data;
        return data;
    }

    /// <summary>Begins to load what every scene uses.</summary>
    public new void OnStart()
    {
        SceneMgr = NylSingle.GetSingle<NylSceneMgr>();
        NylGameCommon.LoadFont();
        LoadAll<SceneObject>("triggergroup", null, unload: true, isOverride: true);
        Load<TextAsset>("Fighting/Expression", text => ParsingData(text, ExpressionDatas));
        Load<TextAsset>("Fighting/Skill", text => ParsingData(text, SkillDatas));
    }

    /// <summary>Empties the tables, which fill themselves when they are next read.</summary>
    void CleanTables()
    {
        while (Serializers.TryDequeue(out var rows))
            rows?.OnCleanData();
    }

    void LoadTriggerData(string bundle, Dictionary<int, List<ZqTriggerDataBase>> into) => LoadAll<ZqTriggerDataSerializer>(
        bundle,
        () =>
        {
            foreach (var record in GetAssets<ZqTriggerDataSerializer>(bundle)?.SelectMany(asset => asset!.OnGetDataBases()) ?? [])
            {
                if (!into.TryGetValue(record.DataIndex, out var records))
                    into[record.DataIndex] = records = [];
                records.Add(record);
            }
        },
        unload: true,
        isOverride: true);

    /// <summary>Reads one record a line, up to the end or the first empty line.</summary>
    public static void ParsingData(TextAsset? asset, Dictionary<int, ZqSkillData> into)
    {
        if (asset == null)
            return;
        foreach (string line in asset.Text.Split('\n'))
        {
            if (string.IsNullOrWhiteSpace(line))
                return;
            try
            {
                var data = JsonSerializer.Deserialize<ZqSkillData>(line);
                into[data.SkillId] = data;
            }
            catch (JsonException e)
            {
                Log.Error($"{asset.Name}: {e.Message}");
                return;
            }
        }
    }
}

namespace Oxnyl.Client;

/// <summary>The triggers of the level, by their ids. They lie here because a scene and its mirror share them.</summary>
public partial class NylSceneMgr
{
    public Dictionary<int, int> FinishMap { get; } = [];

    public Dictionary<int, NylTriggerAgent> TriggerMap { get; } = [];

    public Dictionary<int, List<ZqTriggerDataBase>> TriggerDataMap { get; } = [];
}

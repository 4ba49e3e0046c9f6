using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The triggers of a scene, by their ids. Only battle scenes have any.</summary>
public partial class NylSceneEmpty
{
    public Transform? TriggerGroup { get; internal set; }

    /// <summary>How often each has fired.</summary>
    public Dictionary<int, int>? FinishMap { get; protected set; }

    public Dictionary<int, NylTriggerAgent>? TriggerMap { get; protected set; }

    public Dictionary<int, List<ZqTriggerDataBase>>? triggerDataMap { get; protected set; }

    /// <summary>The one that fired last. Setting it counts a firing.</summary>
    public int CurrentTrigger
    {
        get;
        set
        {
            field = value;
            FinishMap?[value] = FinishMap.GetValueOrDefault(value) + 1;
        }
    }

    public NylTriggerAgent? GetTriggerAgent(int triggerId) => TriggerMap?.GetValueOrDefault(triggerId).OrNone();

    public List<NylTriggerBase>? GeTriggerBases(int triggerId) => GetTriggerAgent(triggerId)?.TriggerBase;

    public NylTriggerBase? GeTriggerBaseByIndex(int triggerId, int index) => GeTriggerBases(triggerId)?.Find(action => action.Index == index);

    public virtual void OnInitData(bool clearData) { }

    public virtual void OnLoadTrigger() { }
}

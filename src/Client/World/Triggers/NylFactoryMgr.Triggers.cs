using System.Globalization;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Puts the triggers of a scene together from their objects and records.</summary>
public static partial class NylFactoryMgr
{
    /// <summary>The triggers of which the servers have been told.</summary>
    public static List<int> SnycTrigger { get; } = new(100);

    /// <summary>Those that fired before the servers listened.</summary>
    public static List<int> WaitActiveBases { get; } = new(100);

    static NylExplorerMgr Explorer => NylSingle.GetSingle<NylExplorerMgr>()!;

    /// <param name="triggerPath">The name of the trigger's object, which is its id.</param>
    public static List<ZqTriggerDataBase>? CreateSceneTrigger(string triggerPath, string group, out int triggerId)
    {
        triggerId = int.TryParse(triggerPath, CultureInfo.InvariantCulture, out int id) ? id : 0;
        return Explorer.GetTriggerData(triggerId);
    }

    /// <param name="newId">From 1 on: the id under which it runs, with the records of the other.</param>
    public static NylTriggerAgent? OnCreateSceneTriggerAgent(
        int triggerId, NylSceneEmpty scene, Transform? triggerGroup, string group, List<ZqTriggerDataBase>? data, int newId)
    {
        int id = newId >= 1 ? newId : triggerId;
        if (triggerGroup.OrNone()?.Find(id.ToString(CultureInfo.InvariantCulture))?.Object is not { } place
            || Explorer.GetTriggerData(triggerId) is not { } records)
        {
            return null;
        }
        var agent = place.AddComponent<NylTriggerAgent>();
        if (place.GetComponent<BoxShape>() is { } box)
        {
            var area = place.AddComponent<NylEditorArea>();
            (area.Center, area.Size) = (box.Center, box.Size);
        }
        var conditions = GetTriggerCondition(triggerId, group, scene);
        List<NylTriggerBase> actions = [];
        foreach (var record in records.Where(record => records.Count == 1 || record.SerialNumber > 0))
        {
            if (NylTriggerDataTools.CreateEmptyTrigger(record.DataTag) is not { } action)
                continue;
            action.OnInit(id, agent, record, records.Count == 1, conditions);
            actions.Add(action);
        }
        agent.OnInit(records.FindLast(record => record.SerialNumber < 1), actions, conditions, id);
        return agent;
    }

    public static List<NylConditionBase>? GetTriggerCondition(int triggerId, string group, NylSceneEmpty scene) =>
        Explorer.GetConditionData(triggerId) is not [_, ..] records ? null : records.ConvertAll(record =>
        {
            var condition = NylTriggerDataTools.CreateEmpty(record.DataTag);
            condition.AnalysisParam(record, scene);
            return condition;
        });
}

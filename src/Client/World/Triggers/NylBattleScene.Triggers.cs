/*
 * Takes the triggers of a scene from a template object to running agents. OnInitData must come
 * first, since ParseTriggers writes into the map it sets without a check. ParseTriggers copies the
 * template and gathers the records by id, and OnLoadTrigger makes an agent of each entry.
 * StepTriggers then updates the agents and holds players and monsters against their areas.
 */
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Reads, starts and steps the triggers. A scene whose triggers are missing loads without them.</summary>
public partial class NylBattleScene
{
    public override void OnInitData(bool clearData)
    {
        // These are the manager's own maps, not copies, so clearing them here empties them for
        // every holder.
        var scenes = NylGameCore.Instance!.SceneMgr;
        (FinishMap, TriggerMap, triggerDataMap) = (scenes.FinishMap, scenes.TriggerMap, scenes.TriggerDataMap);
        if (!clearData)
            return;
        FinishMap.Clear();
        TriggerMap.Clear();
        triggerDataMap.Clear();
    }

    public override void OnLoadTrigger()
    {
        if (TriggerMap == null || triggerDataMap == null)
        {
            // The servers may still be answering the scene before: then they set this one going once more.
            if (IsEnter)
                Log.Error("OnLoadTrigger error: TriggerMap == Null");
            return;
        }
        // An id that already has an agent is passed over, so a repeated call does not add a second
        // one to the same object.
        foreach (var (id, data) in triggerDataMap)
        {
            if (SceneDeploy == null)
                Log.Error("OnLoadTrigger error: SceneDeploy == Null");
            else if (GetTriggerAgent(id) == null
                && NylFactoryMgr.OnCreateSceneTriggerAgent(id, this, TriggerGroup, SceneDeploy.TriggerGroup, data, 0) is { } agent)
                TriggerMap[id] = agent;
        }
        // Copied and cleared first, because OnWaitOff may park a trigger again and so add to the
        // list during the walk.
        int[] parked = [.. NylFactoryMgr.WaitActiveBases];
        NylFactoryMgr.WaitActiveBases.Clear();
        foreach (int id in parked)
            GetTriggerAgent(id)?.OnWaitOff();
    }

    /// <summary>
    /// Units that join during the walk wait for the next step, and the second bound ends it early
    /// if the list shrinks. EnterArea is called at each step while a unit stands inside, so
    /// conditions that come to hold later can still fire.
    /// </summary>
    static void CheckArea(NylTriggerAgent agent, List<NylUnit> units)
    {
        for (int i = 0, count = units.Count; i < count && i < units.Count; i++)
        {
            if (agent.IsEnterArea(units[i]))
                agent.EnterArea(units[i]);
            else if (agent.IsExitArea(units[i]))
                agent.ExitArea(units[i]);
        }
    }

    void ParseTriggers()
    {
        if (SceneDeploy == null)
            Log.Error("SceneDeploy Error:" + Scene);
        if (SceneDeploy?.TriggerGroup is not { Length: > 0 } name)
            return;
        if (NylGameCore.Instance!.ExplorerMgr.GetAsset<SceneObject>("TriggerGroup/" + name) is not { } template)
        {
            Log.Error("OnParsingTrigger:" + name);
            return;
        }
        TriggerGroup = template.Copy(SceneRoot?.Transform).Transform;
        foreach (var place in TriggerGroup.Children)
        {
            if (NylFactoryMgr.CreateSceneTrigger(place.Name, name, out int id) is { Count: > 0 } data)
                triggerDataMap![id] = data;
            else
                Log.Error($"Trigger {place.Name} of {name} has no rows");
        }
    }

    void StepTriggers()
    {
        if (TriggerMap == null)
            return;
        foreach (var agent in TriggerMap.Values)
        {
            // Passes over a trigger that does not loop once it has been reported to the servers.
            if (agent.CheckTrigger())
                continue;
            agent.OnUpdate();
            if (!agent.CheckArea())
                continue;
            CheckArea(agent, NylFactoryMgr.playerComponents);
            CheckArea(agent, NylFactoryMgr.monsterComponents);
        }
    }
}

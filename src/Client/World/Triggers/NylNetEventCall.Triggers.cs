/*
 * Looks up agents in the current scene and runs their actions: OnTrigger for a fresh firing,
 * OnImmediatelyTrigger with the scene's Master for earlier ones. Unknown ids are passed over.
 */
using Google.Protobuf.Collections;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The servers' word that triggers have fired.</summary>
public partial class NylNetEventCall
{
    static void OnTriggerOff(int triggerId, long entityId) => SceneWithTriggers()?.GetTriggerAgent(triggerId)?.OnTrigger(UnitOf(entityId));

    static void OnWaitingTriggersOff(RepeatedField<int>? triggerIds)
    {
        if (triggerIds == null || SceneWithTriggers() is not { } scene)
            return;
        foreach (int id in triggerIds)
            scene.GetTriggerAgent(id)?.OnImmediatelyTrigger(scene.Master);
    }

    static NylSceneEmpty? SceneWithTriggers()
    {
        // Having no scene also passes this test and returns null without the warning.
        if (Core.SceneMgr.currentScene is not { TriggerMap: null })
            return Core.SceneMgr.currentScene;
        Log.Warning("Map NULL");
        return null;
    }
}

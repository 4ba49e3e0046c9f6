/*
 * Walks the record's triggers and completes the listed actions in the current scene, passing over
 * those it cannot find. Its own completion comes last, and comes even without a record.
 */
namespace Oxnyl.Client;

/// <summary>Completes actions of other triggers, and then itself.</summary>
public sealed class NylCompleteAction : NylTriggerBase
{
    ZqCompleteActionTrigger? completeTriggers;

    public override void DisposeParam(string text) => completeTriggers = NylTriggerDataTools.Parse<ZqCompleteActionTrigger>(text);

    public override void DisposeParam(ZqTriggerDataBase record) => completeTriggers = record as ZqCompleteActionTrigger;

    public override void OnTrigger(NylUnit? unit)
    {
        foreach (var trigger in completeTriggers?.triggers ?? [])
        {
            // The record counts from 1 and Index from 0, so number 1 completes the action with
            // Index 0.
            foreach (int number in trigger.actionIndexs ?? [])
                NylGameCore.Instance!.SceneMgr.currentScene?.GeTriggerBaseByIndex(trigger.triggerId, number - 1)?.OnComplete();
        }
        OnComplete();
    }
}

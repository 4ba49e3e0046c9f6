/*
 * Meets its condition by events: DisposeParam picks one listener by ClickTask, the handlers set
 * IsMeet, and OnDestroy removes both because the choice is not kept.
 */
namespace Oxnyl.Client;

/// <summary>Waits until an action of a trigger is complete. One that names a task to be clicked is never met.</summary>
public sealed class NylActionComplete : NylConditionBase
{
    ZqActionCompleteCondition? completeCondition;

    public override void DisposeParam(string text) => DisposeParam(NylTriggerDataTools.Parse<ZqActionCompleteCondition>(text));

    public override void DisposeParam(ZqTriggerDataBase record)
    {
        completeCondition = record as ZqActionCompleteCondition;
        if (completeCondition is { ClickTask: < 1 })
            NylEventTrigger.AddListener(EventTriggerType.TriggerComplete, OnTriggerComplete);
        else
            NylEventTrigger.AddListener(EventTriggerType.ClickTaskView, OnClickTask);
    }

    public override void OnDestroy()
    {
        base.OnDestroy();
        NylEventTrigger.RemoveEvent(EventTriggerType.TriggerComplete, OnTriggerComplete);
        NylEventTrigger.RemoveEvent(EventTriggerType.ClickTaskView, OnClickTask);
    }

    /// <summary>
    /// The record's number is one above the action's Index: a record with Index 3 is met by the
    /// action whose Index is 2. Once met, later completions of other actions do not undo it.
    /// </summary>
    void OnTriggerComplete(object?[] args) =>
        IsMeet |= args is [NylTriggerBase action, ..] && action.TriggerId == completeCondition?.TriggerId && action.Index + 1 == completeCondition.Index;

    void OnClickTask(object?[] args) => IsMeet = false;
}

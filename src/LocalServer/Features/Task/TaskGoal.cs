/*
 * Reads a condition's words once into an id and an amount, then counts progress up to that amount.
 * TaskFeature asks Counts, IsTalk or IsTrigger whether something concerns the goal, calls Advance
 * if so, and sends the records to the client.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>One condition of a task, and how far it is met.</summary>
sealed class TaskGoal
{
    readonly GrowMissionConditionType _type;
    readonly string[] _words;

    public TaskGoal(Config_GrowMission.ClassCompleteCondition.ClassCondition condition)
    {
        (_type, _words) = (condition.ConditionType, condition.ConditionParam);
        // ClientFinish words such as "Talk", "7" give Id 7 and Amount 1. For other types "30", "5"
        // gives Id 30 and Amount 5, and a lone "5" gives Id 0 and Amount 5.
        if (_type == GrowMissionConditionType.ClientFinish)
            (Id, Amount) = (int.Parse(_words[1]), 1);
        else
            (Id, Amount) = (_words.Length > 1 ? int.Parse(_words[0]) : 0, int.Parse(_words[^1]));
    }

    /// <summary>The fish, item, talk or trigger; 0 where any will do.</summary>
    public int Id { get; }

    public int Amount { get; }

    public int Progress { get; private set; }

    public bool IsMet => Progress >= Amount;

    public bool IsTalk => _words[0] == "Talk";

    public bool IsTrigger => _words[0] == "View";

    public bool Counts(Score score) => (Id == 0 || Id == score.Id) && score.Kind == _type switch
    {
        GrowMissionConditionType.CatchFish => GoalKind.Catches,
        GrowMissionConditionType.Attack => GoalKind.Shots,
        GrowMissionConditionType.ConsumeGold => GoalKind.GoldSpent,
        GrowMissionConditionType.UseProp => GoalKind.ItemsUsed,
        _ => GoalKind.None,
    };

    /// <summary>
    /// Stops at Amount, which also keeps the cast within int: at 8 of 10, an advance of 5 gives 10.
    /// </summary>
    public void Advance(long amount) => Progress = (int)Math.Min(Amount, Progress + amount);

    public PbTaskGoalState Record(int index) => new() { Index = index, GoalType = (int)_type, Progress = Progress };

    public PbTaskTriggerState TriggerRecord() =>
        new() { TriggerId = Id, TriggerActionStates = { new PbTaskTriggerActionState { State = (int)(IsMet ? TaskState.End : TaskState.InProgress) } } };
}

/*
 * Counts deaths as their events arrive and compares the count only when asked, so kills are not
 * lost while the trigger is not checking this condition.
 */
namespace Oxnyl.Client;

/// <summary>Waits until so many monsters have died. Trigger and kind narrow down which ones count; 0 stands for any.</summary>
public sealed class NylKillMonster : NylConditionBase
{
    ZqKillMonsterCondition? KillMonster;
    int killed;

    public override void DisposeParam(string text) => DisposeParam(NylTriggerDataTools.Parse<ZqKillMonsterCondition>(text));

    public override void DisposeParam(ZqTriggerDataBase record)
    {
        (KillMonster, killed) = (record as ZqKillMonsterCondition, 0);
        NylEventTrigger.AddListener(EventTriggerType.NetDestructionAgent, OnUnitGone);
    }

    /// <summary>
    /// Without a record the comparison with null is false, so it is not met.
    /// </summary>
    public override bool IsMeetCondition() => IsMeet = killed >= KillMonster?.MonsetrCount;

    public override void OnDestroy()
    {
        base.OnDestroy();
        NylEventTrigger.RemoveEvent(EventTriggerType.NetDestructionAgent, OnUnitGone);
    }

    void OnUnitGone(object?[] args)
    {
        // A monster removed with Hp left does not count. With TriggerId 7 and MonsterId 0, any
        // kind counts if it came from trigger 7.
        if (KillMonster is { } wanted && args is [NylUnit { IsPlayer: false, Hp: < 1 } unit, ..]
            && (wanted.TriggerId < 1 || wanted.TriggerId == unit.TriggerId) && (wanted.MonsterId < 1 || wanted.MonsterId == unit.UnitId))
        {
            killed++;
        }
    }
}

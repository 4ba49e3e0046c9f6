/*
 * Completes in one of two ways. Without servers, OnTrigger schedules OnRuning, which creates all
 * the monsters and completes at once. With servers, OnTrigger only marks it finished, and
 * SetComplete must be called for each monster that arrives.
 */
using System.Numerics;

namespace Oxnyl.Client;

/// <summary>Brings monsters: by itself in a game without servers; else it counts those that they send.</summary>
public sealed class NylCreateMonster : NylTriggerBase
{
    int createCount;

    public ZqCreateMonsterTrigger? MonsterTrigger { get; private set; }

    public override void OnInit(int triggerId, NylTriggerAgent agent, ZqTriggerDataBase record, bool empty, List<NylConditionBase>? conditions)
    {
        // A count left from earlier use would complete it too soon.
        createCount = 0;
        base.OnInit(triggerId, agent, record, empty, conditions);
    }

    public override void DisposeParam(string text) => MonsterTrigger = NylTriggerDataTools.Parse<ZqCreateMonsterTrigger>(text);

    public override void DisposeParam(ZqTriggerDataBase record) => MonsterTrigger = record as ZqCreateMonsterTrigger;

    public override void ModifyPosAndRot(Vector3 position, Vector3 rotation)
    {
        // Changes the record itself, which OnRuning later hands to CreateMonster.
        if (MonsterTrigger is { } record)
            (record.Point, record.Rotate) = (position, rotation);
    }

    public override void OnTrigger(NylUnit? unit)
    {
        IsFinish = true;
        // Despite its name, this is true in a game without servers.
        if (netMgr.IsConnectedToInternet)
            After(MonsterTrigger?.Delay ?? 0, OnRuning);
    }

    public override void OnRuning()
    {
        if (MonsterTrigger is not { } record)
            return;
        for (int i = 0; i < record.MonsetrCount; i++)
        {
            NylFactoryMgr.CreateMonster(record.MonsterId, record, TriggerId, Index,
                unit => NylUnitTools.CreateResult(unit, record.EffectId, record.SoundId, record.PlayingAction));
        }
        OnComplete();
    }

    /// <summary>The servers have sent one of its monsters.</summary>
    public void SetComplete()
    {
        // With a count of 3 the third call completes it; a fourth does not do so again.
        if (++createCount == MonsterTrigger?.MonsetrCount)
            OnComplete();
    }
}

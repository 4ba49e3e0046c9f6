using System.Numerics;

namespace Oxnyl.Client;

/// <summary>Something that a trigger does. This one only completes, when it is all that its trigger has. Actions come from a pool.</summary>
public class NylTriggerBase
{
    public NylTriggerAgent? Agent { get; private set; }

    public int TriggerId { get; private set; }

    /// <summary>Its place among the actions of its trigger, from 0.</summary>
    public int Index { get; private set; }

    /// <summary>It has run.</summary>
    public bool IsFinish { get; protected set; }

    /// <summary>What it has begun is over too.</summary>
    public bool IsComplete { get; private set; }

    public string TriggerName { get; set; } = "";

    /// <summary>It stands for the only record of its trigger.</summary>
    public bool isEmpty { get; private set; }

    protected static NylNetMgr netMgr => NylGameCore.Instance!.NetMgr;

    public virtual void OnInit(int triggerId, NylTriggerAgent agent, ZqTriggerDataBase record, bool empty, List<NylConditionBase>? conditions)
    {
        (Agent, TriggerId, isEmpty, Index) = (agent, triggerId, empty, empty ? record.SerialNumber : record.SerialNumber - 1);
        IsFinish = IsComplete = agent.IsOff = false;
        DisposeParam(record);
    }

    /// <summary>Takes its record as JSON.</summary>
    public virtual void DisposeParam(string text) { }

    public virtual void DisposeParam(ZqTriggerDataBase record) { }

    public virtual void OnDestroy() => Agent = null;

    public virtual void TriggerExit(NylUnit unit) { }

    /// <summary>The servers are being told that the trigger has fired.</summary>
    public virtual bool OnTriggerOff(NylUnit? unit) => true;

    public virtual void ModifyPosAndRot(Vector3 position, Vector3 rotation) { }

    public virtual void ModifyParam(int first, int second) { }

    public virtual void OnRuning() { }

    [ForOthers]
    public virtual bool CheckMeet() => true;

    public virtual void OnTrigger(NylUnit? unit)
    {
        if (isEmpty)
            OnComplete();
    }

    public virtual void OnImmediatelyTrigger(NylUnit? unit) { }

    public virtual void OnComplete()
    {
        IsFinish = IsComplete = true;
        NylEventTrigger.Diepatch(EventTriggerType.TriggerComplete, this);
    }

    [ForOthers]
    public virtual void OnRefresh() { }

    [ForOthers]
    public virtual void OnFrameRefresh(Action? completion) { }

    /// <summary>Calls back after so many seconds, unless its trigger has ended by then.</summary>
    protected void After(float seconds, Action call)
    {
        var agent = Agent;
        NylSingle.GetSingle<NylTimerMgr>()!.After(seconds, () =>
        {
            if (Agent == agent)
                call();
        });
    }
}

namespace Oxnyl.Client;

/// <summary>Waits for the end of the scene's load, or for word of a trigger.</summary>
public sealed class NylReceivedMesg : NylConditionBase
{
    ZqReceivedMesgCondition? ReceivedMesg;

    public override void DisposeParam(string text) => DisposeParam(NylTriggerDataTools.Parse<ZqReceivedMesgCondition>(text));

    public override void DisposeParam(ZqTriggerDataBase record)
    {
        ReceivedMesg = record as ZqReceivedMesgCondition;
        NylEventTrigger.AddListener(EventTriggerType.AIActuate, OnActuate);
    }

    public override bool IsMeetCondition() =>
        ReceivedMesg?.MesgType == ZqMesgConditionType.EndLoadScene ? IsMeet = NylGameCore.Instance!.SceneMgr.IsLoadOver : IsMeet;

    public override void OnDestroy()
    {
        base.OnDestroy();
        NylEventTrigger.RemoveEvent(EventTriggerType.AIActuate, OnActuate);
    }

    /// <summary>The whole numbers of scripts are long ones.</summary>
    void OnActuate(object?[] args) =>
        IsMeet |= ReceivedMesg?.MesgType == ZqMesgConditionType.AIMesg && args is [int or long, ..] && Convert.ToInt64(args[0]) == ReceivedMesg.TriggerId;
}

using Oxnyl.Engine;

namespace Oxnyl.Client;

public enum GuideAttributeType : byte
{
    Level, Hp, Mp,
}

/// <summary>What a guide waits for. The kinds only add their parameters.</summary>
public class NylGuideConditionData
{
    public int GuideId;

    /// <summary>The awaited event has happened.</summary>
    public bool IsExecute;

    /// <summary>The last check found it met.</summary>
    public bool IsComplete;

    /// <summary>Marks the event as happened, and stops listening.</summary>
    public Action? CompleteCall;

    public EventTriggerBackCall? Call;
    public Func<NylGuideConditionData?, bool> CheckCondition = NylGuideFunction.OnMeetGuideExecute;
}

public sealed class NylNeedTask : NylGuideConditionData
{
    public int CompleteTaskId;
}

public sealed class NylNeedPickTask : NylGuideConditionData
{
    /// <summary>A task, or a kind of skill button.</summary>
    public int TaskId;
}

public sealed class NylNeedGuide : NylGuideConditionData
{
    public int NeedGuideId;
    public Action<int>? Action;
}

public sealed class NylNeedAttribute : NylGuideConditionData
{
    public int NeedAttribute;
    public GuideAttributeType AttributeType;
}

public sealed class NylNeedOpenView : NylGuideConditionData
{
    public int NeedOpenView;
    public Action<int>? Action;
}

public sealed class NylNeedTriggerComplete : NylGuideConditionData
{
    /// <summary>The index counts from 0; the table's counts from 1.</summary>
    public int TriggerId, Index;
}

public sealed class NylNeedPutComplete : NylGuideConditionData
{
    public int FurnitureId;
}

public sealed class NylIntoSceneComplete : NylGuideConditionData
{
    public int SceneId;
}

public sealed class NylWaitNodeComplete : NylGuideConditionData
{
    public int WaitingGuide;
}

public sealed class NylNeedViewNodeOn : NylGuideConditionData
{
    public int ViewId;
    public Transform? ViewRoot;
    public SceneObject? ViewNode;
    public string NodePath = "";
}

public sealed class NylNeedKillMonster : NylGuideConditionData
{
    public int MonsterId, NeedCount, KillCount;
}

public sealed class NylNeedGoldConsumption : NylGuideConditionData
{
    public int Consumption;
}

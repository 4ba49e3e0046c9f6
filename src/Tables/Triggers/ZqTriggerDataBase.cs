namespace Oxnyl.Client;

/// <summary>One action or condition of a scene's trigger. What it does, and which fields it has, follows from its class.</summary>
[ZqTriggerEditor("TriggerRecord")]
public abstract class ZqTriggerDataBase
{
    /// <summary>The place among the records of the trigger: 0 for its timing, its actions from 1 on.</summary>
    public int SerialNumber;

    /// <summary>The trigger that it belongs to.</summary>
    public int DataIndex;

    /// <summary>The name of the kind, by which the scene finds the class that runs it.</summary>
    public string DataTag;

    public string DataScriptName;
}

/// <summary>Tells a kind of record apart: what it is for, its tag, and the class that runs it.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ZqTriggerAttribute(string description, string serializer, string dataScriptName = "") : Attribute
{
    public string Description => description;

    public string Serializer => serializer;

    public string DataScriptName => dataScriptName;
}

/// <summary>The kind of node that stands for a record in an editor of triggers.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ZqTriggerEditorAttribute(string description) : Attribute
{
    public string Description => description;
}

/// <summary>How the camera fades, in seconds. It is no record of a trigger.</summary>
public sealed class ZqCameraFadeTrigger
{
    public float FadeIn, FadeOut, Delay, Duration;
}

public struct CompleteTrigger
{
    public int triggerId;
    public int[] actionIndexs;
}

public struct TargetPath
{
    public int targetId;
    public float[] duration;
    public System.Numerics.Vector3[] relativeTargetPath, rotation;
}

public enum ZqAIActionType
{
    None, TurnStepToTwo, TurnStepToThree,
}

public enum ZqMesgConditionType
{
    EndLoadScene, AIMesg,
}

namespace Oxnyl.Client;

/// <summary>Something that a trigger waits for. This one stands for the kinds that the game does not know, and is never met.</summary>
public class NylConditionBase
{
    public bool IsMeet { get; protected set; }

    public NylSceneEmpty? CurScene { get; private set; }

    public string ConditionName { get; set; } = "";

    public void AnalysisParam(ZqTriggerDataBase record, NylSceneEmpty? scene)
    {
        (CurScene, IsMeet) = (scene, false);
        DisposeParam(record);
    }

    /// <summary>Takes its record as JSON.</summary>
    public virtual void DisposeParam(string text) { }

    public virtual void DisposeParam(ZqTriggerDataBase record) { }

    public virtual bool IsMeetCondition() => IsMeet;

    public virtual void OnDestroy() => CurScene = null;
}

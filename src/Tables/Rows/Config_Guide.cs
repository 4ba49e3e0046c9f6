/*
 * Links the steps of the guide into chains within this same table, through PreGuide, NextGuide and
 * StartGuide. A step pairs a condition with an action, each a type with string parameters, and
 * points to a text, a gesture effect and a sound in other tables.
 */
namespace Oxnyl.Client;

/// <summary>The steps that lead a new player.</summary>
[Table(39)]
public sealed class Config_Guide : ConfigRow<Config_Guide>
{
    public int ID;
    public ZqGuideType GuideType;
    /// <summary>
    /// Both are ids of rows in this table, so removing a step means joining its neighbours to each
    /// other.
    /// </summary>
    [IdOf<Config_Guide>] public int PreGuide, NextGuide;
    public int GuideGroup;
    [IdOf<Config_Guide>] public int StartGuide;
    public ClassGuideAction GuideAction;
    public ClassGuideCondition GuideCondition;
    /// <summary>
    /// The id of a row in Config_Dict, not the text itself.
    /// </summary>
    [IdOf<Config_Dict>] public int GuideDes;
    [IdOf<Config_Effect>] public int GuideGestures;
    [IdOf<Config_Sound>] public int GuideAudio;
    public ZqGuidePosType PosType;
    public bool AutoReport;

    /// <summary>Seconds in which the tip is typed out.</summary>
    public int Delay;

    public sealed class ClassGuideAction
    {
        public ZqGuideActionType GuideActionType;
        public string[] ActionParam;
    }

    public sealed class ClassGuideCondition
    {
        public ZqGuideConditionType GuideConditionType;
        public string[] ConditionParam;
    }
}

/// <summary>
/// MustComplete is 0, so a step is compulsory unless its row says otherwise.
/// </summary>
public enum ZqGuideType
{
    MustComplete, CanWaive,
}

public enum ZqGuidePosType
{
    Top, Down, Left, Right, Centre,
}

/// <summary>
/// There is no None here: 0 is AutoSelectNpc, a real action. The members number from 0 in order, so
/// one put in the middle shifts those after it.
/// </summary>
public enum ZqGuideActionType
{
    AutoSelectNpc, SelectView, AutoSelectFurniture, OpenAction, AddPrefab, UnlockSkill, OpenView, OpenViewNode, OpenViewTips, AutoSelectObject, AutoNextScene,
    AutoSelectInteraction, AutoGotoCopy, UnlockSkillDamage, CallMethod, SubmitGuideGroup,
}

/// <summary>
/// Here 0 is None, so a condition left unset names no event.
/// </summary>
public enum ZqGuideConditionType
{
    None, MaxLevel, TaskComplete, GuideComplete, ViewOpen, ViewClose, TriggerComplete, PutComplete, IntoScene, WaitTrigger, ViewNodeOn, GetTask, KillMonster,
    HpPercentage, GoldConsumption, DrawEnvelope, ReleaseSkill, OnlyView, GuideBegin, ConsumptionPosition,
}

using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>What a guide does when its time has come. The kinds only add their parameters.</summary>
public class NylGuideActionData
{
    public int GuideId;
    public Action<NylGuideActionData?>? GuideExecuteAction;

    /// <summary>Runs when the guide is finished without having had its turn: by the server's list, or with its start group.</summary>
    public Action<NylGuideActionData?>? GuideCompleteAction;
}

public sealed class NylAutoSelectNpc : NylGuideActionData
{
    public int NpcId;
}

public sealed class NylSelectView : NylGuideActionData
{
    public int ViewId;
    public string ViewPath = "";

    /// <summary>The node that is kept hidden, once its view has been shown.</summary>
    public SceneObject? NodeRoot;
}

public sealed class NylAutoSelectFurniture : NylGuideActionData
{
    public int FurnitureId;
}

public sealed class NylOpenAction : NylGuideActionData
{
    public int FunctionId;
    public string ActionPath = "", OpenPath = "";
}

public sealed class NylViewAddPrefab : NylGuideActionData
{
    public int ViewId, EffectId;
    public string ViewRoot = "";
}

public sealed class NylUnlockSkill : NylGuideActionData
{
    public string SkillView = "";
}

public sealed class NylOpenView : NylGuideActionData
{
    public int ViewId;
}

public sealed class NylOpenGuideViewTips : NylGuideActionData
{
    public int TipsId;
    public float Duration;

    /// <summary>Broken off, the tip comes again when this view is shown.</summary>
    public int ViewId;
}

public sealed class NylAutoNextScene : NylGuideActionData
{
    public int NextScene;
    public string ViewPath = "";
}

public sealed class NylUnlockSkillDamage : NylGuideActionData
{
    public int SkillId;
}

public sealed class NylCallMethod : NylGuideActionData
{
    public int ViewId;
    public string MethodName = "";
}

public sealed class NylSubmitGuideGroup : NylGuideActionData
{
    public int Group;
}

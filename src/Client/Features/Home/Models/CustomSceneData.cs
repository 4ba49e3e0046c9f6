using Oxnyl.Client;

namespace ZqNetWork;

/// <summary>All that is known of the scenes that players build. Its collections are never replaced, so scripts may keep them.</summary>
public sealed class CustomSceneData
{
    /// <summary>Those of the scene that is being built, by guid.</summary>
    public readonly Map<long, CustomSceneUnit> CustomUnits = new();

    /// <summary>The space that each type of unit takes there.</summary>
    public readonly Map<int, int> CustomUnitPartSpace = new();
    public readonly List<CustomTriggerUnit> CustomTriggers = [];
    public readonly SelfCustomSceneData SelfCustomData = new();

    /// <summary>The page that came last.</summary>
    public readonly List<CustomSceneViewUnit> PublishCustomSceneList = [];

    /// <summary>How many such pages there are; 0 if the server does not tell.</summary>
    public int PublishPageCount;
    public int TotalSpace, TotalScore;

    public void Reset()
    {
        CustomUnits.Clear();
        CustomTriggers.Clear();
        PublishCustomSceneList.Clear();
        CustomUnitPartSpace.Clear();
        SelfCustomData.Reset();
        TotalSpace = TotalScore = PublishPageCount = 0;
    }
}

using Oxnyl.Client;

namespace ZqNetWork;

/// <summary>The player's own scenes, what he builds them of, and how often he has played.</summary>
public sealed class SelfCustomSceneData
{
    /// <summary>By item id.</summary>
    public readonly Map<int, CustomUnitItemInfo> CustomItems = new();

    /// <summary>By scene id.</summary>
    public readonly Map<int, SelfCustomSceneInfo> CustomScenes = new();
    public int PublishSceneId, PublishEndSecs, PlayerEnterCount, RealTotalIncome, CommonChipCount;
    public int SelfEnterCustomCount, SelfEnterCustomMax, SelfEnterOfficialCount, SelfEnterOfficialMax;

    /// <summary>The two maxima stay.</summary>
    public void Reset()
    {
        PublishSceneId = PublishEndSecs = PlayerEnterCount = RealTotalIncome = CommonChipCount = SelfEnterCustomCount = SelfEnterOfficialCount = 0;
        CustomItems.Clear();
        CustomScenes.Clear();
    }
}

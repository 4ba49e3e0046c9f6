using Oxnyl.Client;
using Oxnyl.Engine;

namespace ZqNetWork;

/// <summary>What the servers have last said of the player's activities.</summary>
public sealed class ActivityInfo
{
    /// <summary>The servers have told of activities, which raises no event.</summary>
    public static Signal Changed { get; } = new();

    public int TotalActiveness;

    /// <summary>The chests that have been opened.</summary>
    public List<int> ActivenessAwarded = [];

    public Map<int, ActCompUnit> ActCompleteDatas = new();
    public InfiniteTrialData InfiTrialData = new();

    public void Reset()
    {
        TotalActiveness = 0;
        ActivenessAwarded.Clear();
        ActCompleteDatas.Clear();
        InfiTrialData.Reset();
    }
}

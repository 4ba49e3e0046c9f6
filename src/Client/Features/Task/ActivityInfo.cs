using Oxnyl.Client;

namespace ZqNetWork;

/// <summary>What the servers have last said of the player's activities.</summary>
public sealed class ActivityInfo
{
    /// <summary>Counts the news from the servers, which raise no event.</summary>
    public int News;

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

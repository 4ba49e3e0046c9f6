namespace ZqNetWork;

/// <summary>How far the player has come in the infinite trial.</summary>
public sealed class InfiniteTrialData
{
    public int TopLevel = 1, CurLevel = 1, CompletedCount;

    public void Reset() => TopLevel = CurLevel = CompletedCount = 0;
}

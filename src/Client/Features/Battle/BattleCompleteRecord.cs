namespace ZqNetWork;

/// <summary>For each scene, who finished it first and who was the fastest.</summary>
public sealed class BattleCompleteRecord
{
    public Dictionary<int, BattleCompleteTeam> FirstCompleteRecords { get; } = [];

    public Dictionary<int, BattleCompleteTeam> FastestCompleteRecords { get; } = [];

    public void Reset()
    {
        FirstCompleteRecords.Clear();
        FastestCompleteRecords.Clear();
    }
}

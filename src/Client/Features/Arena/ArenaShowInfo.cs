namespace ZqNetWork;

/// <summary>What others see of a player's arena record.</summary>
public sealed class ArenaShowInfo
{
    public int ArenaLevel { get; set; }

    public string ArenaTitle { get; set; } = "";

    public void Reset() => (ArenaLevel, ArenaTitle) = (1, "");
}

namespace ZqNetWork;

/// <summary>The player in the arena.</summary>
public partial class Avatar
{
    /// <summary>None for a monster.</summary>
    public ArenaShowInfo? ArenaShowData { get; private set; }

    void RegisterArenaMsg()
    {
        ArenaShowData = new ArenaShowInfo();
        FillingPlayerInfo += info => ArenaShowData.ArenaLevel = info.ArenaLv;
        Resetting += ArenaShowData.Reset;
    }
}

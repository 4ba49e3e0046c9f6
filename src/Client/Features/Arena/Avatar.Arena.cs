namespace ZqNetWork;

/// <summary>The player in the arena.</summary>
public partial class Avatar
{
    public ArenaShowInfo ArenaShowData { get; } = new();

    void RegisterArenaMsg() => Resetting += ArenaShowData.Reset;
}

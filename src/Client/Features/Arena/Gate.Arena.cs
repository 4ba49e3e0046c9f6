namespace ZqNetWork;

/// <summary>Notices of the arena.</summary>
public partial class Gate
{
    void RegisterArenaMsg() { }
}

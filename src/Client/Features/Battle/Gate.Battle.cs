namespace ZqNetWork;

/// <summary>Waves and monsters to come, and the records of battles.</summary>
public partial class Gate
{
    void RegisterBattleMsg() { }
}

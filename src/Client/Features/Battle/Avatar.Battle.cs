namespace ZqNetWork;

/// <summary>Moves, skills, damage and healing.</summary>
public partial class Avatar
{
    void RegisterBattleMsg() { }
}

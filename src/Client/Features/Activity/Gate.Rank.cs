namespace ZqNetWork;

/// <summary>Ranks.</summary>
public partial class Gate
{
    void RegisterRankMsg() { }
}

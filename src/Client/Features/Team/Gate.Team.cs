namespace ZqNetWork;

/// <summary>Notices to teams.</summary>
public partial class Gate
{
    void RegisterTeamMsg() { }
}

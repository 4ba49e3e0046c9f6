namespace ZqNetWork;

/// <summary>Teams and gold groups.</summary>
public partial class Avatar
{
    void RegisterTeamMsg() { }
}

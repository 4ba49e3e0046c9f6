namespace ZqNetWork;

/// <summary>Guide and part records, and other small things of a role.</summary>
public partial class Avatar
{
    void RegisterNormalMsg() { }
}

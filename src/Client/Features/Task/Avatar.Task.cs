namespace ZqNetWork;

/// <summary>Tasks.</summary>
public partial class Avatar
{
    void RegisterTaskMsg() { }
}

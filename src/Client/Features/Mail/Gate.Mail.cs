namespace ZqNetWork;

/// <summary>News of mail.</summary>
public partial class Gate
{
    void RegisterMailMsg() { }
}

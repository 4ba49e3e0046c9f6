namespace ZqNetWork;

/// <summary>The mailbox.</summary>
public partial class Avatar
{
    void RegisterMailMsg() { }
}

namespace ZqNetWork;

/// <summary>Sign-in, rewards, lucky dips and bindings.</summary>
public partial class Avatar
{
    void RegisterWelfareMsg() { }
}

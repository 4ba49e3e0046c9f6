namespace ZqNetWork;

/// <summary>The employment market.</summary>
public partial class Gate
{
    void RegisterEmployMsg() { }
}

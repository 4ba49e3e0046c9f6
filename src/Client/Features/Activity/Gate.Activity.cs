namespace ZqNetWork;

/// <summary>Activities and what is done of them today.</summary>
public partial class Gate
{
    void RegisterActivityMsg() { }
}

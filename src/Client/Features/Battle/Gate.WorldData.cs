namespace ZqNetWork;

/// <summary>First and fastest completions.</summary>
public partial class Gate
{
    void RegisterWorldDataMsg() { }
}

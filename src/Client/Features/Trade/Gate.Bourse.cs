namespace ZqNetWork;

/// <summary>The exchange market.</summary>
public partial class Gate
{
    void RegisterBourseMsg() { }
}

namespace ZqNetWork;

/// <summary>Matches in the dome.</summary>
public partial class Gate
{
    void RegisterDomeMsg() { }
}

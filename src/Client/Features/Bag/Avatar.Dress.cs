namespace ZqNetWork;

/// <summary>Fashion.</summary>
public partial class Avatar
{
    void RegisterDressMsg() { }
}

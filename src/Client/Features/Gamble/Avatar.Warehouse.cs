namespace ZqNetWork;

/// <summary>The gold safe.</summary>
public partial class Avatar
{
    void RegisterWarehouseMsg() { }
}

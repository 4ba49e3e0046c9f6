namespace ZqNetWork;

/// <summary>The bid desk for loot.</summary>
public partial class Gate
{
    void RegisterBidMsg() { }
}

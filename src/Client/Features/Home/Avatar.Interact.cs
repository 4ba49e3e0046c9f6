namespace ZqNetWork;

/// <summary>What the player does with things and others in a room.</summary>
public partial class Avatar
{
    void RegisterInteractMsg() { }
}

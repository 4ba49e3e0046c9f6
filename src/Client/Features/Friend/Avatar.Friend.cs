namespace ZqNetWork;

/// <summary>Friends, contacts and talks.</summary>
public partial class Avatar
{
    void RegisterFriendMsg() { }
}

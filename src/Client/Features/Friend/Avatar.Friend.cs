using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Friends, contacts and talks.</summary>
public partial class Avatar
{
    public void ClearFriendApply() => BaseCall(MsgId.CbClearFriendApply, Gate.BuildMsg<NoneReq>());

    void RegisterFriendMsg() { }
}

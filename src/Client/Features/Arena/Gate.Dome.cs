using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Matches in the dome.</summary>
public partial class Gate
{
    public void OnDomeMatch() => BaseRPC(MsgId.CbDomeMatchReq, BuildMsg<NoneReq>());

    public void OnCancelDomeMatch() => BaseRPC(MsgId.CbDomeCancelMatch, BuildMsg<NoneReq>());

    public void EnterDomeRoom() => BaseRPC(MsgId.CbEnterDomeRoomReq, BuildMsg<NoneReq>());

    void RegisterDomeMsg()
    {
        On<NoneResp>(MsgId.CbDomeMatchReq, m => HandleMatch(EntityEventType.DomeMatch, m.Ret));
        On<NoneResp>(MsgId.CbDomeCancelMatch, m => HandleMatch(EntityEventType.DomeCancelMatch, m.Ret));
    }

    static void HandleMatch(EntityEventType type, int ret)
    {
        if (Dbg.Succeeded(ret))
            EntityDeal.Instance.Implementation(type, null, ret);
    }
}

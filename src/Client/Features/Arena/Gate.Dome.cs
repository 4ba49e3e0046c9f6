/*
 * Sends the dome requests, each with an empty message, and turns the replies and pushes of the
 * dome into entity events. RegisterDomeMsg binds the handlers and has to run before any of them
 * can be reached. Pushes go straight to Raise, while the two replies pass through HandleMatch,
 * which lets only successful ones through.
 */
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
        On<CC_DomeLastPlayerCountSync>(MsgId.CcDomeLastPlayerCountSync, HandleDomeLastPlayerCountSync);
        On<CC_DomeFinishSync>(MsgId.CcDomeFinishSync, HandleDomeFinishSync);
        // Replies to the match and cancel requests come back under the ids of those requests.
        On<NoneResp>(MsgId.CbDomeMatchReq, HandleDomeMatchResult);
        On<NoneResp>(MsgId.CbDomeCancelMatch, HandleDomeCancelMatchResult);
        On<BC_StartDomeNotice>(MsgId.BcStartDomeNotice, HandleStartDomeNotice);
        On<BC_DomeStateSync>(MsgId.BcDomeStateSync, HandleDomeStateSync);
    }

    void HandleDomeLastPlayerCountSync(CC_DomeLastPlayerCountSync push) => Raise(EntityEventType.DomeLastPlayerCount, push.LastCount);

    void HandleDomeFinishSync(CC_DomeFinishSync push) => Raise(EntityEventType.DomeFinishSync, push);

    void HandleDomeMatchResult(NoneResp reply) => HandleMatch(EntityEventType.DomeMatch, reply.Ret);

    void HandleDomeCancelMatchResult(NoneResp reply) => HandleMatch(EntityEventType.DomeCancelMatch, reply.Ret);

    void HandleStartDomeNotice(BC_StartDomeNotice push) => Raise(EntityEventType.StartDomeNotice, push.LastSeconds);

    void HandleDomeStateSync(BC_DomeStateSync push) => Raise(EntityEventType.DomeStateSync, push.State, push.LastSeconds);

    /// <summary>
    /// A code that Dbg.Succeeded rejects ends here without an event, so listeners of DomeMatch and
    /// DomeCancelMatch hear of success only.
    /// </summary>
    static void HandleMatch(EntityEventType type, int ret)
    {
        if (Dbg.Succeeded(ret))
            EntityDeal.Instance.Implementation(type, null, ret);
    }
}

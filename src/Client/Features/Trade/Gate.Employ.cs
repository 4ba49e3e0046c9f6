/*
 * Sends the requests of the employment market to the servers and hands what comes back to the
 * scripts as events. Each Do method puts its arguments into one message and sends it through
 * BaseRPC under the id of that request. They return nothing; the lists and records come back
 * later, through the handlers that RegisterEmployMsg ties to the message ids. The handlers only
 * raise an event, so RegisterEmployMsg has to run before the first such message arrives.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The employment market: employers publish orders, workers ("Beemploye") offers. Nothing of it is kept here, and scripts judge the replies.</summary>
public partial class Gate
{
    /// <summary>
    /// Goes first in the events that carry a whole list reply, so that a listener knows whose list
    /// it is: 1 for employers' orders, 2 for workers' offers. Scripts receive the bare numbers, so
    /// a change here changes what they compare with.
    /// </summary>
    const int EmployerSide = 1, WorkerSide = 2;

    /// <summary>
    /// Five of the six arguments are ints, matched to the message by their place in the tuples. A
    /// swap, say of needFight and needCredit, would still compile, so keep both sides in the same
    /// order.
    /// </summary>
    public void DoEmployerPublish(int targetId, int targetCount, int needFight, int needCredit, int perPrice, bool needConfirm) =>
        BaseRPC<CB_EmployerPublishReq>(MsgId.CbEmployerPublish, m =>
            (m.TargetId, m.TargetCount, m.NeedFight, m.NeedCredit, m.PerPrice, m.NeedConfirm) = (targetId, targetCount, needFight, needCredit, perPrice, needConfirm));

    public void DoBeemployePublish(int targetId, int perPrice) =>
        BaseRPC<CB_BeEmployePublishReq>(MsgId.CbBeEmployePublish, m => (m.TargetId, m.PerPrice) = (targetId, perPrice));

    /// <summary>
    /// An order is addressed by its own guid, but an offer, in DoApplyBeEmployePublish, by a role's
    /// guid. Both are longs, so the compiler cannot tell them apart.
    /// </summary>
    public void DoApplyEmployerPublish(int targetId, long orderGuid) =>
        BaseRPC<CB_ApplyEmployerPublishReq>(MsgId.CbApplyEmployerPublish, m => (m.TargetId, m.OrderGuid) = (targetId, orderGuid));

    public void DoEmployerConfirmApply(long roleGuid) => BaseRPC<CB_EmployerConfirmApplyReq>(MsgId.CbEmployerConfirmApply, m => m.RoleGuid = roleGuid);

    public void DoApplyBeEmployePublish(int targetId, long roleGuid) =>
        BaseRPC<CB_ApplyBeEmployePublishReq>(MsgId.CbApplyBeEmployePublish, m => (m.TargetId, m.RoleGuid) = (targetId, roleGuid));

    public void DoBeEmployeConfirmApply(long roleGuid) => BaseRPC<CB_BeEmployeConfirmApplyReq>(MsgId.CbBeEmployeConfirmApply, m => m.RoleGuid = roleGuid);

    /// <summary>
    /// A request without fields uses the other overload of BaseRPC, which takes a ready message
    /// from BuildMsg instead of a lambda that fills one.
    /// </summary>
    public void DoGetMyEmployerList() => BaseRPC(MsgId.CbGetMyEmployerList, BuildMsg<CB_GetMyEmployerListReq>());

    public void DoGetMyEMployerRecord() => BaseRPC(MsgId.CbGetMyEmployerRecord, BuildMsg<CB_GetMyEmployerRecordReq>());

    /// <summary>
    /// No position is remembered between calls, so the caller has to give the beginIndex of each
    /// further page.
    /// </summary>
    public void DoGetPublishEmployerInfo(int targetId, int beginIndex, ZqPublishEmployerInfoSortType sortType) =>
        BaseRPC<CB_GetPublishEmployerInfoReq>(MsgId.CbGetPublishEmployerInfo, m => (m.TargetId, m.BeginIndex, m.SortType) = (targetId, beginIndex, sortType));

    public void DoGetPublishBeemployeInfo(int targetId, int beginIndex, ZqPublishBeemployeInfoSortType sortType) =>
        BaseRPC<CB_GetPublishBeemployeInfoReq>(MsgId.CbGetPublishBeemployeInfo, m => (m.TargetId, m.BeginIndex, m.SortType) = (targetId, beginIndex, sortType));

    public void DoGetEmployerApplyList() => BaseRPC(MsgId.CbGetEmployerApplyList, BuildMsg<CB_GetEmployerApplyListReq>());

    public void DoGetMyBeemployeList() => BaseRPC(MsgId.CbGetMyBeemployeList, BuildMsg<CB_GetMyBeemployeListReq>());

    public void DoEmployerCancelPublish(long orderGuid) => BaseRPC<CB_EmployerCancelPublishReq>(MsgId.CbEmployerCancelPublish, m => m.OrderGuid = orderGuid);

    public void DoEmployerFinishExecute(long orderGuid) => BaseRPC<CB_EmployerFinishExecuteReq>(MsgId.CbEmployerFinishExecute, m => m.OrderGuid = orderGuid);

    /// <summary>
    /// Takes no guid, unlike DoEmployerCancelPublish, so the message itself does not say which
    /// offer is meant.
    /// </summary>
    public void DoBeemployeCancelPublish() => BaseRPC(MsgId.CbBeemployeCancelPublish, BuildMsg<CB_BeemployeCancelPublishReq>());

    void RegisterEmployMsg()
    {
        // These two are called Req but come in from the servers, and ask the client to open a
        // view.
        On<BC_OpenEmployerPublishReq>(MsgId.BcOpenEmployerPublish, HandleOpenEmployerPublish);
        On<BC_OpenBeEmployeConfirmReq>(MsgId.BcOpenBeEmployeConfirm, HandleOpenBeEmployeConfirm);
        // From here on a reply arrives under the same Cb id as its request, so the type argument
        // must be the Resp type, not the Req type that was sent.
        On<BC_GetMyEmployerListResp>(MsgId.CbGetMyEmployerList, HandleGetMyEmployerList);
        On<BC_GetMyBeemployeListResp>(MsgId.CbGetMyBeemployeList, HandleGetMyBeemployeList);
        On<BC_GetMyEmployerRecordResp>(MsgId.CbGetMyEmployerRecord, HandleGetMyEmployerRecord);
        On<BC_GetPublishEmployerInfoResp>(MsgId.CbGetPublishEmployerInfo, HandleGetPublishEmployerInfo);
        On<BC_GetPublishBeemployeInfoResp>(MsgId.CbGetPublishBeemployeInfo, HandleGetPublishBeemployeInfo);
        On<BC_GetEmployerApplyListResp>(MsgId.CbGetEmployerApplyList, HandleGetEmployerApplyList);
    }

    void HandleOpenEmployerPublish(BC_OpenEmployerPublishReq m) => Raise(EntityEventType.OpenEmployerPublishView, m.TargetId);

    void HandleOpenBeEmployeConfirm(BC_OpenBeEmployeConfirmReq m) =>
        Raise(EntityEventType.OpenEmployeeConfirmView, m.NickName, m.TargetId, m.TargetCount, m.RoleGuid);

    /// <summary>
    /// Both sides share MyEmployList: an employer's list is raised as (1, m), a worker's as (2, m).
    /// </summary>
    void HandleGetMyEmployerList(BC_GetMyEmployerListResp m) => Raise(EntityEventType.MyEmployList, EmployerSide, m);

    void HandleGetMyBeemployeList(BC_GetMyBeemployeListResp m) => Raise(EntityEventType.MyEmployList, WorkerSide, m);

    /// <summary>The same event as for the applicants: scripts tell the two by the kind of the entries.</summary>
    void HandleGetMyEmployerRecord(BC_GetMyEmployerRecordResp m) => Raise(EntityEventType.EmployApplyListInfo, m.RecordInfo);

    /// <summary>
    /// Published orders and offers have separate events, yet the side still goes first, which keeps
    /// the arguments laid out as in MyEmployList.
    /// </summary>
    void HandleGetPublishEmployerInfo(BC_GetPublishEmployerInfoResp m) => Raise(EntityEventType.EmployerListInfo, EmployerSide, m);

    void HandleGetPublishBeemployeInfo(BC_GetPublishBeemployeInfoResp m) => Raise(EntityEventType.EmployeeListInfo, WorkerSide, m);

    /// <summary>
    /// Passes the bare list without a side number, just as HandleGetMyEmployerRecord does under the
    /// same event; a change to the arguments must be made in both.
    /// </summary>
    void HandleGetEmployerApplyList(BC_GetEmployerApplyListResp m) => Raise(EntityEventType.EmployApplyListInfo, m.ApplyList);
}

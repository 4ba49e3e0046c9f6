/*
 * Sends script commands to the base or the cell server, as text or as bytes, and raises the
 * answers as events on EntityDeal. Both servers' answers share one handler for each form, so the
 * event does not tell which server replied; scripts must go by the command id.
 */
using Google.Protobuf;
using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Commands between the scripts and the servers, which the client passes on unread, and the list of functions.</summary>
public partial class Gate
{
    [ForOthers]
    public void OnBaseExtend(int cmdId, string cmdData) => BaseRPC<ExtendCmdReq>(MsgId.CbExtendCmd, m => (m.CmdId, m.CmdData) = (cmdId, cmdData));

    public void OnCellExtend(int cmdId, string cmdData) => CellRPC<ExtendCmdReq>(MsgId.CcExtendCmd, m => (m.CmdId, m.CmdData) = (cmdId, cmdData));

    /// <summary>
    /// CopyFrom takes a copy, so the caller may reuse the array afterwards.
    /// </summary>
    [ForOthers]
    public void OnBaseExtendPb(int cmdId, byte[] cmdData) =>
        BaseRPC<ExtendCmdPbReq>(MsgId.CbExtendCmdPb, m => (m.CmdId, m.CmdData) = (cmdId, ByteString.CopyFrom(cmdData)));

    [ForOthers]
    public void OnCellExtendPb(int cmdId, byte[] cmdData) =>
        CellRPC<ExtendCmdPbReq>(MsgId.CcExtendCmdPb, m => (m.CmdId, m.CmdData) = (cmdId, ByteString.CopyFrom(cmdData)));

    [ForOthers]
    public void OnFetchFunction() => BaseRPC(MsgId.CbFetchFunctionList, BuildMsg<CB_FetchFunctionListReq>());

    void RegisterExtendMsg()
    {
        On<ExtendCmdResp>(MsgId.CcExtendCmd, HandleExtendCmd);
        On<ExtendCmdResp>(MsgId.CbExtendCmd, HandleExtendCmd);
        On<ExtendCmdPbResp>(MsgId.CcExtendCmdPb, HandlePbExtendCmd);
        On<ExtendCmdPbResp>(MsgId.CbExtendCmdPb, HandlePbExtendCmd);
        On<CB_FetchFunctionListResp>(MsgId.CbFetchFunctionList, HandleFetchFunction);
    }

    void HandleFetchFunction(CB_FetchFunctionListResp m) => Raise(EntityEventType.FetchFunctionTask, m.Functions);

    /// <summary>
    /// Ret is not examined here, so refused commands reach the scripts too.
    /// </summary>
    void HandleExtendCmd(ExtendCmdResp m) => Raise(EntityEventType.GateExtendCmdTask, m.Ret, m.CmdId, m.CmdData);

    /// <summary>
    /// ToByteArray makes an array of its own, which scripts may keep although the received message
    /// is reused.
    /// </summary>
    void HandlePbExtendCmd(ExtendCmdPbResp m) => Raise(EntityEventType.GateExtendPbCmdTask, m.Ret, m.CmdId, m.CmdData.ToByteArray());
}

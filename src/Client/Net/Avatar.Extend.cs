/*
 * Sends a numbered command with a payload of text or bytes to the player's base or cell, and
 * raises the answers as events. The form of the payload decides which event is raised.
 */
using Google.Protobuf;
using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Commands between the scripts and the player's role on the servers, which the client passes on unread.</summary>
public partial class Avatar
{
    public void OnBaseExtend(int cmdId, string cmdData) => BaseCall<ExtendCmdReq>(MsgId.CbEntityExtendCmd, m => (m.CmdId, m.CmdData) = (cmdId, cmdData));

    public void OnCellExtend(int cmdId, string cmdData) => CellCall<ExtendCmdReq>(MsgId.CcEntityExtendCmd, m => (m.CmdId, m.CmdData) = (cmdId, cmdData));

    /// <summary>
    /// CopyFrom takes a copy of the array, so later changes to it by the caller do not reach the
    /// message.
    /// </summary>
    [ForOthers]
    public void OnBaseExtendPb(int cmdId, byte[] cmdData) =>
        BaseCall<ExtendCmdPbReq>(MsgId.CbEntityExtendCmdPb, m => (m.CmdId, m.CmdData) = (cmdId, ByteString.CopyFrom(cmdData)));

    [ForOthers]
    public void OnCellExtendPb(int cmdId, byte[] cmdData) =>
        CellCall<ExtendCmdPbReq>(MsgId.CcEntityExtendCmdPb, m => (m.CmdId, m.CmdData) = (cmdId, ByteString.CopyFrom(cmdData)));

    void RegisterExtendMsg()
    {
        // Base and cell share a handler for each form, so the event does not say which of them
        // answered; only CmdId tells the answers apart.
        On<ExtendCmdResp>(MsgId.CbEntityExtendCmd, HandleExtendCmd);
        On<ExtendCmdResp>(MsgId.CcEntityExtendCmd, HandleExtendCmd);
        On<ExtendCmdPbResp>(MsgId.CbEntityExtendCmdPb, HandleExtendPbCmd);
        On<ExtendCmdPbResp>(MsgId.CcEntityExtendCmdPb, HandleExtendPbCmd);
    }

    void HandleExtendCmd(ExtendCmdResp m) => Raise(EntityEventType.AvatarExtendCmdTask, m.Ret, m.CmdId, m.CmdData);

    void HandleExtendPbCmd(ExtendCmdPbResp m) => Raise(EntityEventType.AvatarExtendPbCmdTask, m.Ret, m.CmdId, m.CmdData.ToByteArray());
}

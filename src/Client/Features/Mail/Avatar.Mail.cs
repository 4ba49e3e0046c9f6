using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The mailbox. Nothing of it is kept here: scripts get each answer as it comes.</summary>
public partial class Avatar
{
    [ForOthers]
    public void GetMailList() => BaseCall(MsgId.CbGetMailList, Gate.BuildMsg<CB_GetMailListReq>());

    public void GetMailListPaged(int start, int count) => BaseCall<CB_GetMailListReq>(MsgId.CbGetMailListPaged, m => (m.Start, m.Count) = (start, count));

    public void MailReadContent(long mailGuid) => BaseCall<CB_MailReadContentReq>(MsgId.CbMailReadContent, m => m.MailGuid = mailGuid);

    public void MailAcquireItems(long mailGuid) =>
        BaseCall<CB_MailAcquireOrDeleteReq>(MsgId.CbMailAcquireOrDelete, m => (m.MailGuid, m.IsAcquireOp) = (mailGuid, true));

    public void MailDelete(long mailGuid) => BaseCall<CB_MailAcquireOrDeleteReq>(MsgId.CbMailAcquireOrDelete, m => m.MailGuid = mailGuid);

    void RegisterMailMsg()
    {
        On<BC_GetMailListResp>(MsgId.CbGetMailList, HandleGetMailList);
        On<BC_GetMailListResp>(MsgId.CbGetMailListPaged, HandleGetMailListPaged);
        On<BC_MailReadContentResp>(MsgId.CbMailReadContent, HandleMailReadContent);
        On<BC_MailAcquireOrDeleteResp>(MsgId.CbMailAcquireOrDelete, HandleMailAcquireOrDelete);
    }

    void HandleGetMailList(BC_GetMailListResp m) => Raise(EntityEventType.GetMailList, m.MailList);

    void HandleGetMailListPaged(BC_GetMailListResp m) => Raise(EntityEventType.GetMailListPaged, m.Start, m.MailList, m.Total);

    void HandleMailReadContent(BC_MailReadContentResp m) => Raise(EntityEventType.MailReadContent, m.MailGuid, m.Content, m.ItemList);

    void HandleMailAcquireOrDelete(BC_MailAcquireOrDeleteResp m) =>
        Raise(m.IsAcquireOp ? EntityEventType.MailAcquireItems : EntityEventType.MailDelete, m.MailGuid);
}

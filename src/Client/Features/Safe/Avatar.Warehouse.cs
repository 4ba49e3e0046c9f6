using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The gold safe. Passwords only pass through, and the token is kept from the scripts.</summary>
public partial class Avatar
{
    string warehouseToken = "";

    public void OnWarehouseAuth(string password) => BaseCall<CB_WarehouseAuthReq>(MsgId.CbWarehouseAuth, m => m.Passwd = password);

    public void OnWarehouseModifyPassword(string oldPassword, string newPassword, string phoneCode) => BaseCall<CB_WarehouseModifyPasswordReq>(
        MsgId.CbWarehouseModifyPassword, m => (m.Token, m.OldPasswd, m.NewPasswd, m.SmsCode) = (warehouseToken, oldPassword, newPassword, phoneCode));

    public void OnWarehouseFetchInfo() => BaseCall<CB_WarehouseFetchInfoReq>(MsgId.CbWarehouseFetchInfo, m => m.Token = warehouseToken);

    public void OnWarehouseOperation(BankOp operation, long amount) =>
        BaseCall<CB_WarehouseOperationReq>(MsgId.CbWarehouseOperation, m => (m.Token, m.Op, m.Amount) = (warehouseToken, operation, amount));

    public void OnWarehouseTransfer(long targetGuid, long amount) =>
        BaseCall<CB_WarehouseTransferReq>(MsgId.CbWarehouseTransfer, m => (m.Token, m.TargetId, m.Amount) = (warehouseToken, targetGuid, amount));

    public void OnWarehouseTransferRecord(int start, int count) =>
        BaseCall<CB_WarehouseTransferRecordReq>(MsgId.CbWarehouseTransferRecord, m => (m.Token, m.Start, m.Count) = (warehouseToken, start, count));

    void RegisterWarehouseMsg()
    {
        On<CB_WarehouseAuthResp>(MsgId.CbWarehouseAuth, HandleWarehouseAuth);
        On<CB_WarehouseModifyPasswordResp>(MsgId.CbWarehouseModifyPassword, HandleWarehouseModifyPassword);
        On<CB_WarehouseFetchInfoResp>(MsgId.CbWarehouseFetchInfo, HandleWarehouseFetchInfo);
        On<CB_WarehouseOperationResp>(MsgId.CbWarehouseOperation, HandleWarehouseOperation);
        On<CB_WarehouseTransferResp>(MsgId.CbWarehouseTransfer, HandleWarehouseTransfer);
        On<CB_WarehouseTransferRecordResp>(MsgId.CbWarehouseTransferRecord, HandleWarehouseTransferRecord);
        // The pool hands this avatar to the next account, which must not open the safe with it.
        Resetting += () => warehouseToken = "";
    }

    void HandleWarehouseAuth(CB_WarehouseAuthResp m)
    {
        warehouseToken = m.Token;
        Raise(EntityEventType.LoginWarehouse, m.Ret);
    }

    void HandleWarehouseModifyPassword(CB_WarehouseModifyPasswordResp m) => Raise(EntityEventType.ModifyWarehousePassword, m.Ret);

    void HandleWarehouseFetchInfo(CB_WarehouseFetchInfoResp m) => Raise(EntityEventType.WarehouseInfo, m.Ret, m.GoldBank);

    void HandleWarehouseOperation(CB_WarehouseOperationResp m) => Raise(EntityEventType.WarehouseOperation, m.Ret, m.Amount, m.AmountBank);

    void HandleWarehouseTransfer(CB_WarehouseTransferResp m) => Raise(EntityEventType.WarehouseTransfer, m.Ret, m.Amount);

    void HandleWarehouseTransferRecord(CB_WarehouseTransferRecordResp m) => Raise(EntityEventType.WarehouseTransferRecord, m.Ret, m.Start, m.Records);
}

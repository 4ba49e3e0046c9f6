using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Envelopes ("red packets"), lucky dips, payments, privileges and the role's name. What a refusal means is left to the scripts.</summary>
public partial class Avatar
{
    public void OnRedPacketDraw(int drawId) => CellCall<CC_RedpacketDrawReq>(MsgId.CcRedpacketDraw, m => m.DrawUid = drawId);

    public void OnRedPacketConvert(int convertId) => CellCall<CC_RedpacketConvertReq>(MsgId.CcRedpacketConvert, m => m.ConvertUid = convertId);

    public void OnRedPacketConvertRecord(int start, int count, int convType) =>
        CellCall<CC_RedpacketConvertRecordReq>(MsgId.CcRedpacketConvertRecord, m => (m.Start, m.Count, m.ConvType) = (start, count, convType));

    public void GetRedPacketConvertInfo() => CellCall(MsgId.CcRedpacketConvertInfo, Gate.BuildMsg<CC_RedpacketConvertInfoReq>());

    public void GetRedPacketEnergyInfo() => CellCall(MsgId.CcRedpacketInfo, Gate.BuildMsg<CC_RedpacketInfoReq>());

    public void GetChargePrivilegeInfo() => BaseCall(MsgId.CbGetChargePrivilegeInfo, Gate.BuildMsg<CB_GetChargePrivilegeInfoReq>());

    public void GetChargePrivilegeReward(int id) =>
        BaseCall<CB_ReceiveChargePrivilegeRewardsReq>(MsgId.CbReceiveChargePrivilegeRewards, m => m.PrivilegeUid = id);

    public void OnRolePay(int shopId, int channel) => BaseCall<CB_RolePayReq>(MsgId.CbRolePay, m => (m.PayUid, m.Channel) = (shopId, channel));

    public void OnChangeRoleInfo(string name, int roleType) =>
        BaseCall<CB_RoleChangeInfoReq>(MsgId.CbRoleChangeInfo, m => (m.NickName, m.RoleType) = (name, roleType));

    public void OnItemLuckyDip(int luckyId, int count) => CellCall<CC_ItemLuckyDipReq>(MsgId.CcItemLuckyDip, m => (m.LuckyDipId, m.Count) = (luckyId, count));

    /// <param name="query">A <see cref="ZqQueryPlayerSource"/>.</param>
    public void OnQueryRole(string value, int query) =>
        BaseCall<CB_QueryRoleShowInfoSimpleReq>(MsgId.CbQueryRoleShowInfoSimple, m => (m.Key, m.QuerySrc) = (value, (ZqQueryPlayerSource)query));

    public void OnAccountWealthMigrate(string phone, string code) =>
        CellCall<CC_AccountWealthMigrateReq>(MsgId.CcAccountWealthMigrate, m => (m.Phone, m.SmsCode) = (phone, code));

    public void OnQueryItemPresentRecord(int startIndex, int count) =>
        BaseCall<CB_QueryItemPresentRecordReq>(MsgId.CbQueryItemPresentRecord, m => (m.Start, m.Count) = (startIndex, count));

    public void OnCoralDrawAward(int drawId) => CellCall<CC_CoralDrawReq>(MsgId.CcCoralDraw, m => m.DrawUid = drawId);

    public void OnFetchBannedFunction(int module) => BaseCall<CB_FetchBannedFunctionItemReq>(MsgId.CbFetchBannedFunctionItem, m => m.FuncModule = module);

    void RegisterEconomyMsg()
    {
        On<CC_RedpacketDrawResp>(MsgId.CcRedpacketDraw, HandleRedPacketDraw);
        On<CC_RedpacketConvertResp>(MsgId.CcRedpacketConvert, HandleRedPacketConvert);
        On<CC_RedpacketConvertRecordResp>(MsgId.CcRedpacketConvertRecord, HandleRedPacketConvertRecord);
        On<CC_RedpacketConvertInfoResp>(MsgId.CcRedpacketConvertInfo, HandleRedPacketConvertInfo);
        On<CC_RedpacketInfoResp>(MsgId.CcRedpacketInfo, HandleRedPacketInfo);
        On<CB_GetChargePrivilegeInfoResp>(MsgId.CbGetChargePrivilegeInfo, HandlePrivilegeInfo);
        On<CB_ReceiveChargePrivilegeRewardsResp>(MsgId.CbReceiveChargePrivilegeRewards, HandlePrivilegeRewards);
        On<CB_RolePayResp>(MsgId.CbRolePay, HandleRolePay);
        On<CC_PayCompleteSync>(MsgId.CcSyncPayComplete, HandlePayComplete);
        On<BC_NotifyBankruptcy>(MsgId.BcNotifyBankruptcy, HandleNotifyBankruptcy);
        On<CB_RoleChangeInfoResp>(MsgId.CbRoleChangeInfo, HandleRoleChangeInfo);
        On<CC_ItemLuckyDipResp>(MsgId.CcItemLuckyDip, HandleItemLuckyDip);
        On<BC_QueryRoleShowInfoSimpleResp>(MsgId.CbQueryRoleShowInfoSimple, HandleQueryRole);
        On<CC_AccountWealthMigrateRep>(MsgId.CcAccountWealthMigrate, HandleAccountWealthMigrate);
        On<CB_QueryItemPresentRecordRep>(MsgId.CbQueryItemPresentRecord, HandleQueryItemPresentRecord);
        On<CC_CoralDrawResp>(MsgId.CcCoralDraw, HandleCoralDraw);
        On<CB_FetchBannedFunctionItemResp>(MsgId.CbFetchBannedFunctionItem, HandleFetchBannedFunction);
    }

    void HandleRedPacketDraw(CC_RedpacketDrawResp m) => Raise(EntityEventType.RedPacketDrawTask, m.Ret, m.DrawUid, m.Redpacket);

    void HandleRedPacketConvert(CC_RedpacketConvertResp m) => Raise(EntityEventType.RedPacketConvertTask, m.Ret, m.ConvertUid, m.ConvertCount);

    void HandleRedPacketConvertRecord(CC_RedpacketConvertRecordResp m) => Raise(EntityEventType.RedPacketConvertRecordTask, m.Ret, m.Start, m.Items);

    void HandleRedPacketConvertInfo(CC_RedpacketConvertInfoResp m) => Raise(EntityEventType.RedPacketConvertInfoTask, m.Ret, m.Items);

    void HandleRedPacketInfo(CC_RedpacketInfoResp m) => Raise(EntityEventType.RedPacketEnergyInfoTask, m.Ret, m.ResetLeftSeconds);

    void HandlePrivilegeInfo(CB_GetChargePrivilegeInfoResp m) => Raise(EntityEventType.ChargePrivilegeInfoTask, m.Ret, m.Items);

    void HandlePrivilegeRewards(CB_ReceiveChargePrivilegeRewardsResp m) => Raise(EntityEventType.ChargePrivilegeRewardTask, m.Ret, m.PrivilegeUid, m.Items);

    void HandleRolePay(CB_RolePayResp m) => Raise(EntityEventType.RolePayTask, m.PayUid, m.OrderNo, m.Ret, m.PayUrl);

    void HandlePayComplete(CC_PayCompleteSync m) => Raise(EntityEventType.PayCompleteTask, m.PayUid);

    void HandleNotifyBankruptcy(BC_NotifyBankruptcy m) => Raise(EntityEventType.NotifyBankruptcy, m.Bankruptcy);

    void HandleRoleChangeInfo(CB_RoleChangeInfoResp m)
    {
        // A refusal carries no name, and would wipe the one he has.
        if (m.Ret <= 0)
            (Nickname, Photo, AvatarData.PlayerName) = (m.NickName, m.HeadImgUrl, m.NickName);
        Raise(EntityEventType.RoleChangeInfoTask, m.Ret, m.NickName);
    }

    void HandleItemLuckyDip(CC_ItemLuckyDipResp m) => Raise(EntityEventType.ItemLuckyTask, m.LuckyDipId, m.Results);

    void HandleQueryRole(BC_QueryRoleShowInfoSimpleResp m) => Raise(EntityEventType.QueryRoleTask, (int)m.QuerySrc, m.RoleShowInfo);

    void HandleAccountWealthMigrate(CC_AccountWealthMigrateRep m) => Raise(EntityEventType.AccountWealthMigrateTask, m.Ret);

    void HandleQueryItemPresentRecord(CB_QueryItemPresentRecordRep m) => Raise(EntityEventType.QueryItemPresentRecordTask, m.StartIndex, m.Records);

    void HandleCoralDraw(CC_CoralDrawResp m) => Raise(EntityEventType.CoralDrawTask, m.Ret, m.DrawUid, m.Value);

    void HandleFetchBannedFunction(CB_FetchBannedFunctionItemResp m) => Raise(EntityEventType.FetchBannedFunction, m.IdsBanned);
}

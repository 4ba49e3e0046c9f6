using Google.Protobuf;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Achievements and titles. Only the worn title is kept.</summary>
public partial class Avatar
{
    public void GetFinishedAchievementList() => CellCall(MsgId.CcGetFinishedAchievementList, Gate.BuildMsg<CC_GetAchievementListReq>());

    /// <param name="elementId">Not used.</param>
    public void GetFinishedTitleList(int elementId) => CellCall(MsgId.CcGetFinishedTitleList, Gate.BuildMsg<CC_TitleListReq>());

    public void EquipTitle(int titleId) => CellCall<CC_TitleOperateReq>(MsgId.CcTitleOperat, m => m.TitleUid = titleId);

    public void UnEquipTitle() => EquipTitle(0);

    public void HandleGetAchievementList(ByteString body) => Raise(EntityEventType.GetAchievementList, body.Unpack<CC_GetAchievementListResp>().DataList);

    public void HandleAchievementFinished(ByteString body) => Raise(EntityEventType.AchievementFinished, body.Unpack<CC_AchievementFinished>().UidList);

    public void HandleGetTitleList(ByteString body) => Raise(EntityEventType.GetTitleList, body.Unpack<CC_TitleListResp>().DataList);

    public void HandleTitleFinished(ByteString body) => Raise(EntityEventType.TitleFinished, body.Unpack<CC_TitleFinished>().UidList);

    public void HandleTitleExpired(ByteString body) => Raise(EntityEventType.TitleExpired, body.Unpack<CC_TitleExpired>().UidList);

    /// <summary>Only announces: <see cref="TitleId"/> changes with the push that follows.</summary>
    public void HandleTitleOperateResult(ByteString body)
    {
        var m = body.Unpack<CC_TitleOperateResp>();
        if (m.TitleUid > 0)
            Raise(EntityEventType.EquipTitleSucceed, m.TitleUid);
        else
            Raise(EntityEventType.UnEquipTitleSucceed);
    }

    void RegisterAchievementMsg()
    {
        On(MsgId.CcAchievementFinished, HandleAchievementFinished);
        On(MsgId.CcGetFinishedAchievementList, HandleGetAchievementList);
        On(MsgId.CcGetFinishedTitleList, HandleGetTitleList);
        On(MsgId.CcTitleFinished, HandleTitleFinished);
        On(MsgId.CcTitleExpired, HandleTitleExpired);
        On(MsgId.CcTitleOperat, HandleTitleOperateResult);
        On<CC_TitleIdSync>(MsgId.CcTitleIdSync, HandleTitleIdSync);
    }

    void HandleTitleIdSync(CC_TitleIdSync m)
    {
        TitleId = m.TitleId;
        Raise(EntityEventType.TitleIdSync, m.TitleId);
    }
}

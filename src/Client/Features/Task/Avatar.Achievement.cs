/*
 * Sends achievement and title requests to the cell and turns the answers into entity events.
 * Requests return nothing; answers come back later through the handlers that
 * RegisterAchievementMsg binds, so it has to run before an answer can be heard. Lists pass
 * straight through to listeners, while HandleTitleIdSync alone of these handlers writes to the
 * avatar.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Achievements and titles. Only the worn title is kept.</summary>
public partial class Avatar
{
    public void GetFinishedAchievementList() => CellCall(MsgId.CcGetFinishedAchievementList, Gate.BuildMsg<CC_GetAchievementListReq>());

    /// <param name="elementId">Not used.</param>
    public void GetFinishedTitleList(int elementId) => CellCall(MsgId.CcGetFinishedTitleList, Gate.BuildMsg<CC_TitleListReq>());

    public void EquipTitle(int titleId) => CellCall<CC_TitleOperateReq>(MsgId.CcTitleOperat, m => m.TitleUid = titleId);

    /// <summary>
    /// Title uid 0 means no title, so one request serves for putting on and taking off.
    /// HandleTitleOperateResult reads the reply by the same rule.
    /// </summary>
    public void UnEquipTitle() => EquipTitle(0);

    public void HandleGetAchievementList(CC_GetAchievementListResp m) => Raise(EntityEventType.GetAchievementList, m.DataList);

    public void HandleAchievementFinished(CC_AchievementFinished m) => Raise(EntityEventType.AchievementFinished, m.UidList);

    public void HandleGetTitleList(CC_TitleListResp m) => Raise(EntityEventType.GetTitleList, m.DataList);

    public void HandleTitleFinished(CC_TitleFinished m) => Raise(EntityEventType.TitleFinished, m.UidList);

    public void HandleTitleExpired(CC_TitleExpired m) => Raise(EntityEventType.TitleExpired, m.UidList);

    /// <summary>Only announces: <see cref="TitleId"/> changes with the push that follows.</summary>
    public void HandleTitleOperateResult(CC_TitleOperateResp m)
    {
        // A reply with TitleUid 7 raises EquipTitleSucceed with 7; a reply with 0 raises
        // UnEquipTitleSucceed with no argument.
        if (m.TitleUid > 0)
            Raise(EntityEventType.EquipTitleSucceed, m.TitleUid);
        else
            Raise(EntityEventType.UnEquipTitleSucceed);
    }

    void RegisterAchievementMsg()
    {
        On<CC_AchievementFinished>(MsgId.CcAchievementFinished, HandleAchievementFinished);
        On<CC_GetAchievementListResp>(MsgId.CcGetFinishedAchievementList, HandleGetAchievementList);
        On<CC_TitleListResp>(MsgId.CcGetFinishedTitleList, HandleGetTitleList);
        On<CC_TitleFinished>(MsgId.CcTitleFinished, HandleTitleFinished);
        On<CC_TitleExpired>(MsgId.CcTitleExpired, HandleTitleExpired);
        On<CC_TitleOperateResp>(MsgId.CcTitleOperat, HandleTitleOperateResult);
        On<CC_TitleIdSync>(MsgId.CcTitleIdSync, HandleTitleIdSync);
    }

    void HandleTitleIdSync(CC_TitleIdSync m)
    {
        // Stored before the event, so that a listener reading TitleId already finds the new value.
        TitleId = m.TitleId;
        Raise(EntityEventType.TitleIdSync, m.TitleId);
    }
}

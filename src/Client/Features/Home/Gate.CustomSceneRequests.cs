/*
 * Turns calls about the scenes that players build into request messages and sends them; none of
 * the methods returns a result or keeps state. A request goes out either with a lambda that fills
 * its message or, when there is nothing to fill in, with a bare one from BuildMsg. The four edits
 * of units share one message type and id through EditUnit, and only the EditKind in Anslysis tells
 * them apart.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>What the player asks about the scenes that players build.</summary>
public partial class Gate
{
    public void EnterCustomScene(int sceneId, long sceneOwner, bool isEditModel) =>
        BaseRPC<CB_EnterCustomSceneReq>(MsgId.CbEnterCustomScene, m => (m.SceneId, m.SceneOwner, m.EditModel) = (sceneId, sceneOwner, isEditModel));

    /// <summary>
    /// The message gets a clone of pos, so the caller may go on moving its own vector afterwards.
    /// </summary>
    public void EditCustomUnit(long guid, Vector3 pos, float angle) =>
        EditUnit(m => (m.Anslysis, m.UnitGuid, m.Pos, m.Angle) = (EditKind.Move, guid, pos.Clone(), angle));

    /// <summary>
    /// A new unit has no guid yet, so the caller's clientIndex goes along;
    /// CustomSceneUnit.ClientIndex brings it back, which lets the caller match the unit to its
    /// request.
    /// </summary>
    public void AddCustomUnit(int clientIndex, int unitId, Vector3 pos, float angle) =>
        EditUnit(m => (m.Anslysis, m.UnitId, m.Pos, m.Angle, m.ClientIndex) = (EditKind.Add, unitId, pos.Clone(), angle, clientIndex));

    public void ReplaceCustomUnit(long guid, int unitId) => EditUnit(m => (m.Anslysis, m.UnitGuid, m.UnitId) = (EditKind.Replace, guid, unitId));

    public void DelCustomUnit(long guid) => EditUnit(m => (m.Anslysis, m.UnitGuid) = (EditKind.Delete, guid));

    public void GetCustomSceneUnits() => BaseRPC(MsgId.CbGetCustomUnits, BuildMsg<CB_GetCustomUnitsReq>());

    /// <summary>
    /// Sort type and filters go with every page request, so a caller that turns pages must pass the
    /// same ones again to stay in the same list.
    /// </summary>
    public void GetPublishCustomSceneList(int pageIndx, ZqCustomSortType sortType, int filterSceneId, int filterSceneMode, int filterBossQlty) =>
        BaseRPC<CB_GetPublishCustomSceneListReq>(MsgId.CbGetPublishCustomSceneList, m =>
        {
            (m.PageIndex, m.SortType) = (pageIndx, (int)sortType);
            (m.FilterSceneId, m.FilterSceneMode, m.FilterFinalUnitQlty) = (filterSceneId, filterSceneMode, filterBossQlty);
        });

    public void GetSelfCustomSceneViewData() => BaseRPC(MsgId.CbGetSelfCustomSceneViewData, BuildMsg<CB_GetSelfCustomSceneViewDataReq>());

    public void PublishCustomScene(int sceneId, bool publish) =>
        BaseRPC<CB_CustomScenePublishReq>(MsgId.CbCustomScenePbulish, m => (m.SceneId, m.IsPublish) = (sceneId, publish));

    /// <summary>
    /// The only request here that goes by CellRPC instead of BaseRPC.
    /// </summary>
    public void GetCustomSceneTriggers() => CellRPC(MsgId.CcGetCustomTriggers, BuildMsg<CC_GetCustomTriggerReq>());

    public void CustomSceneBuyScene(int sceneId) => BaseRPC<CB_CustomSceneBuyReq>(MsgId.CbCustomSceneUnlockScene, m => m.SceneId = sceneId);

    public void CustomSceneEditSceneDesc(int sceneId, string desc, int mode) =>
        BaseRPC<CB_CustomSceneEditSceneDesc>(MsgId.CbCustomSceneEditSceneDesc, m => (m.SceneId, m.Desc, m.Mode) = (sceneId, desc, mode));

    /// <summary>
    /// Shares its message type with CustomSceneEditSceneDesc; only the MsgId makes it a reset, so a
    /// change to that type touches both.
    /// </summary>
    public void CustomSceneResetScene(int sceneId, string desc, int sceneMode) =>
        BaseRPC<CB_CustomSceneEditSceneDesc>(MsgId.CbCustomSceneResetScene, m => (m.SceneId, m.Desc, m.Mode) = (sceneId, desc, sceneMode));

    public void BuyCustomSceneItem(int unitItemId, bool useCommonChip) =>
        BaseRPC<CB_BuyCustomSceneUnitItemReq>(MsgId.CbCustomSceneBuyUnitItem, m => (m.UnitId, m.UseCommonChip) = (unitItemId, useCommonChip));

    public void BuyCustomSceneRandItem(bool tenGain, bool usCommonChip) =>
        BaseRPC<CB_BuyCustomSceneRandomUnitReq>(MsgId.CbCustomSceneBuyRandomUnitItem, m => (m.TenGain, m.UsCommonChip) = (tenGain, usCommonChip));

    public void CustomSceneUpgradeUnitItem(int unitId) => BaseRPC<CB_CustomSceneUpgradeUnitReq>(MsgId.BcCustomSceneUpgradeUnit, m => m.UnitId = unitId);

    /// <summary>
    /// Adds nothing to the message, so each fill must set Anslysis itself, unlike in EditFurniture,
    /// which writes the kind for its callers.
    /// </summary>
    void EditUnit(Action<CB_CustomSceneEditUnitReq> fill) => BaseRPC(MsgId.CbCustomSceneEditUnit, fill);
}

/*
 * Keeps the client's copy of custom scenes in step with the server: the units of the scene, its
 * triggers and totals, the published list and the player's own scenes and items.
 * RegisterCustomSceneMsg ties each message to a handler, which writes into the one CustomSceneData
 * and then, in most cases, raises an event for the scripts. Full answers clear what they replace,
 * while pushes merge into what is there through EntryOf. The Take methods hold the steps that
 * answers and pushes share.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Scenes that players build, publish and play.</summary>
public partial class Gate
{
    /// <summary>
    /// Never replaced, only reset, so whoever holds it keeps seeing the current data.
    /// </summary>
    readonly CustomSceneData m_CustomSceneData = new();

    public CustomSceneData CustomSceneData => m_CustomSceneData;

    SelfCustomSceneData OwnCustomData => m_CustomSceneData.SelfCustomData;

    /// <summary>The entry under a key, made if there is none: scripts may hold it.</summary>
    static TValue EntryOf<TKey, TValue>(Map<TKey, TValue> map, TKey key) where TKey : notnull where TValue : new() =>
        map.TryGetValue(key, out var known) ? known : map[key] = new TValue();

    void RegisterCustomSceneMsg()
    {
        // Empties the data whenever the gate resets, so nothing of one session shows in the next.
        Resetting += m_CustomSceneData.Reset;
        On<BC_CustomSceneEditUnitResp>(MsgId.CbCustomSceneEditUnit, HandleEditCustomUnit);
        On<BC_CustomUnitsChangedSync>(MsgId.BcCustomUnitsChangedSync, HandleChangedCustomUnitSync);
        On<BC_GetCustomUnitsResp>(MsgId.CbGetCustomUnits, HandleGetCustomUnitResp);
        On<CB_GetPublishCustomSceneListResp>(MsgId.CbGetPublishCustomSceneList, HandleGetPublishCustomSceneListResp);
        On<BC_GetSelfCustomSceneViewDataResp>(MsgId.CbGetSelfCustomSceneViewData, HandleGetSelfCustomSceneViewDataResp);
        On<BC_SelfCustomSceneEnterCountSync>(MsgId.BcCustomSceneEnterCountSync, HandleCustomSceneEnterCountSync);
        On<CC_GetCustomTriggerResp>(MsgId.CcGetCustomTriggers, HandleGetCustomTriggerResp);
        On<BC_BuyCustomSceneUnitItemResp>(MsgId.CbCustomSceneBuyUnitItem, HandleCustomSceneBuyUnitItemResp);
        On<BC_BuyCustomSceneRandomUnitResp>(MsgId.CbCustomSceneBuyRandomUnitItem, HandleCustomSceneBuyRandUnitItemResp);
        On<BC_CustomSceneCommonChipSync>(MsgId.BcCustomSceneCommonChipSync, HandleCustomSceneCommonChipSync);
        On<CB_CustomSceneSceneSync>(MsgId.CbCustomSceneSceneSync, HandleCustomSceneSceneSync);
        On<BC_CustomSceneUnitItemSync>(MsgId.BcCustomSceneUnitItemSync, HandleCustomSceneUnitItemSync);
        On<BC_CustomSceneUpGradeUnitResp>(MsgId.BcCustomSceneUpgradeUnit, HandleCustomSceneUpgradeUnitResp);
        On<BC_CustomSceneUnitPartSpaceSync>(MsgId.BcCustomScenePartSpaceSync, HandleCustomUnitPartSpaceSync);
        On<CC_CustomSceneScoreSync>(MsgId.CcCustomSceneScoreSync, HandleCustomSceneGainScoreSync);
    }

    /// <summary>An edit that succeeds shows itself by the push of the units.</summary>
    void HandleEditCustomUnit(BC_CustomSceneEditUnitResp reply)
    {
        // A Ret above 0 is a refusal. Only a refused Add is told to listeners, with the client's
        // own index, as no guid is at hand here; a refused Move raises no event.
        if (reply is { Ret: > 0, Anslysis: EditKind.Add })
            EntityEventDispatcher.Instance.Dispatch(EntityEventType.EditCustomFailure, reply.ClientIndex);
        Dbg.Succeeded(reply.Ret);
    }

    /// <summary>
    /// IsDel holds for the whole push, so one push either removes units or adds and changes them.
    /// </summary>
    void HandleChangedCustomUnitSync(BC_CustomUnitsChangedSync push)
    {
        foreach (var record in push.CustomUnits)
        {
            // Known units are updated in place, so references to them stay good; unknown ones are
            // made first. Deleting a guid that is not in the map raises nothing.
            if (!push.IsDel)
                TakeUnit(EntryOf(m_CustomSceneData.CustomUnits, record.Guid), record);
            else if (m_CustomSceneData.CustomUnits.Remove(record.Guid))
                EntityEventDispatcher.Instance.Dispatch(EntityEventType.EditCustomRegain, record.Guid);
        }
    }

    void HandleGetCustomUnitResp(BC_GetCustomUnitsResp reply)
    {
        // The answer is the full set, so units it does not list must go. The entries are made
        // anew, and a unit held from before is no longer the one in the map.
        m_CustomSceneData.CustomUnits.Clear();
        foreach (var record in reply.CustomUnits)
            TakeUnit(m_CustomSceneData.CustomUnits[record.Guid] = new CustomSceneUnit(), record);
        // Comes after the units, so listeners to their events still read the old totals.
        TakeTotals(reply.TotalScore, reply.TotalSpace, reply.PartSpace);
    }

    void HandleCustomUnitPartSpaceSync(BC_CustomSceneUnitPartSpaceSync push)
    {
        TakeTotals(push.TotalScore, push.TotalSpace, push.PartSpace);
        Raise(EntityEventType.CuntomPartSpaceSync);
    }

    void HandleGetPublishCustomSceneListResp(CB_GetPublishCustomSceneListResp reply)
    {
        var page = m_CustomSceneData.PublishCustomSceneList;
        // The same list is cleared and filled again: a new page replaces the last one, also for a
        // listener that kept the list.
        page.Clear();
        m_CustomSceneData.PublishPageCount = reply.TotalPageCount;
        foreach (var record in reply.CustomSceneViewDatas)
        {
            page.Add(new CustomSceneViewUnit());
            page[^1].ConvertFromPb(record);
        }
        Raise(EntityEventType.GetAllCustomList, page, OwnCustomData);
    }

    void HandleGetSelfCustomSceneViewDataResp(BC_GetSelfCustomSceneViewDataResp reply)
    {
        var own = OwnCustomData;
        // Must come first: it would wipe the values set below, and TakeUnitItems and TakeOwnScenes
        // only add or update, so old entries would not go by themselves.
        own.Reset();
        (own.PublishSceneId, own.PublishEndSecs, own.PlayerEnterCount) = (reply.PublishSceneId, reply.PublishEndTime, reply.PlayerEnterCount);
        (own.RealTotalIncome, own.CommonChipCount) = (reply.RealTotalIncome, reply.CommonChipCount);
        (own.SelfEnterCustomCount, own.SelfEnterCustomMax) = (reply.SelfEnterCustomCount, reply.SelfEnterCustomMax);
        (own.SelfEnterOfficialCount, own.SelfEnterOfficialMax) = (reply.SelfEnterOfficialCount, reply.SelfEnterOfficialMax);
        TakeUnitItems(reply.UnitItems);
        TakeOwnScenes(reply.CustomScenes);
        Raise(EntityEventType.GetSelfCustomInfo,
            own.CustomScenes, own.PublishSceneId, own.PublishEndSecs, own.PlayerEnterCount, own.RealTotalIncome, own.CommonChipCount);
    }

    void HandleCustomSceneEnterCountSync(BC_SelfCustomSceneEnterCountSync push)
    {
        var own = OwnCustomData;
        (own.SelfEnterCustomCount, own.SelfEnterCustomMax) = (push.EnterCustomCount, push.EnterCustomMax);
        (own.SelfEnterOfficialCount, own.SelfEnterOfficialMax) = (push.EnterOfficialCount, push.EnterOfficialMax);
        Raise(EntityEventType.EventEnterCustomCount, own);
    }

    void HandleGetCustomTriggerResp(CC_GetCustomTriggerResp reply)
    {
        var triggers = m_CustomSceneData.CustomTriggers;
        // The answer is the full list, so the old triggers are dropped rather than merged.
        triggers.Clear();
        foreach (var record in reply.CustomTriggers)
        {
            triggers.Add(new CustomTriggerUnit());
            triggers[^1].ConvertFromPb(record);
        }
        EntityEventDispatcher.Instance.Dispatch(EntityEventType.EditCustomTrigger, triggers);
    }

    /// <summary>
    /// The reply brings the new total of chips, not the price, so it is assigned and not
    /// subtracted. A refusal leaves the count as it was.
    /// </summary>
    void HandleCustomSceneBuyUnitItemResp(BC_BuyCustomSceneUnitItemResp reply)
    {
        if (Dbg.Succeeded(reply.Ret))
            OwnCustomData.CommonChipCount = reply.CommonChipCount;
    }

    void HandleCustomSceneBuyRandUnitItemResp(BC_BuyCustomSceneRandomUnitResp reply)
    {
        if (Dbg.Succeeded(reply.Ret))
            Raise(EntityEventType.RandUnitItemResp, reply.GainUnits);
    }

    void HandleCustomSceneCommonChipSync(BC_CustomSceneCommonChipSync push) => OwnCustomData.CommonChipCount = push.CommonChip;

    void HandleCustomSceneSceneSync(CB_CustomSceneSceneSync push)
    {
        var own = OwnCustomData;
        // Merges by scene id: a scene that the push does not list stays.
        TakeOwnScenes(push.CustomScenes);
        // The same event as for the full answer, but without the chip count at the end, so
        // listeners must not count on a sixth value.
        Raise(EntityEventType.GetSelfCustomInfo, own.CustomScenes, own.PublishSceneId, own.PublishEndSecs, own.PlayerEnterCount, own.RealTotalIncome);
    }

    void HandleCustomSceneUnitItemSync(BC_CustomSceneUnitItemSync push)
    {
        TakeUnitItems(push.UnitItems);
        Raise(EntityEventType.BuyUnitItemSync);
    }

    /// <summary>
    /// Passes on the new quality first and then the unit's id; the stored items are not changed
    /// here.
    /// </summary>
    void HandleCustomSceneUpgradeUnitResp(BC_CustomSceneUpGradeUnitResp reply)
    {
        if (Dbg.Succeeded(reply.Ret))
            Raise(EntityEventType.BuyUnitItemResp, reply.NewQlty, reply.UnitId);
    }

    void HandleCustomSceneGainScoreSync(CC_CustomSceneScoreSync push) => Raise(EntityEventType.CustomScoreSync, push.TotalScore, push.AddScore, push.MaxScore);

    /// <summary>
    /// Fills the unit before the event, which hands over the stored object itself.
    /// </summary>
    static void TakeUnit(CustomSceneUnit unit, PbCustomSceneUnit record)
    {
        unit.ConvertFromPb(record);
        EntityEventDispatcher.Instance.Dispatch(EntityEventType.EditCustomSync, unit);
    }

    void TakeTotals(int score, int space, IEnumerable<PbCustomSceneUnitPartSpace> parts)
    {
        (m_CustomSceneData.TotalScore, m_CustomSceneData.TotalSpace) = (score, space);
        // Types that are no longer listed must not keep their old space. With 1: 5 and 2: 3
        // stored, a message with only 1: 4 leaves just 1: 4.
        m_CustomSceneData.CustomUnitPartSpace.Clear();
        foreach (var part in parts)
            m_CustomSceneData.CustomUnitPartSpace[part.UnitType] = part.PartSpace;
    }

    /// <summary>
    /// Updates or adds by id and removes nothing, so a message may list only the items that
    /// changed.
    /// </summary>
    void TakeUnitItems(IEnumerable<PbCustomSceneUnitItem> records)
    {
        foreach (var record in records)
            EntryOf(OwnCustomData.CustomItems, record.Id).ConvertFromPb(record);
    }

    void TakeOwnScenes(IEnumerable<PbCustomSceneInfo> records)
    {
        foreach (var record in records)
            EntryOf(OwnCustomData.CustomScenes, record.SceneId).ConvertFromPb(record);
    }
}

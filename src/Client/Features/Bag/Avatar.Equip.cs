/*
 * Sends the requests for wearing, strengthening and refining equipment and for its gems, and
 * applies the pushes that answer them. Replies under the ids in _operations go to
 * HandleOperateResult and change nothing; what is worn changes only through the pushes bound in
 * RegisterEquipMsg. That method is called from RegisterBagMsg after the bag manager has been
 * created. Avatars without a bag manager ignore the pushes about worn items.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Equipment and its gems.</summary>
public partial class Avatar
{
    /// <summary>
    /// The reply under this id tells only whether it was refused. The change itself comes under
    /// another id, CcEquipBagSendEquipOn.
    /// </summary>
    public void DoEquipOnPlayer(long itemGuid) => CellCall<CC_PlayerDoEquipOnReq>(MsgId.CcEquipBagEquipOn, m => m.Itemguid = itemGuid);

    public void DoEquipOffPlayer(long itemGuid) => CellCall<CC_PlayerDoEquipOffReq>(MsgId.CcEquipBagEquipOff, m => m.Itemguid = itemGuid);

    public void DoEquipStrengthen(long ItemGuid, int level) =>
        CellCall<CC_EquipStrengthenReq>(MsgId.CcEquipStrengthen, m => (m.Itemguid, m.Level) = (ItemGuid, level));

    public void DoEquipStrengthenSwap(long firstItemGuid, long secondItemGuid) =>
        CellCall<CC_EquipStrengthenSwapReq>(MsgId.CcEquipStrengthenSwap, m => (m.Item1Guid, m.Item2Guid) = (firstItemGuid, secondItemGuid));

    public void DoEquipRefiningNormalAttr(long ItemGuid) =>
        CellCall<CC_EquipRefiningNormalAttrReq>(MsgId.CcEquipRefiningNormalAttr, m => m.Itemguid = ItemGuid);

    public void DoEquipRefiningAllEntry(long ItemGuid) => CellCall<CC_EquipRefiningAllEntryReq>(MsgId.CcEquipRefiningAllEntry, m => m.Itemguid = ItemGuid);

    public void DoEquipRefiningSingleEntry(long ItemGuid, int index) =>
        CellCall<CC_EquipRefiningSingleEntryReq>(MsgId.CcEquipRefiningSingleEntry, m => (m.Itemguid, m.Index) = (ItemGuid, index));

    /// <summary>Keeps what a refining has brought, in place of what the piece had.</summary>
    public void DoEquipRefiningReplace(long ItemGuid, int type) =>
        CellCall<CC_EquipRefiningReplaceReq>(MsgId.CcEquipRefiningReplace, m => (m.Itemguid, m.Type) = (ItemGuid, type));

    /// <summary>
    /// The id says Insert where the message says Inset; _operations lists the same id, which is how
    /// the reply finds its handler.
    /// </summary>
    public void DoEquipDiamondInset(long ItemGuid, int InsetDiamondId) =>
        CellCall<CC_EquipDiamondInsetReq>(MsgId.CcEquipDiamondInsert, m => (m.Itemguid, m.InsetDiamondid) = (ItemGuid, InsetDiamondId));

    public void DoEquipDiamondSplit(long ItemGuid, int SplitDiamondId) =>
        CellCall<CC_EquipDiamondSplitReq>(MsgId.CcEqupDiamondSplit, m => (m.Itemguid, m.SplitDiamondid) = (ItemGuid, SplitDiamondId));

    /// <summary>
    /// One request names both gems, the one to set in first and the one to take out second. Both
    /// are ints, so swapped arguments would compile unnoticed.
    /// </summary>
    public void DoEquipDiamondReplace(long ItemGuid, int InsetDiamondId, int SplitDiamondId) => CellCall<CC_EquipDiamondReplaceReq>(
        MsgId.CcEqupDiamondReplace, m => (m.Itemguid, m.InsetDiamondid, m.SplitDiamondid) = (ItemGuid, InsetDiamondId, SplitDiamondId));

    /// <summary>
    /// Unlike the other gem requests it has a reply type of its own, which HandleDiamondMerge
    /// takes.
    /// </summary>
    public void DoDiamondMerge(int diamondId) => CellCall<CC_DiamendMergeReq>(MsgId.CcDiamondMerge, m => m.DiamondId = diamondId);

    void RegisterEquipMsg()
    {
        On<CC_EquipBagEquipOnSync>(MsgId.CcEquipBagSendEquipOn, HandleEquipBagEquipOn);
        On<CC_EquipBagEquipOffSync>(MsgId.CcEquipBagSendEquipOff, HandleEquipBagEquipOff);
        On<CC_PlayerEquipAttrChangeSync>(MsgId.CcPlayerEquipAttrChange, HandlePlayerEquipAttrChangeSync);
        On<CC_DiamendMergeResp>(MsgId.CcDiamondMerge, HandleDiamondMerge);
    }

    void HandleEquipBagEquipOn(CC_EquipBagEquipOnSync push)
    {
        if (m_SelfbagInfo == null)
            return;
        // The worn items change before the event, so that listeners see the new piece in place.
        m_SelfbagInfo.DoEquipChange(push);
        Raise(EntityEventType.BhvEquipOn);
    }

    void HandleEquipBagEquipOff(CC_EquipBagEquipOffSync push)
    {
        if (m_SelfbagInfo == null)
            return;
        m_SelfbagInfo.DoEquipOff(push);
        Raise(EntityEventType.BhvEquipOff);
    }

    /// <summary>
    /// Stores the new total score of what is worn and, if the server asks for it, first shows the
    /// change from old to new.
    /// </summary>
    void HandlePlayerEquipAttrChangeSync(CC_PlayerEquipAttrChangeSync push)
    {
        // EquipBag exists whenever the manager does, so this returns only for an avatar without a
        // bag manager.
        if (m_SelfbagInfo?.EquipBag is not { } worn)
            return;
        if (push.ShowChange)
        {
            // Has to come before the score is stored, because the first argument is still the old
            // score: going from 1200 to 1350, listeners get 1200 and 1350. The other way round
            // they would get 1350 twice. Missing attributes are replaced by empty ones, so
            // listeners get no null.
            Raise(EntityEventType.SyncAvatarAttrInfo, worn.TotalEquipScore, push.OldAttr ?? new(), push.NewEquipscore,
                push.NewAttr ?? new());
        }
        // Stands outside the condition, so the score is kept even when the change is not to be
        // shown.
        worn.TotalEquipScore = push.NewEquipscore;
    }

    /// <summary>
    /// The event takes no data from the reply; it says only that an answer has come.
    /// </summary>
    void HandleDiamondMerge(CC_DiamendMergeResp reply) => Raise(EntityEventType.DiamondMerge);
}

/*
 * Asks the server to record guides, opened parts and the quick item, and applies its pushes.
 * RegisterNormalMsg registers the handlers on any avatar but creates the two lists only on the
 * player's own. The record handlers share TakeRecords, which replaces a list's content and
 * dispatches an event.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The guides that a role has finished, the parts of the game that are open to it, and its item for quick use. Only pushes change them.</summary>
public partial class Avatar
{
    List<int>? m_NewbieGuideRecords, m_ActivePartRecords;

    /// <summary>Only the player's own avatar has it.</summary>
    [ForOthers]
    public List<int>? NewbieGuideRecords => m_NewbieGuideRecords;

    /// <summary>Only the player's own avatar has it.</summary>
    [ForOthers]
    public List<int>? ActivePartRecords => m_ActivePartRecords;

    public void AddNewbieGuideRecord(int recordId) => BaseCall<CB_AddNewbieGuideRecordReq>(MsgId.CbAddNewbieGuideRecord, m => m.RecordId = recordId);

    public void AddActivePartRecord(int recordId) => BaseCall<CB_AddActivePartRecordReq>(MsgId.CbAddActivePartRecord, m => m.RecordId = recordId);

    public void QuickUseItemSet(int itemId) => CellCall<CC_QuickUseItemSetReq>(MsgId.CcQuickUseItemSync, m => m.QuickUseItemId = itemId);

    /// <summary>
    /// A null list means another player's avatar: nothing is kept and no event goes out.
    /// </summary>
    static void TakeRecords(List<int>? kept, IEnumerable<int> records, EntityEventType news)
    {
        if (kept == null)
            return;
        // The same list is refilled, not replaced, because the Resetting handlers are bound to
        // that object.
        kept.Clear();
        kept.AddRange(records);
        EntityEventDispatcher.Instance.Dispatch(news, kept);
    }

    void RegisterNormalMsg()
    {
        On<BC_NewbieGuideRecordsSync>(MsgId.BcNewbieGuideRecordsSync, HandleNewbieGuideRecordsSync);
        On<BC_ActivePartRecordsSync>(MsgId.BcActivePartRecordsSync, HandleActivePartRecordsSync);
        On<CC_QuickUseItemSync>(MsgId.CcQuickUseItemSync, HandleQuickUseItemSync);
        if (AvatarType != ZqAvatarType.Self)
            return;
        (m_NewbieGuideRecords, m_ActivePartRecords) = ([], []);
        // Bound to the list created just above, so this must follow the assignment.
        Resetting += m_NewbieGuideRecords.Clear;
        Resetting += m_ActivePartRecords.Clear;
    }

    void HandleNewbieGuideRecordsSync(BC_NewbieGuideRecordsSync m) => TakeRecords(m_NewbieGuideRecords, m.Records, EntityEventType.AvatarNewbieGuide);

    void HandleActivePartRecordsSync(BC_ActivePartRecordsSync m) => TakeRecords(m_ActivePartRecords, m.Records, EntityEventType.AvatarActivePartRecords);

    /// <summary>
    /// Unlike the records, the item is kept on any avatar that gets the push, and is set before the
    /// event so listeners can read it.
    /// </summary>
    void HandleQuickUseItemSync(CC_QuickUseItemSync m)
    {
        QuickUseItem = m.QuickUseItemId;
        Raise(EntityEventType.QuickUseItemSet, m.QuickUseItemId);
    }
}

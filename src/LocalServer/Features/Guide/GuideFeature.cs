/*
 * Keeps a role's progress in its GuideRecords and sends it to the client at login and after
 * changes. Client requests are checked against the config tables before anything is stored. Guides
 * and parts are sets, sent whole each time, so a repeated id changes nothing and sends nothing.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Remembers which guides a role has finished, which parts of the game have opened to it, and its item for quick use.</summary>
public sealed class GuideFeature : Feature
{
    public GuideFeature(GameWorld world)
        : base(world)
    {
        Base.On<CB_AddNewbieGuideRecordReq>(MsgId.CbAddNewbieGuideRecord, (call, request) => AddGuide(call.Role, request.RecordId));
        Base.On<CB_AddActivePartRecordReq>(MsgId.CbAddActivePartRecord, (call, request) => AddPart(call.Role, request.RecordId));
        Cell.On<CC_QuickUseItemSetReq>(MsgId.CcQuickUseItemSync, (call, request) => SetQuickUse(call.Role, request.QuickUseItemId));
        Rooms.DescribingSelf += (role, info) => info.QuickUseItemId = role.Of<GuideRecords>().QuickUseItem;
        Roles.Created += Begin;
        Roles.LoggedIn += role =>
        {
            TellGuides(role);
            TellParts(role);
        };
    }

    public void AddGuide(Role role, int id)
    {
        // The row is tested first, so an unknown id never enters the set; Add is false for one
        // already there.
        if (Tables.Row<Config_Guide>(id) != null && role.Of<GuideRecords>().Guides.Add(id))
            TellGuides(role);
    }

    static void TellGuides(Role role) =>
        role.Tell(MsgId.BcNewbieGuideRecordsSync, new BC_NewbieGuideRecordsSync { Records = { role.Of<GuideRecords>().Guides } });

    static void TellParts(Role role) => role.Tell(MsgId.BcActivePartRecordsSync, new BC_ActivePartRecordsSync { Records = { role.Of<GuideRecords>().Parts } });

    void Begin(Role role)
    {
        if (!World.Options.SkipsGuide)
            return;
        // Every guide and part is entered when the role is created. Nothing is sent here, as the
        // login handler sends both sets.
        role.Of<GuideRecords>().Guides.UnionWith(Tables.Rows<Config_Guide>().Select(row => row.UID));
        role.Of<GuideRecords>().Parts.UnionWith(Tables.Rows<Config_Function>().Select(row => row.UID));
    }

    void AddPart(Role role, int id)
    {
        // An unknown id gives null, and comparing null is false, so it is refused as well. A part
        // that needs level 10 opens at 10, not at 9.
        if (Tables.Row<Config_Function>(id)?.NeedLevel <= role.Level && role.Of<GuideRecords>().Parts.Add(id))
            TellParts(role);
    }

    void SetQuickUse(Role role, int itemId)
    {
        // Zero passes unchecked and empties the slot. Any other id needs a row marked for quick
        // use; if refused, the old item stays and nothing is sent.
        if (itemId != 0 && Tables.Row<Config_Props>(itemId) is not { IsQuickUse: true })
            return;
        role.Of<GuideRecords>().QuickUseItem = itemId;
        role.Tell(MsgId.CcQuickUseItemSync, new CC_QuickUseItemSync { QuickUseItemId = itemId });
    }
}

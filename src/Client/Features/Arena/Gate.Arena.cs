/*
 * Raises two arena pushes as entity events, the player count unchanged and the poison NPC ids as a
 * filtered list.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Notices of the arena.</summary>
public partial class Gate
{
    void RegisterArenaMsg()
    {
        On<CC_ArenaPoisonNpcListSync>(MsgId.CcPoisonNpcSync, HandlePoisonNpcSync);
        On<CC_ArenaLastPlayerCountSync>(MsgId.CcArenaLastPlayerCountSync, HandleArenaLastPlayerCountSync);
    }

    /// <summary>
    /// Ids of 0 or less are dropped, so 5, 0, 7 is raised as 5, 7.
    /// </summary>
    void HandlePoisonNpcSync(CC_ArenaPoisonNpcListSync push) => Raise(EntityEventType.ArenaPoisonChange, push.PoisonNpcList.Where(id => id > 0).ToList());

    void HandleArenaLastPlayerCountSync(CC_ArenaLastPlayerCountSync push) => Raise(EntityEventType.ArenaPersonMemberChange, push.LastCount);
}

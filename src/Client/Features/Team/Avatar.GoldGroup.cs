/*
 * Sends the gold group's requests on deposits, settings, income shares and bids, and applies the
 * pushes that follow to the player's team. The handlers are bound in RegisterTeamMsg with the
 * other team messages. Replies tell whether a request was accepted and do not touch the model; the
 * Sync handlers update m_SelfTeamInfo and then raise an event, or do nothing when there is no
 * team.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>A team that has become a gold group: its members bid on the loot, and share what it brings.</summary>
public partial class Avatar
{
    public void TeamChangeToGroup() => BaseCall(MsgId.CbTeamChangeNormalToGroup, Gate.BuildMsg<CB_TeamChangeToGroupReq>());

    /// <summary>Pays a deposit on each of these items.</summary>
    public void GroupBossSelectDeposite(List<int>? depItems)
    {
        // Null or an empty list sends no request, so no reply or event follows either.
        if (depItems is { Count: > 0 })
            BaseCall<CB_GroupBossSelectDepositeReq>(MsgId.CbGroupBossSelectDeposite, m => m.DepositeItems.AddRange(depItems));
    }

    public void GroupBossCaptainSet(int fightScoreLimit, bool incomeAllocDefault, int lordCount) =>
        BaseCall<CB_TeamGroupCaptainSetReq>(MsgId.CbGroupCaptainSet, m =>
            (m.FightScoreLimit, m.IncomeAllocDefault, m.LordCount) = (fightScoreLimit, incomeAllocDefault, lordCount));

    public void GroupIncomeRatioSet(long guid, int percent) =>
        BaseCall<CB_GroupIncomeRatioSetReq>(MsgId.CbGroupSetIncomeRatio, m => (m.MemberGuid, m.Percent) = (guid, percent));

    /// <summary>Raises the price by so many steps.</summary>
    public void GroupBidItem(long itemGuid, int handCount) =>
        BaseCall<CB_GroupItemBidReq>(MsgId.CbGroupBidItemReq, m => (m.ItemGuid, m.AddPriceCount) = (itemGuid, handCount));

    /// <summary>
    /// Uses the same message as a bid, with Giveup set and no AddPriceCount, so its reply also
    /// arrives at HandleGroupBidItemResult.
    /// </summary>
    public void GroupGiveUpBidItem(long itemGuid) => BaseCall<CB_GroupItemBidReq>(MsgId.CbGroupBidItemReq, m => (m.ItemGuid, m.Giveup) = (itemGuid, true));

    public void HandleGroupBossSelectDeposite(BC_GroupBossSelectDepositeResp reply) => AnnounceTeamReply(reply.Ret, EntityEventType.MyDepositPayResult);

    public void HandleGroupDepositeSync(BC_GroupDepositeInfoSync push)
    {
        // Deposits are kept inside the team, so without one the push is dropped and no event is
        // raised.
        if (m_SelfTeamInfo == null)
            return;
        m_SelfTeamInfo.UpdateDepositeInfoFromPb(push);
        Raise(EntityEventType.TeamDepositChange);
    }

    /// <summary>
    /// Success raises no event here; listeners hear of new settings through
    /// HandleGroupCaptainSetSync.
    /// </summary>
    public void HandleGroupCaptainSet(BC_GroupBossSelectDepositeResp reply) => Dbg.Succeeded(reply.Ret);

    public void HandleGroupCaptainSetSync(CB_GroupCaptainSetSync push)
    {
        if (m_SelfTeamInfo == null)
            return;
        // The push also carries purple and orange price limits, which GroupBossCaptainSet does not
        // send.
        m_SelfTeamInfo.UpdateGroupCaptainSetInfo(push.FightScoreLimit, push.IncomeAllocDefault, push.PurplePriceLimit, push.OrangePriceLimit, push.LordCount);
        Raise(EntityEventType.TeamMemberChange);
    }

    public void HandleGroupIncomeRatioSet(BC_GroupBossSelectDepositeResp reply) => Dbg.Succeeded(reply.Ret);

    public void HandleEnterGoldGroup(BC_GroupBossSelectDepositeResp reply) => Dbg.Succeeded(reply.Ret);

    public void HandleGroupBidItemSync(BC_TeamBidItemsSync push)
    {
        if (m_SelfTeamInfo == null)
            return;
        // All items are added before the single event, so listeners see the complete batch.
        foreach (var item in push.BidItems)
            m_SelfTeamInfo.AddBidItem(item);
        Raise(EntityEventType.TeamBidChange);
    }

    public void HandleGroupBidItemResult(NoneResp reply) => Dbg.Succeeded(reply.Ret);

    /// <summary>
    /// Success only announces the switch; the team model is not changed here.
    /// HandleTeamSpecialDataChange raises the same event, so listeners may hear it from either
    /// path.
    /// </summary>
    void HandleTeamChangeToGroup(BC_TeamChangeToGroupResp reply) => AnnounceTeamReply(reply.Ret, EntityEventType.SwitchGroupResult);
}

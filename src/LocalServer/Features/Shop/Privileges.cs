/*
 * Handles privilege cards with a daily reward, and the VIP level. Grant creates or prolongs a
 * card, for new roles as well as for paid orders, and Collect gives its reward once a day while it
 * is valid. Cards count in whole days, compared with Clock.Day. Apart from that, Promote listens
 * to every change of belongings and raises the level when VipExp has grown enough.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Cards that bring a reward on each of their days, and the VIP levels that points lead to.</summary>
public sealed class Privileges : Feature
{
    const int Valid = 1;

    public Privileges(GameWorld world)
        : base(world)
    {
        Base.On<CB_GetChargePrivilegeInfoReq>(MsgId.CbGetChargePrivilegeInfo, (call, _) =>
            call.Reply(new CB_GetChargePrivilegeInfoResp { Items = { call.Role.Of<Cards>().Values.Where(IsValid).Select(Describe) } }));
        Base.On<CB_ReceiveChargePrivilegeRewardsReq>(MsgId.CbReceiveChargePrivilegeRewards, (call, m) =>
        {
            var reply = new CB_ReceiveChargePrivilegeRewardsResp { PrivilegeUid = m.PrivilegeUid };
            reply.Ret = Collect(call.Role, m.PrivilegeUid, reply.Items).Ret();
            call.Reply(reply);
        });
        Roles.Created += role => Grant(role, Tables.Value(TradeConstant.TrialPrivilege));
        Belongings.Changed += Promote;
        // The latest end among the role's cards, in seconds; DefaultIfEmpty makes it 0 for a role
        // without cards, where Max would otherwise throw.
        world.Feature<WelfareFeature>().Describing += (role, data) =>
            data.MonthlyCardData.ExpireTime = role.Of<Cards>().Values.Select(card => card.EndDay * TimeSpan.SecondsPerDay).DefaultIfEmpty().Max();
    }

    /// <summary>A card ends at midnight. A second one makes it last longer, if its row allows that.</summary>
    public void Grant(Role role, int id)
    {
        // An id without a row does nothing, so Payments can pass on a product's privilege without
        // checking it.
        if (Tables.Row<Config_RechargePrivilege>(id) is not { } row)
            return;
        var card = role.Of<Cards>()[id] = role.Of<Cards>().GetValueOrDefault(id) ?? new Card(row);
        // On day 100, 30 more days turn an EndDay of 110 into 140 if the row is extendable, else
        // into 130. A card that ended on day 90 counts from today, which also gives 130, as does a
        // new one with its EndDay of 0.
        card.EndDay = (row.Extendable ? Math.Max(card.EndDay, Clock.Day) : Clock.Day) + row.PermissionsTime;
    }

    bool IsValid(Card card) => Clock.Day < card.EndDay;

    /// <summary>
    /// Whole division turns the time of collecting into a day number, so the reward is open again
    /// from midnight, not 24 hours later.
    /// </summary>
    bool IsCollected(Card card) => card.Collected / TimeSpan.SecondsPerDay == Clock.Day;

    ChargePrivilegeInfoItem Describe(Card card) => new()
    {
        PrivilegeUid = card.Row.UID,
        TodayReceiveCount = IsCollected(card) ? 1 : 0,
        LastTime = card.Collected,
        ExpiredTime = card.EndDay * TimeSpan.SecondsPerDay,
        Status = Valid,
        Receivable = !IsCollected(card),
    };

    Enum? Collect(Role role, int id, ICollection<PbWelfareRewardItem> given)
    {
        if (role.Of<Cards>().GetValueOrDefault(id) is not { } card || !IsValid(card))
            return ShopError.NoPrivilege;
        if (IsCollected(card))
            return GameError.AlreadyCollected;
        var rewards = Tables.Reward(card.Row.Reward);
        // The card is marked only after the goods were accepted; a refusal leaves today's reward
        // to be collected later.
        if (Belongings.Give(role, rewards) is { } refusal)
            return refusal;
        card.Collected = Clock.Seconds;
        foreach (var reward in rewards)
            given.Add(new() { ItemId = reward.ItemId, ItemNum = (int)reward.Count });
        return null;
    }

    /// <summary>The gifts of each new level come by mail.</summary>
    void Promote(Role role, Goods change)
    {
        if (Belongings.CurrencyOf(change.ItemId) != ZqCurrencyType.VipExp)
            return;
        // The points are capped at int.MaxValue because the message and the comparison below use
        // an int.
        int points = (int)Math.Min(role[ZqCurrencyType.VipExp], int.MaxValue);
        role.Tell(MsgId.CcRoleInfoChangeSync, new CC_RoleInfoChange { Type = ZqRoleInfoChangeType.VipExp, Value = points });
        // The filter runs row by row and sees the VipLevel set by the row before. Points that
        // reach several levels at once therefore bring the gifts of each, provided the rows come
        // in rising order: if 3 came before 2, level 2 would be skipped.
        foreach (var level in Tables.Rows<Config_Vip>().Where(level => level.VipLv > role.VipLevel && level.VipExp <= points))
        {
            role.VipLevel = level.VipLv;
            role.TellRoom(MsgId.CcRoleInfoChangeSync, new CC_RoleInfoChange { Type = ZqRoleInfoChangeType.VipLevel, Value = level.VipLv });
            World.Feature<MailFeature>().Send(role, $"VIP level {level.VipLv}", "Congratulations, captain! These gifts come with your new level.",
                level.Rewards.Unit.Select(gift => new Goods(gift.ItemId, gift.ItemNum)));
        }
    }

    sealed class Cards : Dictionary<int, Card>;

    sealed record Card(Config_RechargePrivilege Row)
    {
        /// <summary>The first day on which it does not hold.</summary>
        public int EndDay { get; set; }

        /// <summary>When its reward was last collected.</summary>
        public long Collected { get; set; }
    }
}

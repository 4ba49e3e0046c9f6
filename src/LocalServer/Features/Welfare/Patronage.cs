using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Rewards for those who pay: the daily gold of a VIP level, and a gift for each so many VIP points, with a pause between two.</summary>
public sealed class Patronage : WelfareKind
{
    /// <summary>The states of the daily gold.</summary>
    const int None = 0, Waiting = 1, Taken = 2;

    public Patronage(GameWorld world)
        : base(world)
    {
        Welfare.Claims[ZqWelfareType.VipDailyReward] = TakeDaily;
        Welfare.Claims[ZqWelfareType.SuperCost] = TakeGift;
    }

    protected override void Describe(Role role, PbWelfareData data)
    {
        long last = role.Of<Patron>().LastDaily;
        data.VipDailyRewardData = new() { LastTime = last, Status = IsToday(last) ? Taken : DailyGold(role) > 0 ? Waiting : None };
        data.SuperCostData = new() { Items = { Tables.Rows<Config_SuperCost>().Select(row => GiftsOf(role, row)) } };
    }

    /// <summary>Its limit is how many he has earned; its time, when he took the last.</summary>
    static PbSuperCostDataItem GiftsOf(Role role, Config_SuperCost row)
    {
        var all = role.Of<Patron>().Gifts;
        var gifts = all[row.UID] = all.GetValueOrDefault(row.UID) ?? new() { ConfigUid = row.UID };
        long beyond = role[ZqCurrencyType.VipExp] - row.FirstRecharge;
        gifts.LimitCount = beyond < 0 ? 0 : (int)Math.Min(int.MaxValue, 1 + beyond / row.AgainRecharge);
        return gifts;
    }

    int DailyGold(Role role) => Tables.VipOf(role)?.AwardGold ?? 0;

    Enum? TakeDaily(Role role, int index)
    {
        var patron = role.Of<Patron>();
        return IsToday(patron.LastDaily) ? GameError.AlreadyCollected
            : DailyGold(role) < 1 ? GoalError.VipTooLow
            : Welfare.Pay(role, ZqWelfareType.VipDailyReward, [Gold(DailyGold(role))], () => patron.LastDaily = Clock.Seconds);
    }

    Enum? TakeGift(Role role, int id)
    {
        if (Tables.Row<Config_SuperCost>(id) is not { } row || GiftsOf(role, row) is var gifts && gifts.RewardCount >= gifts.LimitCount)
            return GoalError.NotDone;
        return Clock.Seconds < gifts.PayTime + row.Interval * TimeSpan.SecondsPerDay ? GameError.TooSoon
            : Welfare.Pay(role, ZqWelfareType.SuperCost, Tables.Reward(row.Reward),
                () => (gifts.PayTime, gifts.RewardCount) = (Clock.Seconds, gifts.RewardCount + 1));
    }

    sealed class Patron
    {
        public long LastDaily;

        public Dictionary<int, PbSuperCostDataItem> Gifts { get; } = [];
    }
}

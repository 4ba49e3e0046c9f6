/*
 * Opens rewards when the client reports a share, and pays them when they are claimed. Share works
 * out for each item whether it can be rewarded, and Take pays an open one and closes it again.
 * SharesOf stands before both and before Describe: it fills the role's record and starts the daily
 * counts anew.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>The rewards for showing the game to others. That it was shown, the client says.</summary>
public sealed class Sharing : WelfareKind
{
    public Sharing(GameWorld world)
        : base(world)
    {
        Base.On<CB_WelfareSocialShareReq>(MsgId.CbWelfareSocialShare, Share);
        Welfare.Claims[ZqWelfareType.SocialShare] = Take;
    }

    protected override void Describe(Role role, PbWelfareData data) => data.SocialShareData = SharesOf(role);

    PbSocialShareData SharesOf(Role role)
    {
        var shares = role.Of<PbSocialShareData>();
        if (shares.Datas.Count == 0)
            shares.Datas.Add(Tables.Rows<Config_ShareReward>().Select(row => new PbSocialShareDataItem { Id = row.UID, LimitCount = row.MaxReceive }));
        // LastTime is the last time this method ran, not the last share. It must be compared
        // before it is stamped below, or a new day would go unnoticed.
        if (!IsToday(shares.LastTime))
        {
            foreach (var item in shares.Datas)
                item.RewardCountToday = 0;
        }
        shares.LastTime = Clock.Seconds;
        return shares;
    }

    void Share(Call call, CB_WelfareSocialShareReq request)
    {
        var shares = SharesOf(call.Role);
        shares.PeopleShared++;
        // Each share works the flags out afresh instead of adding up, so two shares before a claim
        // still open one reward.
        foreach (var item in shares.Datas)
        {
            var row = Tables.Row<Config_ShareReward>(item.Id)!;
            item.CanReward = item.RewardCountToday < row.DailyReceive && item.RewardCountTotal < row.MaxReceive && call.Role.VipLevel >= row.NeedVip;
        }
        call.Reply(new CB_WelfareSocialShareResp());
    }

    Enum? Take(Role role, int id)
    {
        // The flag already stands for the limits and the VIP level that Share checked. An unknown
        // id is refused in the same way.
        if (SharesOf(role).Datas.FirstOrDefault(item => item.Id == id) is not { CanReward: true } item)
            return GoalError.NotDone;
        var rewards = Tables.Row<Config_ShareReward>(id)!.Rewards.Unit;
        // Closing the item means that the next reward needs another share: open with counts 0 and
        // 3 becomes closed with 1 and 4.
        return Welfare.Pay(role, ZqWelfareType.SocialShare, [.. rewards.Select(unit => new Goods(unit.ItemId, unit.ItemNum))],
            () => (item.CanReward, item.RewardCountToday, item.RewardCountTotal) = (false, item.RewardCountToday + 1, item.RewardCountTotal + 1));
    }
}

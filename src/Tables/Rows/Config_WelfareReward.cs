/*
 * Holds one row that ties a kind of welfare reward to an array of items and their numbers.
 */
namespace Oxnyl.Client;

/// <summary>The items of each kind of welfare reward.</summary>
[Table(209)]
public sealed class Config_WelfareReward : ConfigRow<Config_WelfareReward>
{
    public int ID;
    public NylWelfareRewardType RewardType;
    public ClassRewards Rewards;

    public sealed class ClassRewards
    {
        public ClassUnit[] Unit;

        public sealed class ClassUnit
        {
            [IdOf<Config_Props>] public int ItemId;
            public int ItemNum;
        }
    }
}

/// <summary>
/// Values follow the order from BindingMobile as 0, so FirstCharge is 7; a new member at the end
/// leaves them unchanged.
/// </summary>
public enum NylWelfareRewardType
{
    BindingMobile, CdkExchange, LoginReward, OnlineReward, SystemReward, ShareReward, RealNameReward, FirstCharge, BronzeReward, GoldReward, MasonryReward,
    GeneralReward, WelcomeGift, ShareActivityReward,
}

/*
 * Holds one row of VIP data: plain numbers and flags for a level, with nested arrays for its
 * reward items and its extra awards.
 */
namespace Oxnyl.Client;

/// <summary>What each VIP level brings.</summary>
[Table(10)]
public sealed class Config_Vip : ConfigRow<Config_Vip>
{
    public int ID, VipLv, VipExp, GivingCount, SignMultiple, ExchangeNum, KillProbability, SignProbability, AwardGold, GunMultiple;
    public bool TargetLock, AutoAttack;
    public int AddSystemReward, VipDesc;
    public ClassRewards Rewards;
    public ClassExtraGive ExtraGive;

    public sealed class ClassRewards
    {
        public ClassUnit[] Unit;

        public sealed class ClassUnit
        {
            /// <summary>
            /// Names a row of Config_Props; by the rule of IdOf, zero or less names no item.
            /// </summary>
            [IdOf<Config_Props>] public int ItemId;
            public int ItemNum;
        }
    }

    public sealed class ClassExtraGive
    {
        public ClassExtra[] Extra;

        public sealed class ClassExtra
        {
            public int Id, ExtraAward;
        }
    }
}

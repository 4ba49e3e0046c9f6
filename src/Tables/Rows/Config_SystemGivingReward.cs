namespace Oxnyl.Client;

/// <summary>Help for players who are low on gold.</summary>
[Table(1)]
public sealed class Config_SystemGivingReward : ConfigRow<Config_SystemGivingReward>
{
    public int ID, GoldBelowNum, OnlineTime, Interval, Reward;
}

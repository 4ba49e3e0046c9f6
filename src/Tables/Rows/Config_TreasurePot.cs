/*
 * Describes one step with its reward bounds and the Config_Recharge purchase tied to it.
 */
namespace Oxnyl.Client;

/// <summary>The steps of the treasure pot.</summary>
[Table(10)]
public sealed class Config_TreasurePot : ConfigRow<Config_TreasurePot>
{
    public int ID, OpenCount, RewardMin, RewardMax, NeedVipLv;
    [IdOf<Config_Recharge>] public int RechargeId;
    public int StorePercent, DoubleProbability;
    public ZqUICopyType CopyType;
}

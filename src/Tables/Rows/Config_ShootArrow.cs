/*
 * Joins an item with a single reward and a range of two whole numbers.
 */
namespace Oxnyl.Client;

/// <summary>The rewards for shooting arrows.</summary>
[Table(7)]
public sealed class Config_ShootArrow : ConfigRow<Config_ShootArrow>
{
    public int ID;
    public string Name;
    [IdOf<Config_Props>] public int ItemID;
    /// <summary>
    /// One item with its count, unlike the array of units in Config_ShareReward.
    /// </summary>
    public ClassReward Reward;
    public ClassRewardRange RewardRange;

    public sealed class ClassReward
    {
        [IdOf<Config_Props>] public int ItemId;
        public int ItemNum;
    }

    public sealed class ClassRewardRange
    {
        public int Lower, Upper;
    }
}

/*
 * Describes a reward for sharing, with its limits, its conditions and a list of items.
 */
namespace Oxnyl.Client;

/// <summary>The rewards for sharing the game.</summary>
[Table(3)]
public sealed class Config_ShareReward : ConfigRow<Config_ShareReward>
{
    public int ID;
    public string ShareDesc;
    public int DailyReceive, MaxReceive, NeedVip;
    /// <summary>
    /// Independent flags, so one row can set several conditions at once.
    /// </summary>
    public bool NeedExchange, NeedDrawLottery, NeedExchangeEnvelope, NeedLogin;
    public int NeedConsumptionGold;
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

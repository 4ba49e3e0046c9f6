namespace Oxnyl.Client;

/// <summary>Cards that bring a reward every day.</summary>
[Table(2)]
public sealed class Config_CardReward : ConfigRow<Config_CardReward>
{
    public int ID;
    public string CardName, CardDesc;
    [IdOf<Config_Recharge>] public int RechargeId;
    public int Reward;
}

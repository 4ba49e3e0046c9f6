namespace Oxnyl.Client;

/// <summary>The rewards for time in the game.</summary>
[Table(5)]
public sealed class Config_OnlineReward : ConfigRow<Config_OnlineReward>
{
    public int ID;
    public string OnlineDesc;
    public int OnlineTime, Reward;
}

namespace Oxnyl.Client;

/// <summary>The rewards for signing in, day by day.</summary>
[Table(8)]
public sealed class Config_NewSign : ConfigRow<Config_NewSign>
{
    public int ID, DayCount, SignReward, ContinuousReward;
}

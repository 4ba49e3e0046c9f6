namespace Oxnyl.Client;

/// <summary>The rewards of the first seven days.</summary>
[Table(6)]
public sealed class Config_SevenDaysRewards : ConfigRow<Config_SevenDaysRewards>
{
    public int ID, DayCount, Reward;
}

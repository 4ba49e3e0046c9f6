namespace Oxnyl.Client;

/// <summary>What a player can reach once in his life.</summary>
[Table(16)]
public sealed class Config_Achievement : ConfigRow<Config_Achievement>
{
    public string Name, Des;
    public GoalKind Goal;
    public int Amount;
    [IdOf<Config_Title>] public int Title;
}

/// <summary>What the servers count of a player's doings.</summary>
public enum GoalKind
{
    None, Shots, GoldSpent, Catches, BossCatches, GoldWon, Levels, ItemsUsed, Purchases, Kills, Adventures, Tasks, SignIns, TrialLevels, Envelopes,
}

namespace Oxnyl.Client;

/// <summary>The bets that the rooms take.</summary>
[Table(42)]
public sealed class Config_Multiple : ConfigRow<Config_Multiple>
{
    /// <summary>The room's.</summary>
    [IdOf<Config_CopyType>] public int ID;
    public int Multiple, NextMultiple, LastMultiple;
}

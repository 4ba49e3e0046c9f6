namespace Oxnyl.Client;

/// <summary>The bets, each with its neighbours.</summary>
[Table(42)]
public sealed class Config_Multiple : ConfigRow<Config_Multiple>
{
    public int ID, Multiple, NextMultiple, LastMultiple;
}

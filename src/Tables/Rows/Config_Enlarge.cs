namespace Oxnyl.Client;

/// <summary>Factors by which areas grow.</summary>
[Table(7)]
public sealed class Config_Enlarge : ConfigRow<Config_Enlarge>
{
    public int ID;
    public string Des;
    public int Value;
}

namespace Oxnyl.Client;

/// <summary>What a player can wear beside his name.</summary>
[Table(8)]
public sealed class Config_Title : ConfigRow<Config_Title>
{
    public string Name, Des;

    /// <summary>How long it lasts; 0 for ever.</summary>
    public int Days;
}

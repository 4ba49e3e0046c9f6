namespace Oxnyl.Client;

/// <summary>Parts of which names are made up.</summary>
[Table(476)]
public sealed class Config_PlayerName : ConfigRow<Config_PlayerName>
{
    public int ID;
    public string FirstName, MaleName, FemaleName;
}

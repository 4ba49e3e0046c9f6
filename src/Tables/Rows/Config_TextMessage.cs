namespace Oxnyl.Client;

/// <summary>Longer texts for the views.</summary>
[Table(1)]
public sealed class Config_TextMessage : ConfigRow<Config_TextMessage>
{
    public int ID;
    public string ChsMessage;
}

namespace Oxnyl.Client;

/// <summary>Words that chat hides.</summary>
[Table(4037)]
public sealed class Config_SensitiveWords : ConfigRow<Config_SensitiveWords>
{
    public int ID;
}

namespace Oxnyl.Client;

/// <summary>The level of detail for each graphics device.</summary>
[Table(72)]
public sealed class Config_PhoneLevel : ConfigRow<Config_PhoneLevel>
{
    public int ID;
    public string GpuType;
    public int ShowLevel, Low, Middle, High, VeryHigh;
}

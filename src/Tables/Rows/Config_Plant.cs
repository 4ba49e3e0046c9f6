namespace Oxnyl.Client;

/// <summary>What grows in the planters of a home.</summary>
[Table(4)]
public sealed class Config_Plant : ConfigRow<Config_Plant>
{
    public string Name;
    [PathOf(PathKind.Template)] public string Template;
    public int Price, Seconds;
    [IdOf<Config_Props>] public int Crop;
    public int CropCount;
}

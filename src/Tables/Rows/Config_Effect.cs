namespace Oxnyl.Client;

/// <summary>Everything that the effect pool hands out. The ids end in 016.</summary>
[Table(245)]
public sealed class Config_Effect : ConfigRow<Config_Effect>
{
    public int ID;
    public string EffectName;
    [PathOf(PathKind.Template)] public string Path;
}

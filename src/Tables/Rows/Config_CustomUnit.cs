namespace Oxnyl.Client;

/// <summary>What players build their own scenes of.</summary>
[Table(10)]
public sealed class Config_CustomUnit : ConfigRow<Config_CustomUnit>
{
    public string Name;
    public CustomUnitType Type;
    [PathOf(PathKind.Template)] public string Template;
    public float Radius;

    /// <summary>The score counts once for each step of quality.</summary>
    public int Score, Space, Price;

    /// <summary>Everybody has it from the start.</summary>
    public bool IsFirst;
}

public enum CustomUnitType
{
    None,
    Fish,
    Treasure,

    /// <summary>The final unit: a scene has one, and it is caught last.</summary>
    Guardian,
    Scenery,
}

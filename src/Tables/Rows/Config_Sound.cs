namespace Oxnyl.Client;

/// <summary>Sounds and music. The ids end in 017.</summary>
[Table(134)]
public sealed class Config_Sound : ConfigRow<Config_Sound>
{
    public int ID;
    [PathOf(PathKind.Sound)] public string Path;

    /// <summary>Looped sounds follow the switch for music, all others that for sounds.</summary>
    public bool IsLoop;
    public float AudioVolume;
    public bool IsBgm;

    /// <summary>One of those that are chosen from when something dies.</summary>
    public bool IsDeath;
}

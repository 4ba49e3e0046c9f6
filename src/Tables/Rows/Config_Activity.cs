namespace Oxnyl.Client;

/// <summary>What earns activeness, anew each day.</summary>
[Table(8)]
public sealed class Config_Activity : ConfigRow<Config_Activity>
{
    public string Name, Des;
    [PathOf(PathKind.Picture)] public string ImagePath;
    public GoalKind Goal;
    public int Amount, Activeness;

    /// <summary>The room where beginning it leads, or the view.</summary>
    [IdOf<Config_CopyType>] public int Copy;
    [IdOf<Config_UI>] public int View;
}

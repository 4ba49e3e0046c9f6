namespace Oxnyl.Client;

/// <summary>The texts of the game in both languages, and the settings that come with its content.</summary>
[Table(305)]
public sealed class Config_Dict : ConfigRow<Config_Dict>
{
    public int ID;
    [Unique] public string Key;
    public string Chs, Eng;

    /// <summary>An error's text is shown to the player only when set.</summary>
    public bool IsShow;

    /// <summary>This error ends the login with a prompt.</summary>
    public bool LoginAbort;
}

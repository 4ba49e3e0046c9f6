namespace Oxnyl.Engine;

/// <summary>The running program as the game sees it: its folders, its settings, its end.</summary>
public sealed class Application
{
    /// <param name="dataFolder">Read-only files that came with the program.</param>
    /// <param name="userFolder">The player's own files; they are made when needed.</param>
    /// <param name="keyFolder">Where the key of protected values lies, apart from them.</param>
    public Application(string dataFolder, string userFolder, string keyFolder)
    {
        DataFolder = dataFolder;
        UserFolder = userFolder;
        Preferences = new Preferences(Path.Combine(userFolder, "preferences.json"));
        Protected = new ProtectedStore(userFolder, keyFolder);
    }

    /// <summary>With the data beside the program and a new temporary user folder: for tests.</summary>
    public Application()
        : this(Path.Combine(AppContext.BaseDirectory, "Data"), TemporaryFolder(), TemporaryFolder()) { }

    /// <summary>Frames a second at most.</summary>
    public int FrameCap { get; set; } = 60;

    public string DataFolder { get; }

    public string UserFolder { get; }

    public Preferences Preferences { get; }

    /// <summary>For credentials: what lies here is enciphered.</summary>
    public ProtectedStore Protected { get; }

    public bool IsQuitting { get; private set; }

    public int Vibrations { get; private set; }

    /// <summary>What shows web pages: the player's browser.</summary>
    public Action<Uri> PageOpener { get; set; } = Browser.Open;

    /// <summary>Shows a web page outside of the game. Only http and https addresses are: others could start programs.</summary>
    public void OpenWebPage(string address)
    {
        if (WebRequest.IsWebAddress(address))
            PageOpener(new Uri(address));
        else
            Log.Error("A page was not opened: its address is not an http or https address");
    }

    /// <summary>A desktop has nothing to shake, so it only counts.</summary>
    public void Vibrate() => Vibrations++;

    /// <summary>Ends the program after this frame.</summary>
    public void Quit() => IsQuitting = true;

    static string TemporaryFolder() => Path.Combine(Path.GetTempPath(), "oxnyl", Path.GetRandomFileName());
}

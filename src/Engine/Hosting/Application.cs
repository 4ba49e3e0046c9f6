namespace Oxnyl.Engine;

/// <summary>The running program as the game sees it.</summary>
public sealed class Application
{
    /// <summary>Frames a second at most.</summary>
    public int FrameCap { get; set; } = 60;

    /// <summary>Read-only files that came with the program.</summary>
    public string DataFolder { get; init; } = AppContext.BaseDirectory;

    /// <summary>The player's own files.</summary>
    public string UserFolder { get; init; } = "";

    public bool IsQuitting { get; private set; }

    /// <summary>Ends the program after this frame.</summary>
    public void Quit() => IsQuitting = true;
}

namespace Oxnyl.Server;

/// <summary>What a local server is started with. The ids are rows of the sample tables.</summary>
public sealed record ServerOptions
{
    /// <summary>Where clients log in; 0 for any free port.</summary>
    public int LoginPort { get; init; }

    /// <summary>The game's data, whose tables the server reads too.</summary>
    public string DataFolder { get; init; } = Path.Combine(AppContext.BaseDirectory, "Data");

    /// <summary>Makes chance repeat itself.</summary>
    public int? Seed { get; init; }

    /// <summary>The clock stands at this time, and moves only when it is hurried.</summary>
    public DateTimeOffset? StoppedAt { get; init; }

    /// <summary>The scene that a player enters after the login.</summary>
    public int LobbyScene { get; init; } = 1001;

    /// <summary>What a new visitor plays.</summary>
    public int RoleType { get; init; } = 1011;

    /// <summary>What a new visitor owns.</summary>
    public long FirstGold { get; init; } = 20_000;

    public long FirstGems { get; init; } = 50;

    /// <summary>New visitors count as having finished the guide, and all functions are open to them.</summary>
    public bool SkipsGuide { get; init; }

    /// <summary>The devices whose visitors may give orders by chat.</summary>
    public IReadOnlyCollection<string> GameMasters { get; init; } = [];

    /// <summary>The gift codes with their rows of the rewards. They stand here because every player can read the tables.</summary>
    public IReadOnlyDictionary<string, int> GiftCodes { get; init; } = new Dictionary<string, int> { ["AHOY"] = 300001 };

    /// <summary>What the services over HTTP tell.</summary>
    public WebOptions Web { get; init; } = new();

    /// <summary>How often the server asks each client for a sign of life.</summary>
    public TimeSpan TickInterval { get; init; } = TimeSpan.FromSeconds(5);

    /// <summary>How long a client may stay silent, whether it has logged in or not.</summary>
    public TimeSpan SilenceLimit { get; init; } = TimeSpan.FromSeconds(60);

    /// <summary>Told what happens, line by line, from any thread.</summary>
    public Action<string> Log { get; init; } = _ => { };
}

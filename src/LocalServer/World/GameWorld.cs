using System.Reflection;

namespace Oxnyl.Server;

/// <summary>Everything that the server knows, in memory. One thread at a time: hold <see cref="Sync"/>.</summary>
public sealed class GameWorld
{
    /// <summary>Far above the guids of roles and monsters.</summary>
    const long FirstGuid = 100_000_000_000;

    static readonly Type[] _featureTypes = [.. typeof(Feature).Assembly.GetTypes()
        .Where(type => type.IsSubclassOf(typeof(Feature)) && !type.IsAbstract).OrderBy(type => type.Name, StringComparer.Ordinal)];

    readonly OrderedDictionary<Type, Feature?> _features = [];
    DateTimeOffset _lastTick;
    int _day;
    long _lastGuid = FirstGuid;

    internal GameWorld(ServerOptions options)
    {
        Options = options;
        Clock = new Clock(options.StoppedAt);
        (_lastTick, _day) = (Clock.Now, Clock.Day);
        Chance = options.Seed is { } seed ? new Random(seed) : new Random();
        Tables = new Tables(options.DataFolder);
        Roles = new Roles(this);
        Rooms = new Rooms(this);
        Belongings = new Belongings(this);
        Base = new BaseService(this);
        Cell = new CellService(this);
        foreach (var type in _featureTypes)
            Feature(type);
    }

    /// <summary>Raised ten times a second, with the time since the last.</summary>
    public event Action<TimeSpan>? Ticked;

    /// <summary>The clock has passed midnight, once or more.</summary>
    public event Action? DayChanged;

    public event Action<Role, Deed>? Done;

    public Lock Sync { get; } = new();

    public ServerOptions Options { get; }

    public Clock Clock { get; }

    /// <summary>Decides all that is left to chance.</summary>
    public Random Chance { get; }

    public Tables Tables { get; }

    public Roles Roles { get; }

    public Rooms Rooms { get; }

    public Belongings Belongings { get; }

    public BaseService Base { get; }

    public CellService Cell { get; }

    public IEnumerable<Feature> Features => _features.Values.OfType<Feature>();

    /// <summary>The one instance of a feature, for another that builds on it.</summary>
    public T Feature<T>() where T : Feature => (T)Feature(typeof(T));

    /// <summary>An id for a mail, an item, a team or whatever else needs one.</summary>
    public long NewGuid() => ++_lastGuid;

    /// <summary>Tells the features that count what roles do.</summary>
    public void Report(Role role, Deed deed) => Done?.Invoke(role, deed);

    /// <summary>Lets time pass at once, tick by tick.</summary>
    /// <param name="step">Longer ticks, to get over days.</param>
    public void Hurry(TimeSpan time, TimeSpan? step = null)
    {
        for (var tick = step ?? LocalServer.TickTime; time > TimeSpan.Zero; time -= tick)
        {
            lock (Sync)
            {
                Clock.Advance(time < tick ? time : tick);
                Tick();
            }
        }
    }

    internal void Tick()
    {
        // Nobody has played while the machine slept, and no fish has swum.
        _lastTick += Clock.CatchUp();
        var time = Clock.Now - _lastTick;
        if (time <= TimeSpan.Zero)
            return;
        _lastTick += time;
        if (_day != (_day = Clock.Day))
            DayChanged?.Invoke();
        Clock.CallDue();
        Ticked?.Invoke(time);
    }

    Feature Feature(Type type)
    {
        if (_features.TryGetValue(type, out var known))
            return known ?? throw new InvalidOperationException($"{type.Name} is needed by a feature that it needs itself to be made: ask for it later");
        _features[type] = null;
        return _features[type] = (Feature)Activator.CreateInstance(type, BindingFlags.Public | BindingFlags.Instance | BindingFlags.DoNotWrapExceptions, null, [this], null)!;
    }
}

using Oxnyl.Client;

namespace Oxnyl.Server;

/// <summary>One play of a custom scene, as that was when the player entered. A unit's target id is its place in the list, from 1.</summary>
public sealed class Hunt
{
    public List<CustomUnit> Units { get; } = [];

    public HashSet<CustomUnit> Caught { get; } = [];

    public bool IsRace { get; private set; }

    public bool IsTrial { get; private set; }

    /// <summary>Of a race, once it has begun.</summary>
    public DateTimeOffset? EndsAt { get; set; }

    public IEnumerable<CustomUnit> Left => Units.Where(unit => unit.Row.Type != CustomUnitType.Scenery && !Caught.Contains(unit));

    public void Begin(CustomScene scene, bool isTrial)
    {
        (IsRace, IsTrial) = (scene.Mode == CustomScene.Race, isTrial);
        Units.AddRange(scene.Units.Select(unit =>
            new CustomUnit { Guid = unit.Guid, Row = unit.Row, Quality = unit.Quality, At = unit.At, Angle = unit.Angle }));
    }
}

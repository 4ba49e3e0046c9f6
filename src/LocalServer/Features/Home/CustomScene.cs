/*
 * Holds one custom scene, built by a role or official, and writes the two messages that show it.
 * Score, space, guardian and end are worked out from the units, the owner and the dates at each
 * reading, so a change of units needs no bookkeeping here. Record describes the scene to its
 * owner, and Offer adds what a visitor's list needs.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>A scene that somebody has built.</summary>
/// <param name="owner">None for an official one.</param>
public sealed class CustomScene(Role? owner, int id)
{
    /// <summary>The modes: at leisure, or against the clock.</summary>
    public const int Stroll = 1, Race = 2;

    public Role? Owner { get; } = owner;

    public int Id { get; } = id;

    public string Description { get; set; } = "";

    public int Mode { get; set; } = Stroll;

    public List<CustomUnit> Units { get; } = [];

    public DateTimeOffset PublishedAt { get; set; }

    /// <summary>
    /// The default value means withdrawn, and it lies far in the past.
    /// </summary>
    public DateTimeOffset PublishedUntil { get; set; }

    public int Entries { get; set; }

    public int Score => Units.Sum(unit => unit.Score);

    public int Space => Units.Sum(unit => unit.Row.Space);

    /// <summary>
    /// Null while none stands; CustomScenes neither publishes nor opens a scene without one.
    /// </summary>
    public CustomUnit? Guardian => Units.Find(unit => unit.Row.Type == CustomUnitType.Guardian);

    /// <summary>In seconds since 1970; 0 for one that stays.</summary>
    public int End => Owner == null ? 0 : (int)PublishedUntil.ToUnixTimeSeconds();

    /// <summary>
    /// Units with spaces 2 and 3 of one type and 4 of another give 5 and 4; a type without units is
    /// left out.
    /// </summary>
    public IEnumerable<PbCustomSceneUnitPartSpace> SpaceByType => Units.GroupBy(unit => unit.Row.Type)
        .Select(type => new PbCustomSceneUnitPartSpace { UnitType = (int)type.Key, PartSpace = type.Sum(unit => unit.Row.Space) });

    /// <summary>
    /// Publication runs out by the clock alone, with nothing to clear. At the very moment of the
    /// end it is already over.
    /// </summary>
    public bool IsPublished(Clock clock) => PublishedUntil > clock.Now;

    public PbCustomSceneInfo Record() => new()
    {
        SceneId = Id,
        Desc = Description,
        Score = Score,
        Space = Space,
        SceneMode = Mode,
        FinalUnitId = Guardian?.Row.UID ?? 0,
        FinalUnitQlty = Guardian?.Quality ?? 0,
    };

    public PbCustomSceneViewInfo Offer() => new()
    {
        SceneId = Id,
        SceneOwner = Owner?.Guid ?? 0,
        OwnerNick = Owner?.Name ?? "",
        Desc = Description,
        SceneMode = Mode,
        Score = Score,
        Space = Space,
        FinalUnitId = Guardian?.Row.UID ?? 0,
        FinalUnitQlty = Guardian?.Quality ?? 0,
        PublishEndSecs = End,
        EnterCount = Entries,
        IsSysScene = Owner == null,
    };
}

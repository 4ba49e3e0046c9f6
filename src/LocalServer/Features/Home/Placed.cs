using System.Numerics;
using Oxnyl.Client;

namespace Oxnyl.Server;

/// <summary>Something that stands on a plot: furniture, or a unit of a custom scene.</summary>
public abstract class Placed
{
    /// <summary>From how far beyond its rim a player reaches it.</summary>
    const float Reach = 2;

    public required long Guid { get; init; }

    public int ClientIndex { get; init; }

    public Vector2 At { get; set; }

    /// <summary>In degrees; what is no number counts as 0.</summary>
    public float Angle { get; set => field = float.IsFinite(value) ? value % 360 : 0; }

    public abstract float Radius { get; }

    public static bool Reaches(Role role, Vector2 at, float radius) => Vector2.Distance(role.Place, at) <= radius + Reach;

    /// <summary>Why nothing of this size can stand there among the others, or none.</summary>
    public static Enum? Refusal(Vector2 at, float radius, IEnumerable<Placed> others) =>
        !Plot.Holds(at, radius) ? HomeError.OffPlot
        : others.Any(other => Plot.Clash(at, radius, other.At, other.Radius)) ? HomeError.NoRoomThere
        : null;
}

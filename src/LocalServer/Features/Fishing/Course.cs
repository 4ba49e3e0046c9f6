using System.Numerics;

namespace Oxnyl.Server;

/// <summary>A stretch of a course, over which the heading changes evenly by so many degrees; above zero to the right.</summary>
public readonly record struct Leg(float Length, float Turn = 0)
{
    public static Leg Arc(float radius, float turn) => new(radius * float.DegreesToRadians(MathF.Abs(turn)), turn);
}

/// <summary>
/// The way of a fish: from a point of the ground (x, z), with a heading in degrees (0 along z, 90 along x), through its legs and then straight on.
/// </summary>
public sealed record Course(Vector2 Start, float Heading, params Leg[] Legs)
{
    public float Length => Legs.Sum(leg => leg.Length);

    public static Vector2 Direction(float heading) => new(MathF.Sin(float.DegreesToRadians(heading)), MathF.Cos(float.DegreesToRadians(heading)));

    public static float HeadingOf(Vector2 way) => float.RadiansToDegrees(MathF.Atan2(way.X, way.Y));

    public float HeadingAfter(float distance)
    {
        float heading = Heading;
        foreach (var leg in Legs)
        {
            if (distance < leg.Length)
                return heading + leg.Turn * distance / leg.Length;
            (heading, distance) = (heading + leg.Turn, distance - leg.Length);
        }
        return heading;
    }

    /// <summary>The course of one who swims so far to the right and behind, and turns where the first one did.</summary>
    public Course Following(float aside, float behind)
    {
        var start = Start + Direction(Heading + 90) * aside - Direction(Heading) * behind;
        return behind > 0 ? new Course(start, Heading, [new Leg(behind), .. Legs]) : this with { Start = start };
    }

    /// <summary>Where one who has come so far, and is at this place, will be after each of the next steps.</summary>
    public Vector2[] Ahead(Vector2 place, float distance, float step, int steps)
    {
        var places = new Vector2[steps];
        for (int i = 0; i < steps; i++)
            places[i] = place += Direction(HeadingAfter(distance + (i + 0.5f) * step)) * step;
        return places;
    }
}

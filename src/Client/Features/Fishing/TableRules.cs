using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The sums of the fishing table. Lengths are world units of the interface, 100 points of the canvas each.</summary>
public static class TableRules
{
    public const int Seats = 4;

    /// <summary>Seconds from a coin's appearing to its arrival at the gun.</summary>
    public const float FlightTime = 1.8f;

    /// <summary>Where a seat of the servers is shown. Seen from the far side, each changes places with the one diagonally across.</summary>
    public static int ShownSeat(int seat, bool isMirrored) => isMirrored && seat is >= 0 and < Seats ? Seats - 1 - seat : seat;

    /// <summary>Where a gun points for a place seen from its pivot: never below the horizontal. Straight behind it, it stays as it is.</summary>
    public static Vector2 Aim(Vector2 offset, Vector2 present)
    {
        offset.Y = Math.Max(0, offset.Y);
        return offset.LengthSquared() < 1e-6f ? present : Vector2.Normalize(offset);
    }

    /// <summary>A bullet's direction after it has turned for some seconds towards a place seen from it.</summary>
    public static Vector2 Home(Vector2 direction, Vector2 offset, float seconds)
    {
        if (offset == Vector2.Zero)
            return direction;
        var turned = Vector2.Lerp(direction, Vector2.Normalize(offset), Math.Min(1, seconds * 8));
        return turned == Vector2.Zero ? direction : Vector2.Normalize(turned);
    }

    /// <summary>Whether a straight way comes this near to a point.</summary>
    public static bool Passes(Vector2 from, Vector2 to, Vector2 point, float reach)
    {
        var way = to - from;
        float share = way == Vector2.Zero ? 0 : Math.Clamp(Vector2.Dot(point - from, way) / way.LengthSquared(), 0, 1);
        return Vector2.Distance(from + way * share, point) <= reach;
    }

    /// <summary>The coins that fly for a fish. The very largest have a show of their own instead.</summary>
    public static int CoinCount(int maxMultiple) => maxMultiple switch
    {
        < 6 => 3,
        < 11 => 5,
        < 61 => 8,
        <= 100 => Random.Shared.Next(11, 15),
        <= 600 => 15,
        _ => 2,
    };

    /// <summary>Where a coin is after some seconds: it hops, rises, bounces, and jumps to its owner.</summary>
    /// <param name="up">1 for a near seat, -1 for a far one.</param>
    public static Vector2 Flight(Vector2 from, Vector2 to, int up, float time)
    {
        const float Hop = 1.2f;
        return time switch
        {
            < 0.5f => Jump(from, from, Hop, time / 0.5f),
            < 0.9f => from + Vector2.UnitY * Hop * Easing.At(Ease.OutSine, (time - 0.5f) / 0.4f),
            < 1.3f => from + Vector2.UnitY * Hop * (1 - Easing.At(Ease.OutBounce, (time - 0.9f) / 0.4f)),
            _ => Jump(from, to, up * 2, Math.Min(1, (time - 1.3f) / 0.5f)),
        };
    }

    static Vector2 Jump(Vector2 from, Vector2 to, float height, float share) =>
        Vector2.Lerp(from, to, share) + Vector2.UnitY * (4 * height * share * (1 - share));
}

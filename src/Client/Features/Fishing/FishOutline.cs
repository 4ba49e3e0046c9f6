using System.Numerics;

namespace Oxnyl.Client;

/// <summary>What a shot can hit of a fish: its four anchors as they are seen, in the plane of the interface.</summary>
public readonly record struct FishOutline(Vector2 Forward, Vector2 Top, Vector2 Back, Vector2 Bottom)
{
    /// <summary>By the even-odd rule. A corner at the point's own height counts as lying below it.</summary>
    public bool PolygonIsContainPoint(Vector2 point) =>
        PassesRightOf(point, Forward, Top) ^ PassesRightOf(point, Top, Back) ^ PassesRightOf(point, Back, Bottom) ^ PassesRightOf(point, Bottom, Forward);

    /// <summary>Whether any point of a straight way lies in it. In one slow frame a bullet flies farther than a small fish is wide.</summary>
    public bool Touches(Vector2 from, Vector2 to) =>
        PolygonIsContainPoint(to)
        || Cross(from, to, Forward, Top) || Cross(from, to, Top, Back) || Cross(from, to, Back, Bottom) || Cross(from, to, Bottom, Forward);

    static bool PassesRightOf(Vector2 point, Vector2 a, Vector2 b) =>
        a.Y <= point.Y != b.Y <= point.Y && point.X < a.X + (b.X - a.X) * (point.Y - a.Y) / (b.Y - a.Y);

    static bool Cross(Vector2 from, Vector2 to, Vector2 a, Vector2 b) =>
        Side(from, to, a) > 0 != Side(from, to, b) > 0 && Side(a, b, from) > 0 != Side(a, b, to) > 0;

    static float Side(Vector2 from, Vector2 to, Vector2 point) => (to.X - from.X) * (point.Y - from.Y) - (to.Y - from.Y) * (point.X - from.X);
}

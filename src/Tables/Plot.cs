using System.Numerics;

namespace Oxnyl.Client;

/// <summary>
/// The ground of a home or a custom scene, seen from above. The server decides by it, and the client foretells that while a piece is carried.
/// </summary>
public static class Plot
{
    public const float HalfWidth = 7.5f, HalfDepth = 4;

    /// <summary>Pieces are round but for their corners, so they may come a little closer than their radii say.</summary>
    const float Closeness = 0.9f;

    /// <summary>False too for what is no number.</summary>
    public static bool Holds(Vector2 at, float radius) => Math.Abs(at.X) <= HalfWidth - radius + 0.01f && Math.Abs(at.Y) <= HalfDepth - radius + 0.01f;

    public static Vector2 Nearest(Vector2 at, float radius) =>
        Vector2.Clamp(at, new Vector2(radius - HalfWidth, radius - HalfDepth), new Vector2(HalfWidth - radius, HalfDepth - radius));

    public static bool Clash(Vector2 one, float oneRadius, Vector2 other, float otherRadius) =>
        Vector2.Distance(one, other) < (oneRadius + otherRadius) * Closeness;
}

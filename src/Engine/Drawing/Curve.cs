/*
 * Lays a centripetal Catmull-Rom curve through the points and spaces samples along it by length.
 * Sample traces each stretch in 16 fine steps through Between, sums their lengths, then walks that
 * table once to interpolate the results.
 */
using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>A smooth line through points, without the loops that unevenly spaced points would make.</summary>
static class Curve
{
    /// <summary>Points at even steps of the line from the first to the last of <paramref name="points"/>.</summary>
    public static Vector4[] Sample(IReadOnlyList<Vector4> points, int count, Vector4? before = null, Vector4? after = null)
    {
        // A missing neighbour is the next point mirrored at the end, so 0 followed by 3 gets -3;
        // this takes at least two points.
        Vector4 first = before ?? points[0] * 2 - points[1], last = after ?? points[^1] * 2 - points[^2];
        const int Steps = 16;
        var fine = new List<Vector4> { points[0] };
        for (int i = 0; i < points.Count - 1; i++)
        {
            var a = i == 0 ? first : points[i - 1];
            var d = i == points.Count - 2 ? last : points[i + 2];
            for (int step = 1; step <= Steps; step++)
                fine.Add(Between(a, points[i], points[i + 1], d, step / (float)Steps));
        }
        var lengths = new float[fine.Count];
        for (int i = 1; i < fine.Count; i++)
            lengths[i] = lengths[i - 1] + Vector4.Distance(fine[i - 1], fine[i]);
        var result = new Vector4[count];
        for (int i = 0, at = 0; i < count; i++)
        {
            float length = lengths[^1] * i / (count - 1);
            // The wanted length only grows with i, so the walk never turns back; it stops early
            // enough that at + 1 exists.
            while (at < fine.Count - 2 && lengths[at + 1] < length)
                at++;
            float span = lengths[at + 1] - lengths[at];
            result[i] = Vector4.Lerp(fine[at], fine[at + 1], span > 0 ? Math.Clamp((length - lengths[at]) / span, 0, 1) : 0);
        }
        return result;
    }

    static Vector4 Between(Vector4 a, Vector4 b, Vector4 c, Vector4 d, float t)
    {
        // Roots of the distances, 2 for points 4 apart; the floor keeps coinciding points from
        // dividing by zero.
        float ab = Gap(a, b), bc = Gap(b, c), cd = Gap(c, d);
        var start = (b - a) / ab - (c - a) / (ab + bc) + (c - b) / bc;
        var end = (c - b) / bc - (d - b) / (bc + cd) + (d - c) / cd;
        // Turns slopes per gap into slopes per t, which runs from 0 at b to 1 at c.
        start *= bc;
        end *= bc;
        float t2 = t * t, t3 = t2 * t;
        return (2 * t3 - 3 * t2 + 1) * b + (t3 - 2 * t2 + t) * start + (3 * t2 - 2 * t3) * c + (t3 - t2) * end;

        static float Gap(Vector4 from, Vector4 to) => MathF.Max(1e-4f, MathF.Sqrt(Vector4.Distance(from, to)));
    }
}

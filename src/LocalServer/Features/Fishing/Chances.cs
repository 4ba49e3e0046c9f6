/*
 * Extends Random with a float from a span, a random sign and a weighted pick.
 */
namespace Oxnyl.Server;

static class Chances
{
    public static float Between(this Random chance, float least, float most) => least + (most - least) * chance.NextSingle();

    /// <summary>1 or -1.</summary>
    public static int Side(this Random chance) => chance.Next(2) * 2 - 1;

    public static T Weighted<T>(this Random chance, IReadOnlyList<T> all, Func<T, double> weight)
    {
        double left = chance.NextDouble() * all.Sum(weight);
        // Weights 1 and 0.25, draw 1.1: 0.1 is left, then -0.15, so the second wins. Rounding
        // leftovers go to the last.
        return all.FirstOrDefault(one => (left -= weight(one)) < 0) ?? all[^1];
    }
}

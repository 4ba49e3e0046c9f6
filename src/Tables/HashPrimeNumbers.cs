/*
 * Picks bucket counts for a growing map by scanning a table, with trial division of odd numbers
 * only for sizes beyond it.
 */
namespace Oxnyl.Client;

/// <summary>Bucket counts for <see cref="Map{TKey, TValue}"/>.</summary>
public static class HashPrimeNumbers
{
    static readonly int[] primeTbl =
    [
        11, 19, 37, 73, 109, 163, 251, 367, 557, 823, 1237, 1861, 2777, 4177, 6247, 9371, 14057, 21089, 31627, 47431, 71143, 106721, 160073, 240101, 360163,
        540217, 810343, 1215497, 1823231, 2734867, 4102283, 6153409, 9230113, 13845163,
    ];

    /// <summary>The first prime of the table from <paramref name="x"/> on; beyond the table one close to it.</summary>
    public static int ToPrime(int x)
    {
        // Needs the table ascending: a map of 12 buckets asks for 25 and gets 37.
        foreach (int prime in primeTbl)
        {
            if (x <= prime)
                return prime;
        }
        return CalcPrime(x);
    }

    public static int CalcPrime(int x)
    {
        // Clearing the low bit and subtracting one makes the start odd, and steps of two keep it
        // so.
        for (int candidate = (x & ~1) - 1; candidate < int.MaxValue; candidate += 2)
        {
            if (TestPrime(candidate))
                return candidate;
        }
        return x;
    }

    public static bool TestPrime(int x)
    {
        if ((x & 1) == 0)
            return x == 2;
        // A composite number has a factor no larger than its root.
        int last = (int)Math.Sqrt(x);
        for (int n = 3; n <= last; n += 2)
        {
            if (x % n == 0)
                return false;
        }
        return true;
    }
}

/*
 * Holds a capped history in memory, which Add fills and All and Page read.
 */
namespace Oxnyl.Server;

/// <summary>What has happened, the newest first. Old records are forgotten.</summary>
sealed class Records<T>
{
    const int Kept = 200, MostOnPage = 50;

    readonly List<T> _all = [];

    public IReadOnlyList<T> All => _all;

    public void Add(T record)
    {
        _all.Insert(0, record);
        if (_all.Count > Kept)
            _all.RemoveAt(Kept);
    }

    /// <summary>
    /// The filter runs first, so start counts wanted records only; asking for 80 gives 50 at most.
    /// </summary>
    public IEnumerable<T> Page(int start, int count, Func<T, bool>? isWanted = null) =>
        _all.Where(isWanted ?? (_ => true)).Skip(start).Take(Math.Min(count, MostOnPage));
}

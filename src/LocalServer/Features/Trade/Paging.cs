namespace Oxnyl.Server;

/// <summary>The pages of the markets count from 0.</summary>
static class Paging
{
    const int Size = 12;

    /// <summary>The last page stands in for one that is not there any more.</summary>
    public static (List<T> Entries, int Index, int Pages) Page<T>(this IEnumerable<T> entries, int index)
    {
        var all = entries.ToList();
        int pages = Math.Max(1, (all.Count + Size - 1) / Size);
        index = Math.Clamp(index, 0, pages - 1);
        return ([.. all.Skip(index * Size).Take(Size)], index, pages);
    }
}

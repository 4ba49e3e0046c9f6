namespace Oxnyl.Client;

/// <summary>A scratch list: taken with <see cref="Alloc"/>, given back with <see cref="Dispose"/>. It keeps the storage it grew to.</summary>
public sealed class TempList<T> : List<T>, IDisposable
{
    static readonly Stack<TempList<T>> cache = new();

    /// <summary>An empty list, the one given back last if there is any.</summary>
    public static TempList<T> Alloc() => cache.TryPop(out var list) ? list : [];

    public void Dispose()
    {
        Clear();
        cache.Push(this);
    }
}

using System.Collections.Concurrent;

namespace Oxnyl.Engine;

/// <summary>Hands work from other threads to the main one, where it runs at the start of the next frame.</summary>
public static class MainThread
{
    static readonly ConcurrentQueue<Action> _posted = new();

    public static void Post(Action work) => _posted.Enqueue(work);

    internal static void RunPosted()
    {
        for (int left = _posted.Count; left > 0 && _posted.TryDequeue(out var work); left--)
        {
            try
            {
                work();
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }
    }

    internal static void Clear() => _posted.Clear();
}

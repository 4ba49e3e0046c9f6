using System.Diagnostics;

namespace Oxnyl.Server;

/// <summary>The one time that all rules of the server go by. Tests stop and hurry it.</summary>
/// <param name="stopped">The time at which it stands until it is hurried; none for a clock that runs.</param>
public sealed class Clock(DateTimeOffset? stopped)
{
    readonly DateTimeOffset _start = stopped ?? DateTimeOffset.UtcNow;
    readonly long _started = Stopwatch.GetTimestamp();
    readonly PriorityQueue<Action, (DateTimeOffset Time, long Turn)> _due = new();
    TimeSpan _hurried;
    long _turns;

    public DateTimeOffset Now => _start + _hurried + (stopped == null ? Stopwatch.GetElapsedTime(_started) : TimeSpan.Zero);

    /// <summary>Seconds since 1970, as the messages have it.</summary>
    public long Seconds => Now.ToUnixTimeSeconds();

    /// <summary>Days since 1970; one ends at midnight in Greenwich.</summary>
    public int Day => (int)(Seconds / 86_400);

    /// <summary>Calls back once, with the first tick after that time. Much may have changed by then: look first.</summary>
    public void After(TimeSpan time, Action call) => _due.Enqueue(call, (Now + time, _turns++));

    internal void Advance(TimeSpan time) => _hurried += time;

    /// <summary>Goes on by the time that the machine has slept, in which only its wall clock went on, and says how long that was.</summary>
    internal TimeSpan CatchUp()
    {
        var slept = stopped == null ? DateTimeOffset.UtcNow - Now : TimeSpan.Zero;
        if (slept < TimeSpan.FromMinutes(1))
            return TimeSpan.Zero;
        Advance(slept);
        return slept;
    }

    internal void CallDue()
    {
        var now = Now;
        for (long last = _turns; _due.TryPeek(out var call, out var due) && due.Time <= now && due.Turn < last;)
        {
            _due.Dequeue();
            call();
        }
    }
}

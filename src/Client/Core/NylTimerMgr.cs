using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// Calls back after a delay and then at intervals, for as long as the callback returns true. The first step runs inside the call that adds
/// the timer, so that one without a delay is called at once.
/// </summary>
public sealed class NylTimerMgr
{
    readonly Map<int, Timer> map = new(2000);
    readonly Queue<int> xTimers = new(2000);
    readonly Queue<Timer> pool = new(200);
    int count;

    /// <summary>Adds a timer with times in seconds; see <see cref="AddIntsTimer"/>.</summary>
    public int AddTimer(Func<bool>? callback, double delay, float interval, float duration) =>
        AddIntsTimer(callback, (long)(delay * 1000), Milliseconds(interval), Milliseconds(duration));

    /// <summary>Adds a timer that calls back once.</summary>
    public int After(double seconds, Action call) => AfterMilliseconds((long)(seconds * 1000), call);

    public int AfterMilliseconds(long delay, Action call) => Add(call, delay, 0, 0);

    /// <summary>A callback that ends its timer.</summary>
    public static Func<bool> Once(Action call) => () =>
    {
        call();
        return false;
    };

    /// <summary>
    /// Adds a timer with times in milliseconds. Without an interval it is called every frame; without a duration it has no end.
    /// </summary>
    /// <returns>The timer's id, or -1 when it has already ended.</returns>
    public int AddIntsTimer(Func<bool>? callback, long delay, long interval, long duration) => Add(callback, delay, interval, duration);

    public void RemoveTimer(int id)
    {
        if (!map.TryGetValue(id, out var timer))
            return;
        map.Remove(id);
        timer.action = null;
        pool.Enqueue(timer);
    }

    public void ModifyTimerDuration(int id, float seconds)
    {
        if (map.TryGetValue(id, out var timer))
            timer.duration += Milliseconds(seconds);
    }

    public void ModifyTimerInterval(int id, float seconds)
    {
        if (map.TryGetValue(id, out var timer))
            timer.interval = Milliseconds(seconds);
    }

    [ForOthers]
    public void ClearTimer()
    {
        map.Begin();
        while (map.Next())
            RemoveTimer(map.Key);
    }

    public void OnUpdate()
    {
        xTimers.Clear();
        map.Begin();
        while (map.Next())
            xTimers.Enqueue(map.Key);
        long frame = FrameTime();
        while (xTimers.TryDequeue(out int id))
        {
            if (map.TryGetValue(id, out var timer))
                Step(id, timer, frame);
        }
    }

    int Add(Delegate? callback, long delay, long interval, long duration)
    {
        if (callback == null)
            return -1;
        if (!pool.TryDequeue(out var timer))
            timer = new Timer();
        int id = ++count;
        timer.Start(callback, delay, interval, duration);
        map.Add(id, timer);
        Step(id, timer, FrameTime());
        return map.ContainsKey(id) ? id : -1;
    }

    void Step(int id, Timer timer, long frame)
    {
        if (timer.time >= timer.delay)
        {
            if (timer.time - timer.delay >= timer.interval * (timer.count - 1))
            {
                bool goesOn = Call(timer.action);
                // The callback may have removed its own timer, and a new one may have taken the record.
                if (!map.ContainsKey(id))
                    return;
                if (!goesOn)
                {
                    RemoveTimer(id);
                    return;
                }
                if (timer.interval > 0)
                    timer.count++;
            }
            if (timer.duration > 0 && timer.time > timer.duration)
            {
                RemoveTimer(id);
                return;
            }
        }
        timer.time += frame;
    }

    /// <summary>A callback without an answer is called once.</summary>
    static bool Call(Delegate? action)
    {
        try
        {
            (action as Action)?.Invoke();
            return action is Func<bool> step && step();
        }
        catch (Exception e)
        {
            Log.Exception(e);
            return false;
        }
    }

    /// <summary>Whole milliseconds. What a frame leaves over counts in a later one, or timers would run fast or slow.</summary>
    static long FrameTime()
    {
        var time = World.Current.Time;
        return (long)(Math.Round(time.Now * 1000) - Math.Round((time.Now - time.Delta) * 1000));
    }

    static long Milliseconds(float seconds) => (long)(seconds * 1000);

    sealed class Timer
    {
        public Delegate? action;
        public long delay;
        public long interval;
        public long duration;

        /// <summary>Time since the timer was added.</summary>
        public long time;

        /// <summary>The number of the next call.</summary>
        public long count;

        public void Start(Delegate callback, long delay, long interval, long duration)
        {
            action = callback;
            this.delay = delay;
            this.interval = interval;
            this.duration = duration;
            time = 0;
            count = 1;
        }
    }
}

namespace Oxnyl.Engine;

/// <summary>Stops a script that keeps the main thread to itself, so that an endless loop ends in an error and not in a frozen game.</summary>
sealed class RunawayGuard : IDisposable
{
    const long Stopped = -1;

    readonly nint _main;
    readonly Timer _timer;
    readonly Lock _lock = new();

    /// <summary>The number of the present run; 0 between runs.</summary>
    long _run;
    long _runs;

    /// <summary>The run that the last check met, and how long that has worked since then.</summary>
    long _met;
    TimeSpan _worked;

    /// <summary>What the program had worked by the last check.</summary>
    TimeSpan _total;

    /// <summary>The coroutine that runs, or the main one.</summary>
    nint _running;
    TimeSpan _limit;

    public RunawayGuard(nint main)
    {
        _main = _running = main;
        _timer = new Timer(static guard => ((RunawayGuard)guard!).Check(), this, Timeout.Infinite, Timeout.Infinite);
        Limit = TimeSpan.FromSeconds(15);
    }

    public TimeSpan Limit
    {
        get => _limit;
        set
        {
            _limit = value;
            _timer.Change(Interval, Interval);
        }
    }

    TimeSpan Interval => _limit / 4;

    public void Begin()
    {
        _running = _main;
        Volatile.Write(ref _run, ++_runs);
    }

    /// <summary>Another coroutine goes on. The scripts keep it until they tell of the next one.</summary>
    public void Switch(nint state)
    {
        lock (_lock)
        {
            _running = state;
            if (_run == Stopped)
                Lua.StopCaller(state);
        }
    }

    public void End()
    {
        if (Interlocked.Exchange(ref _run, 0) != Stopped)
            return;
        lock (_lock)
            Lua.AllowSteps(_main);
    }

    public void Dispose()
    {
        using var ended = new ManualResetEvent(false);
        if (_timer.Dispose(ended))
            ended.WaitOne();
    }

    void Check()
    {
        lock (_lock)
        {
            long run = Volatile.Read(ref _run);
            // On a busy machine a script waits for its turn longer than it works. What is known is the work of all threads, which may exceed the clock.
            var total = Environment.CpuUsage.TotalTime;
            var worked = total - _total < Interval ? total - _total : Interval;
            (_met, _worked, _total) = (run, run == _met ? _worked + worked : TimeSpan.Zero, total);
            if (run <= 0 || _worked < _limit || Interlocked.CompareExchange(ref _run, Stopped, run) != run)
                return;
            Lua.Stop(_running);
            if (_running != _main)
                Lua.StopCaller(_main);
        }
    }
}

namespace Oxnyl.Engine;

/// <summary>Stops a script that keeps the main thread to itself, so that an endless loop ends in an error and not in a frozen game.</summary>
sealed class RunawayGuard : IDisposable
{
    const long Stopped = -1;

    readonly nint _main;
    readonly Timer _timer;
    readonly Lock _lock = new();

    /// <summary>When the present run began; 0 between runs.</summary>
    long _since;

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
            _timer.Change(value / 4, value / 4);
        }
    }

    public void Begin()
    {
        _running = _main;
        Volatile.Write(ref _since, Environment.TickCount64);
    }

    /// <summary>Another coroutine goes on. The scripts keep it until they tell of the next one.</summary>
    public void Switch(nint state)
    {
        lock (_lock)
        {
            _running = state;
            if (_since == Stopped)
                Lua.StopCaller(state);
        }
    }

    public void End()
    {
        if (Interlocked.Exchange(ref _since, 0) != Stopped)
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
            long since = Volatile.Read(ref _since);
            if (since <= 0 || Environment.TickCount64 - since <= _limit.TotalMilliseconds
                || Interlocked.CompareExchange(ref _since, Stopped, since) != since)
                return;
            Lua.Stop(_running);
            if (_running != _main)
                Lua.StopCaller(_main);
        }
    }
}

namespace Oxnyl.Engine;

/// <summary>Tweens one after another, or together.</summary>
public sealed class Sequence : Tween
{
    readonly List<(Tween Tween, float Start)> _steps = [];
    readonly List<(Action Call, float Time)> _calls = [];
    float _lastStart;
    float _time;
    int _called;
    bool _wentBack;

    internal Sequence()
        : base(null, 0) => Ease(Engine.Ease.Linear);

    /// <summary>Starts when all before it has ended.</summary>
    public Sequence Append(Tween tween) => Insert(Duration, tween);

    /// <summary>Starts together with the one that was added last.</summary>
    public Sequence Join(Tween tween) => Insert(_lastStart, tween);

    /// <summary>Starts at a time since the start of the sequence.</summary>
    public Sequence Insert(float time, Tween tween)
    {
        if (float.IsInfinity(tween.Length))
            throw new ArgumentException("An endless tween cannot stand in a sequence");
        tween.IsNested = true;
        _steps.Add((tween, time));
        _lastStart = time;
        Duration = Math.Max(Duration, time + tween.Length);
        return this;
    }

    public Sequence Wait(float seconds)
    {
        Duration += seconds;
        _lastStart = Duration;
        return this;
    }

    public Sequence Call(Action call)
    {
        _calls.Add((call, Duration));
        return this;
    }

    internal override bool HasLostTarget
    {
        get
        {
            for (int i = 0; i < _steps.Count; i++)
            {
                if (!_steps[i].Tween.HasLostTarget)
                    return false;
            }
            return _steps.Count > 0;
        }
    }

    internal override bool Concerns(EngineObject target)
    {
        for (int i = 0; i < _steps.Count; i++)
        {
            if (_steps[i].Tween.Concerns(target))
                return true;
        }
        return false;
    }

    private protected override void Begin() { }

    private protected override void Apply(float way)
    {
        float time = way * Duration;
        bool forward = time >= _time;
        // When a round is over, the calls at its very end are still due.
        if (forward && _wentBack)
            _called = 0;
        else if (!forward && !_wentBack)
            CallUpTo(Duration);
        _wentBack = !forward;
        for (int i = 0; i < _steps.Count; i++)
        {
            // Backwards, the last ones are taken back first: two steps may move the same thing.
            var (tween, start) = _steps[forward ? i : _steps.Count - 1 - i];
            float end = start + tween.Length;
            if (Math.Max(time, _time) < start || Math.Min(time, _time) > end)
                continue;
            tween.MoveTo(Math.Clamp(time, start, end) - start);
            if (forward && time >= end && !tween.IsDone)
                tween.Finish();
        }
        _time = time;
        if (forward)
            CallUpTo(time);
    }

    void CallUpTo(float time)
    {
        while (_called < _calls.Count && _calls[_called].Time <= time)
            _calls[_called++].Call();
    }
}

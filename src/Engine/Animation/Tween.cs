namespace Oxnyl.Engine;

/// <summary>What a tween does when it starts over.</summary>
public enum LoopKind
{
    Restart,
    BackAndForth,

    /// <summary>Each round starts where the last one ended.</summary>
    Incremental,
}

/// <summary>
/// A change that takes time. It runs from the next frame on, reads its start value when its delay is over, and ends quietly when its target is
/// destroyed. A routine can wait for it.
/// </summary>
public abstract class Tween : IPending
{
    readonly EngineObject? _target;
    float _delay;
    int _loops = 1;
    LoopKind _loopKind;
    Ease _ease = Engine.Ease.OutQuad;
    Action? _done;
    float _elapsed;
    bool _hasBegun;
    bool _isStopped;

    private protected Tween(EngineObject? target, float seconds)
    {
        _target = target;
        Duration = Math.Max(0, seconds);
    }

    public bool IsDone { get; private set; }

    public bool IsPaused { get; private set; }

    /// <summary>Seconds of one round.</summary>
    private protected float Duration { get; set; }

    /// <summary>With its delay and all rounds; endless for a tween that always starts over.</summary>
    internal float Length => _loops < 0 ? float.PositiveInfinity : _delay + Duration * _loops;

    /// <summary>A tween inside a sequence is moved by it.</summary>
    internal bool IsNested { get; set; }

    /// <summary>Whether what it moves is gone.</summary>
    internal virtual bool HasLostTarget => _target is { IsDestroyed: true };

    public Tween Ease(Ease ease)
    {
        _ease = ease;
        return this;
    }

    public Tween Delay(float seconds)
    {
        _delay = Math.Max(0, seconds);
        return this;
    }

    /// <summary>Runs several rounds; -1 goes on until it is stopped.</summary>
    public Tween Loops(int count, LoopKind kind = LoopKind.Restart)
    {
        _loops = count == 0 ? 1 : count;
        _loopKind = kind;
        return this;
    }

    /// <summary>Called once at the end, but not when the tween is stopped.</summary>
    public Tween OnDone(Action done)
    {
        _done += done;
        return this;
    }

    public void Pause() => IsPaused = true;

    public void Resume() => IsPaused = false;

    /// <summary>Ends the tween where it is, without its callback.</summary>
    public void Stop() => IsDone = _isStopped = true;

    /// <summary>Jumps to the end and calls back.</summary>
    public void Complete()
    {
        if (IsDone || float.IsInfinity(Length))
            return;
        MoveTo(Length);
        Finish();
    }

    internal virtual bool Concerns(EngineObject target) =>
        _target != null && (_target == target || (target is SceneObject && _target is Component component && component.Object == target));

    internal void Step(float seconds)
    {
        if (IsDone || IsPaused)
            return;
        if (HasLostTarget)
        {
            Stop();
            return;
        }
        _elapsed += seconds;
        MoveTo(_elapsed);
        if (_elapsed >= Length && !IsDone)
            Finish();
    }

    /// <summary>Shows the state at a time since the start, also backwards.</summary>
    internal void MoveTo(float elapsed)
    {
        if (_isStopped || HasLostTarget || (elapsed < _delay && !_hasBegun))
            return;
        if (!_hasBegun)
        {
            _hasBegun = true;
            Begin();
        }
        float rounds = Duration > 0 ? Math.Max(0, elapsed - _delay) / Duration : float.PositiveInfinity;
        int round = _loops < 0 ? (int)Math.Min(rounds, int.MaxValue / 2) : (int)Math.Min(rounds, _loops - 1);
        float share = Math.Min(rounds - round, 1);
        if (_loopKind == LoopKind.BackAndForth && (round & 1) != 0)
            share = 1 - share;
        Apply(Easing.At(_ease, share) + (_loopKind == LoopKind.Incremental ? round : 0));
    }

    internal void Finish()
    {
        IsDone = true;
        _done?.Invoke();
    }

    /// <summary>The start value is read here.</summary>
    private protected abstract void Begin();

    /// <summary>0 is the start and 1 the end; some easings and the incremental rounds go beyond.</summary>
    private protected abstract void Apply(float way);
}

using System.Collections;

namespace Oxnyl.Engine;

/// <summary>What a routine may wait for, besides a frame (null), a nested routine or an <see cref="IPending"/> operation.</summary>
public abstract class Wait
{
    public static readonly Wait EndOfFrame = new EndOfFrameWait();

    /// <summary>Waits in game time.</summary>
    public static Wait Seconds(float seconds) => new SecondsWait(seconds);

    internal sealed class EndOfFrameWait : Wait;

    internal sealed class SecondsWait(float length) : Wait
    {
        public float Length => length;
    }
}

/// <summary>An operation that is done at some time: a load, a web request.</summary>
public interface IPending
{
    bool IsDone { get; }
}

/// <summary>
/// Steps that go on over several frames. Each step ends at a <c>yield return</c>: null waits for the next frame, the rest see
/// <see cref="Wait"/>.
/// </summary>
public sealed class Routine : IPending
{
    readonly Component _owner;
    readonly Stack<IEnumerator> _steps = new();
    IPending? _pending;
    double _wakeAt;
    int _lastFrame = -1;

    internal Routine(Component owner, IEnumerator steps)
    {
        _owner = owner;
        _steps.Push(steps);
    }

    public bool IsDone { get; private set; }

    internal bool WaitsForEndOfFrame { get; private set; }

    public void Stop()
    {
        if (IsDone)
            return;
        IsDone = true;
        _owner.Routines?.Remove(this);
        while (_steps.TryPop(out var steps))
            (steps as IDisposable)?.Dispose();
    }

    /// <summary>Runs to the next wait unless the present one still holds.</summary>
    internal void Step(Time time)
    {
        // One that a frame pass has started is not due again in the same frame.
        if (IsDone || time.Now < _wakeAt || _pending is { IsDone: false } || (time.Frame == _lastFrame && !WaitsForEndOfFrame))
            return;
        _lastFrame = time.Frame;
        _pending = null;
        WaitsForEndOfFrame = false;
        try
        {
            while (!IsDone && _steps.TryPeek(out var steps))
            {
                if (!steps.MoveNext())
                {
                    if (_steps.Count > 0)
                        _steps.Pop();
                    continue;
                }
                if (IsDone || !GoesOn(steps.Current, time.Now))
                    return;
            }
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
        Stop();
    }

    bool GoesOn(object? wait, double now)
    {
        switch (wait)
        {
            case IEnumerator nested:
                _steps.Push(nested);
                return true;
            case IPending pending:
                _pending = pending;
                return pending.IsDone;
            case Wait.SecondsWait seconds:
                _wakeAt = now + seconds.Length;
                return false;
            case Wait.EndOfFrameWait:
                WaitsForEndOfFrame = true;
                return false;
            default:
                return false;
        }
    }
}

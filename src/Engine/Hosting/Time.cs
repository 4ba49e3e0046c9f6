using System.Diagnostics;

namespace Oxnyl.Engine;

/// <summary>The one clock of the engine. The host advances it; only <see cref="Real"/> runs by itself.</summary>
public sealed class Time
{
    readonly long _start = Stopwatch.GetTimestamp();

    internal Time() { }

    /// <summary>Seconds of game time since the start.</summary>
    public double Now { get; private set; }

    /// <summary>Game seconds of this frame.</summary>
    public float Delta { get; private set; }

    /// <summary>Seconds of this frame, whatever <see cref="Scale"/> is.</summary>
    public float UnscaledDelta { get; private set; }

    public float Scale { get; set; } = 1;

    /// <summary>The number of this frame, from 1.</summary>
    public int Frame { get; private set; }

    /// <summary>Seconds since the start by the machine's own clock.</summary>
    public double Real => Stopwatch.GetElapsedTime(_start).TotalSeconds;

    internal void Advance(float seconds)
    {
        Frame++;
        UnscaledDelta = seconds;
        Delta = seconds * Scale;
        Now += Delta;
    }
}

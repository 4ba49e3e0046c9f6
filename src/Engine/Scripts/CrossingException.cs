namespace Oxnyl.Engine;

/// <summary>A value from a script that does not fit where it was given.</summary>
sealed class CrossingException(int index, string problem) : Exception(problem)
{
    /// <summary>The place among the values given, from 1; 0 for others.</summary>
    public int Index => index;
}

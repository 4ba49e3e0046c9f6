using System.Diagnostics;
using System.Runtime.CompilerServices;
using Xunit;

namespace Oxnyl.Tests.Net;

static class Wait
{
    static readonly TimeSpan _limit = TimeSpan.FromSeconds(10);

    /// <summary>Runs the step again and again until the condition holds; one that never does fails the test.</summary>
    public static void Until(Func<bool> condition, Action? step = null, [CallerArgumentExpression(nameof(condition))] string what = "")
    {
        long start = Stopwatch.GetTimestamp();
        while (!condition())
        {
            Assert.True(Stopwatch.GetElapsedTime(start) < _limit, $"never came true: {what}");
            step?.Invoke();
            Thread.Sleep(1);
        }
    }
}

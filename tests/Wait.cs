using System.Diagnostics;
using System.Runtime.CompilerServices;
using Xunit;

namespace Oxnyl.Tests;

static class Wait
{
    /// <summary>Only a failure lasts as long, however busy the machine is.</summary>
    public static readonly TimeSpan Limit = TimeSpan.FromMinutes(1);

    /// <summary>Runs the step again and again until the condition holds; one that never does fails the test.</summary>
    /// <param name="seen">What the failure's message goes on with.</param>
    public static void Until(Func<bool> condition, Action? step = null, [CallerArgumentExpression(nameof(condition))] string what = "", Func<string>? seen = null)
    {
        long start = Stopwatch.GetTimestamp();
        while (!condition())
        {
            if (Stopwatch.GetElapsedTime(start) > Limit)
                Assert.Fail($"never came true: {what}\n{seen?.Invoke()}");
            step?.Invoke();
            // The other threads get on.
            Thread.Sleep(1);
        }
    }
}

/*
 * Checks NylTimerMgr frame by frame. RunFrames runs a World by a fixed step, 0.1 s unless a test
 * says otherwise, and then calls OnUpdate, so the frame in which a callback is due can be worked
 * out by hand. A callback's result decides what follows: true keeps the timer, false ends it.
 * xUnit makes a new instance for each case, so the clock, the timers and the count start anew.
 */
using Oxnyl.Client;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Core;

public sealed class TimerTests : IDisposable
{
    readonly World _world = new();
    readonly NylTimerMgr _timers = new();
    int _calls;

    public void Dispose() => _world.Dispose();

    [Theory]
    [InlineData(0, 0, 0, "0 1 2 3 4 5 6 7 8 9 10")]
    [InlineData(0, 250, 0, "0 3 5 8 10")]
    [InlineData(300, 0, 500, "3 4 5 6")]
    [InlineData(300, 200, 0, "3 5 7 9")]
    [InlineData(150, 10, 0, "2 3 4 5 6 7 8 9 10")]
    public void Calls_come_after_the_delay_at_each_interval_until_the_duration_ends(int delay, int interval, int duration, string frames)
    {
        // A world's first frame adds no time to its clock. With it out of the way, frame n comes n
        // * 100 ms after the timer was added.
        RunFrames(1);
        var called = new List<int>();
        // Stays 0 until the loop begins, so a 0 in the list is a call made inside AddIntsTimer
        // itself. Due times are counted from the start and not from the last, late call: an
        // interval of 250 ms is due at 250, 500, 750 and 1000 ms, which gives frames 3, 5, 8 and
        // 10.
        int frame = 0;
        _timers.AddIntsTimer(Note, delay, interval, duration);
        for (frame = 1; frame <= 10; frame++)
            RunFrames(1);
        Assert.Equal(frames, string.Join(' ', called));

        bool Note()
        {
            called.Add(frame);
            return true;
        }
    }

    [Theory]
    [InlineData(60)]
    [InlineData(144)]
    [InlineData(240)]
    public void Timers_keep_the_time_however_many_frames_a_second_has(int rate)
    {
        _timers.AddIntsTimer(() => ++_calls > 0, 0, 100, 0);
        for (int i = 0; i < 20 * rate; i++)
            RunFrames(1, 1f / rate);
        // 20 seconds at one call per 100 ms make 200, the first at once; one more is allowed for
        // rounding at the end.
        Assert.InRange(_calls, 200, 201);
    }

    [Fact]
    public void A_timer_that_ends_in_its_first_step_has_no_id()
    {
        Assert.Equal(-1, _timers.AddTimer(null, 0, 0, 0));
        Assert.Equal(-1, _timers.AddTimer(CountOnce, 0, 0, 0));
        Assert.Equal(1, _calls);
        Assert.Equal(2, _timers.AddTimer(CountOnce, 0.15, 0, 0));
        RunFrames(5);
        Assert.Equal(2, _calls);
    }

    [Fact]
    public void A_timer_removed_by_another_is_not_called_in_the_same_frame_even_when_its_record_is_taken_again()
    {
        int victim = 0;
        _timers.AddIntsTimer(() =>
        {
            _timers.RemoveTimer(victim);
            _timers.AddIntsTimer(CountOnce, 50, 0, 0);
            return false;
        }, 50, 0, 0);
        victim = _timers.AddIntsTimer(() => throw new InvalidOperationException("called"), 50, 0, 0);
        // Frame 2 is at 100 ms: the first timer removes the second and adds CountOnce, which is
        // due at 150 ms and so called in frame 3.
        RunFrames(2);
        Assert.Equal(0, _calls);
        RunFrames(1);
        Assert.Equal(1, _calls);
    }

    [Fact]
    public void A_timer_may_replace_itself()
    {
        int id = 0;
        id = _timers.AddIntsTimer(() =>
        {
            _timers.RemoveTimer(id);
            _timers.AddIntsTimer(CountOnce, 250, 0, 0);
            return true;
        }, 50, 0, 0);
        // Replaced in frame 2 at 100 ms, the new timer is due at 350 ms, which frame 5 reaches.
        RunFrames(4);
        Assert.Equal(0, _calls);
        RunFrames(1);
        Assert.Equal(1, _calls);
    }

    [Fact]
    public void A_failing_timer_is_logged_and_removed()
    {
        var output = Log.Output;
        int lines = 0;
        Log.Output = (_, _) => lines++;
        _timers.AddIntsTimer(() => throw new InvalidOperationException(), 100, 0, 0);
        _timers.AddIntsTimer(CountOnce, 100, 0, 0);
        RunFrames(5);
        Log.Output = output;
        // One line from five frames shows that the failing timer was not called again, and the one
        // call that the timer after it still ran.
        Assert.Equal((1, 1), (lines, _calls));
    }

    bool CountOnce()
    {
        _calls++;
        return false;
    }

    void RunFrames(int count, float seconds = 0.1f)
    {
        for (int i = 0; i < count; i++)
        {
            _world.RunFrame(seconds);
            _timers.OnUpdate();
        }
    }
}

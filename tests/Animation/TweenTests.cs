/*
 * Drives tweens frame by frame in a world of its own and compares the values they write with ones
 * worked out by hand. Tests start tweens on the transform or on components of one object, or on
 * plain variables through a getter and a setter, and then let time pass with Run. Frame length
 * matters: the short helper takes quarter seconds, and tests that need finer steps call RunFrame
 * themselves.
 */
using System.Numerics;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Animation;

public sealed class TweenTests : IDisposable
{
    readonly World _world = new();
    readonly SceneObject _object = new("thing", rect: true);

    public void Dispose() => _world.Dispose();

    [Fact]
    public void A_tween_reads_its_start_after_the_delay_and_calls_back_once_at_the_exact_end()
    {
        int done = 0;
        _object.Transform.ScaleTo(3, 1).Delay(0.5f).Ease(Ease.Linear).OnDone(() => done++);
        Run(0.25f);
        // Set while the delay still runs. After one second in all the tween is half done, and 2.5
        // lies halfway from 2 to 3; a start read at once would give 2.
        _object.Transform.LocalScale = new Vector3(2);
        Run(0.75f);
        Assert.Equal(2.5f, _object.Transform.LocalScale.X, 0.001f);
        // A single frame of 0.75 carries the clock to 1.75, past the end at 1.5, and must neither
        // overshoot 3 nor call back twice.
        Run(0.75f, 1);
        Assert.Equal(new Vector3(3), _object.Transform.LocalScale);
        Assert.Equal(1, done);
    }

    [Fact]
    public void A_tween_of_no_length_still_completes()
    {
        bool done = false;
        _object.Transform.LocalMoveTo(Vector3.One, 0).OnDone(() => done = true);
        Run(0.01f);
        Assert.True(done);
        Assert.Equal(Vector3.One, _object.Transform.LocalPosition);
    }

    [Fact]
    public void A_destroyed_target_ends_its_tweens_quietly()
    {
        bool done = false;
        var tween = _object.Transform.MoveTo(Vector3.One, 1).OnDone(() => done = true);
        var sequence = Tweens.Sequence().Append(_object.Transform.ScaleTo(2, 1)).OnDone(() => done = true);
        Run(0.1f);
        _object.DestroyNow();
        Run(2);
        // Ended by the loss of its target, a tween counts as done, yet its callback is not run.
        // The same holds for a sequence that contains one.
        Assert.True(tween.IsDone && sequence.IsDone);
        Assert.False(done);
    }

    /// <summary>
    /// Three rounds of one second each. At 2.5 Restart is halfway through its third round and
    /// Incremental has two whole rounds below it; at 1.25 BackAndForth is a quarter of the way
    /// back, at 0.75. An odd number of rounds leaves it at 1.
    /// </summary>
    [Theory]
    [InlineData(LoopKind.Restart, 2.5f, 0.5f, 1)]
    [InlineData(LoopKind.BackAndForth, 1.25f, 0.75f, 1)]
    [InlineData(LoopKind.Incremental, 2.5f, 2.5f, 3)]
    public void Loops_start_over_go_back_or_go_on(LoopKind kind, float time, float then, float end)
    {
        float value = 0;
        Tweens.Value(() => value, v => value = v, 1f, 1).Ease(Ease.Linear).Loops(3, kind);
        Run(time);
        Assert.Equal(then, value, 0.001f);
        Run(3);
        Assert.Equal(end, value, 0.001f);
    }

    [Fact]
    public void Killing_and_pausing_reach_all_tweens_of_an_object_and_no_others()
    {
        var other = new SceneObject("other");
        var image = _object.AddComponent<Image>();
        bool done = false;
        image.FadeTo(0, 1).OnDone(() => done = true);
        _object.Transform.MoveTo(Vector3.One, 1).OnDone(() => done = true);
        var paused = other.Transform.MoveTo(Vector3.One, 1);
        // Reaches the fade on the image as well as the move on the transform, since both belong to
        // the same object.
        _object.KillTweens();
        other.PauseTweens();
        Run(2);
        Assert.False(done);
        Assert.Equal(1, image.Color.A);
        Assert.Equal(Vector3.Zero, other.Transform.Position);
        other.ResumeTweens();
        // One second is the whole length of the move, so the two seconds spent paused must not
        // have been skipped, and nothing is lost on resuming.
        Run(1);
        Assert.True(paused.IsDone);
    }

    [Fact]
    public void A_sequence_runs_its_steps_in_their_order()
    {
        var log = new List<string>();
        // Join runs beside the step before it, so grown comes at 0.5 and moved at 1. The wait
        // lasts until 2 and the way back until 3, which puts the check at 1.5 inside the wait.
        Tweens.Sequence()
            .Append(_object.Transform.LocalMoveTo(Vector3.UnitX, 1).OnDone(() => log.Add("moved")))
            .Join(_object.Transform.ScaleTo(2, 0.5f).OnDone(() => log.Add("grown")))
            .Call(() => log.Add("called"))
            .Wait(1)
            .Append(_object.Transform.LocalMoveTo(Vector3.Zero, 1))
            .OnDone(() => log.Add("done"));
        Run(1.5f);
        Assert.Equal(Vector3.UnitX, _object.Transform.LocalPosition);
        Run(5);
        Assert.Equal(["grown", "moved", "called", "done"], log);
        Assert.Equal(Vector3.Zero, _object.Transform.LocalPosition);
        Assert.Equal(new Vector3(2), _object.Transform.LocalScale);
    }

    [Fact]
    public void Every_easing_leads_from_start_to_end_without_a_jump()
    {
        foreach (var ease in Enum.GetValues<Ease>())
        {
            float value = 0, last = 0;
            Tweens.Value(() => value, v => value = v, 1f, 1).Ease(ease);
            for (int i = 0; i < 1000; i++)
            {
                _world.RunFrame(0.001f);
                // An even course takes steps of 0.001; the limit of 0.06 leaves room for steep
                // easings but not for a leap.
                Assert.True(Math.Abs(value - last) < 0.06f, $"{ease} jumps from {last} to {value}");
                last = value;
            }
            // A thousand added floats may fall just short of one second, so a little more time
            // makes sure that the end is reached.
            Run(0.01f);
            Assert.Equal(1, value);
        }
    }

    [Fact]
    public void Text_is_typed_out_without_its_tags_and_a_new_text_shows_whole()
    {
        var text = _object.AddComponent<Text>();
        text.TypeOut("<color=red>ab</color>cd", 1);
        Run(0.5f);
        // The tags count for nothing: abcd has four letters, and two of them show at half time.
        Assert.Equal((4, 2), (text.LetterCount, text.VisibleLetters));
        text.KillTweens();
        // The new text is the very string that was being typed, so the full count must not depend
        // on a different content.
        text.Content = "<color=red>ab</color>cd";
        Assert.True(text.VisibleLetters >= 4);
    }

    [Fact]
    public void Numbers_are_counted_to_their_exact_end()
    {
        var text = _object.AddComponent<Text>();
        // This is 2 to the power of 53 plus 1, which a double cannot hold; counting by way of one
        // would end on a 2.
        text.CountTo(0, 9_007_199_254_740_993, 1);
        Run(2);
        Assert.Equal("9007199254740993", text.Content);
        text.CountTo(0, 2.345, 1).Ease(Ease.Linear);
        Run(0.5f);
        // Halfway stands 1.1725, shown with two decimals on the way, while the end keeps all three
        // of its own.
        Assert.Equal("1.17", text.Content);
        Run(1);
        Assert.Equal("2.345", text.Content);
    }

    [Fact]
    public void A_shake_ends_where_it_began()
    {
        var value = Vector3.One;
        float farthest = 0;
        // The setter stores the value and notes the greatest distance. Two on every axis make at
        // most about 3.46, hence the upper bound of 4.
        Tweens.Shake(() => value, v => farthest = Math.Max(farthest, Vector3.Distance(Vector3.One, value = v)), new Vector3(2), 0.6f);
        for (int i = 0; i < 70; i++)
            _world.RunFrame(0.01f);
        Assert.Equal(Vector3.One, value);
        Assert.InRange(farthest, 1, 4);
    }

    [Fact]
    public void Running_tweens_allocate_nothing()
    {
        for (int i = 0; i < 20; i++)
            _object.Transform.ScaleTo(i, 100).Loops(-1, LoopKind.BackAndForth);
        // Lets the tweens start, with whatever that allocates, before counting begins. At a length
        // of 100 seconds none reaches a turn while it is measured.
        Run(1);
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 100; i++)
            _world.RunFrame(0.01f);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    /// <summary>In frames of a quarter of a second, or in as many as given.</summary>
    void Run(float seconds, int frames = 0)
    {
        // Rounds up, so a frame lasts a quarter of a second at most: 0.75 gives three frames, 0.01
        // a single short one.
        frames = frames > 0 ? frames : (int)MathF.Ceiling(seconds / 0.25f);
        for (int i = 0; i < frames; i++)
            _world.RunFrame(seconds / frames);
    }
}

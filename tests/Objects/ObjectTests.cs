/*
 * Pins down when components wake, start, run and end, how routines fit into the frame, how
 * templates are copied, and how transforms and rectangles are computed. Time moves only when a
 * test calls RunFrame, so each step of 0.1 seconds is exact and repeatable. The nested Probe
 * writes down every hook that is called on it, and the tests compare its Story with the expected
 * order.
 */
using System.Collections;
using System.Numerics;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Objects;

public sealed class ObjectTests : IDisposable
{
    readonly World _world = new();

    public void Dispose() => _world.Dispose();

    [Fact]
    public void A_component_wakes_inside_the_call_that_adds_it_and_ends_with_its_object()
    {
        var obj = new SceneObject("probe");
        var probe = obj.AddComponent<Probe>();
        // No frame has run yet, so "started" is still missing: OnStart waits for the first frame,
        // while creating and enabling happen within AddComponent.
        Assert.Equal("created enabled", probe.Story);
        _world.RunFrame(0.1f);
        obj.IsActive = false;
        _world.RunFrame(0.1f);
        // Destroy only takes effect in the next RunFrame, so the probe still exists right after
        // it. DestroyNow, used in other tests, ends the object within the call.
        obj.Destroy();
        Assert.True(probe.Exists());
        _world.RunFrame(0.1f);
        Assert.Equal("created enabled started frame late disabled destroyed", probe.Story);
        Assert.False(probe.Exists());
        Assert.False(obj.Exists());
    }

    [Fact]
    public void A_routine_runs_to_its_first_wait_at_once_then_before_the_late_pass_and_ends_with_its_component()
    {
        var probe = new SceneObject("probe").AddComponent<Probe>();
        probe.StartRoutine(Steps());
        Assert.EndsWith("enabled one", probe.Story);
        _world.RunFrame(0.1f);
        Assert.EndsWith("started frame two late", probe.Story);
        // The wait of 0.15 seconds began in the frame before. This frame brings it to 0.1, which
        // is too little, and the next one to 0.2.
        _world.RunFrame(0.1f);
        Assert.DoesNotContain("three", probe.Story);
        _world.RunFrame(0.1f);
        _world.RunFrame(0.1f);
        Assert.Contains("three nested", probe.Story);
        probe.Object.DestroyNow();
        _world.RunFrame(0.1f);
        Assert.DoesNotContain("never", probe.Story);

        IEnumerator Steps()
        {
            probe.Tell("one");
            yield return null;
            probe.Tell("two");
            yield return Engine.Wait.Seconds(0.15f);
            probe.Tell("three");
            // A yielded enumerator runs as a part of this routine, which goes on only when Nested
            // has ended. That takes 100 seconds, and the object is destroyed long before.
            yield return Nested();
            probe.Tell("never");
        }

        IEnumerator Nested()
        {
            probe.Tell("nested");
            yield return Engine.Wait.Seconds(100);
        }
    }

    [Fact]
    public void A_routine_that_waits_for_a_frame_goes_on_in_the_next_one()
    {
        var probe = new SceneObject("probe").AddComponent<Probe>();
        int resumedIn = 0;
        // Started by a frame pass, so before the routines of the same frame.
        probe.WhenStarted = () => probe.StartRoutine(Steps());
        _world.RunFrame(0.1f);
        _world.RunFrame(0.1f);
        // OnStart starts the routine in frame 1. If the routine pass of that same frame took it up
        // again, this would be 1; if it were never resumed, 0.
        Assert.Equal(2, resumedIn);

        IEnumerator Steps()
        {
            yield return null;
            resumedIn = _world.Time.Frame;
        }
    }

    [Fact]
    public void A_component_may_destroy_its_own_object_while_it_ends()
    {
        var probe = new SceneObject("probe").AddComponent<Probe>();
        int ends = 0;
        probe.WhenDestroyed = () =>
        {
            // Without this limit a fault would take the whole test run with it.
            if (++ends < 5)
                probe.Object.DestroyNow();
        };
        // The hook calls DestroyNow again while the object is already ending. That inner call must
        // return without running OnDestroyed a second time, so ends stays 1.
        probe.Object.DestroyNow();
        Assert.Equal((1, false), (ends, probe.Object.Exists()));
    }

    [Fact]
    public void A_transform_cannot_be_destroyed_alone_and_the_next_frame_does_not_suffer()
    {
        var obj = new SceneObject("probe");
        Assert.Throws<InvalidOperationException>(() => obj.Transform.Destroy());
        Assert.Throws<InvalidOperationException>(() => obj.Transform.DestroyNow());
        // A refused Destroy must not have left the transform queued, and this frame would bring
        // that to light.
        _world.RunFrame(0.1f);
        Assert.True(obj.Exists());
    }

    [Fact]
    public void A_copy_points_into_itself_and_leaves_the_template_asleep()
    {
        var template = SceneObject.NewTemplate("card");
        var child = SceneObject.NewTemplate("child");
        child.Transform.SetParent(template.Transform);
        var probe = template.AddComponent<Probe>();
        // Both references point into the template's own tree. Copy must turn them to the matching
        // objects of the new tree, child to the copied child and template to the copy itself, or a
        // copy would act on its template.
        probe.Friend = child;
        probe.Friends = [child, template];

        var copy = template.Copy();

        // The probe of a template gets no hook call, neither from AddComponent nor from Copy. Only
        // its twin wakes.
        Assert.Equal("", probe.Story);
        var twin = copy.GetComponent<Probe>()!;
        Assert.Equal("created enabled", twin.Story);
        Assert.Same(copy.Transform.GetChild(0).Object, twin.Friend);
        Assert.Equal([copy.Transform.GetChild(0).Object, copy], twin.Friends);
    }

    [Fact]
    public void Poses_follow_the_parents_and_can_be_kept_when_moved_elsewhere()
    {
        var parent = new SceneObject("parent").Transform;
        (parent.Position, parent.LocalAngles, parent.LocalScale) = (new Vector3(10, 0, 0), new Vector3(0, 90, 0), new Vector3(2));
        var child = new SceneObject("child", parent).Transform;
        // The parent's scale makes this (0, 0, 2), its yaw of 90 turns that to (2, 0, 0), and its
        // position adds 10, which gives (12, 0, 0).
        child.LocalPosition = new Vector3(0, 0, 1);
        // Yaw 90 looks along +x.
        Near(new Vector3(12, 0, 0), child.Position);
        Near(Vector3.UnitX, child.Forward);
        child.SetParent(null, keepWorldPose: true);
        Near(new Vector3(12, 0, 0), child.LocalPosition);
        Near(new Vector3(2), child.LocalScale);
        // The local position (12, 0, 0) now counts from the parent again: scaled to 24 and turned
        // from +x to -z, it lands at (10, 0, -24).
        child.SetParent(parent, keepWorldPose: false);
        Near(new Vector3(10, 0, -24), child.Position);
        // A parent below its own child would close a loop, so SetParent refuses it.
        Assert.Throws<InvalidOperationException>(() => parent.SetParent(child));

        static void Near(Vector3 expected, Vector3 actual) => Assert.True((expected - actual).Length() < 1e-4f, $"{actual} is not {expected}");
    }

    [Fact]
    public void A_rectangle_follows_its_parents_edges()
    {
        var canvas = new SceneObject("canvas", rect: true).Rect!;
        canvas.Size = new Vector2(1920, 1080);
        var bar = new SceneObject("bar", canvas, rect: true).Rect!;
        bar.Stretch();
        (bar.OffsetMin, bar.OffsetMax) = (new Vector2(10, 20), new Vector2(-30, -40));
        // The offsets move the edges in from those of the canvas: 1920 - 10 - 30 = 1880 and 1080 -
        // 20 - 40 = 1020.
        Assert.Equal(new Vector2(1880, 1020), bar.Size);
        // The bar spans 10 to 1890 and 20 to 1040, so its middle is (950, 530). The canvas has its
        // middle at (960, 540), and the difference is (-10, -10).
        Assert.Equal(new Vector3(-10, -10, 0), bar.LocalPosition);
        canvas.Size = new Vector2(2560, 1080);
        Assert.Equal(new Vector2(2520, 1020), bar.Size);
    }

    sealed class Probe : Component, IFrameStep, ILateFrameStep
    {
        readonly List<string> _story = [];

        [Setting]
        public SceneObject? Friend { get; set; }

        [Setting]
        public SceneObject[] Friends { get; set; } = [];

        public Action? WhenStarted { get; set; }

        public Action? WhenDestroyed { get; set; }

        /// <summary>
        /// Distinct keeps the first of equal entries, so "frame" and "late" appear once however
        /// many frames ran. Story therefore shows the order of first calls and not their number.
        /// </summary>
        public string Story => string.Join(' ', _story.Distinct());

        public void Tell(string what) => _story.Add(what);

        public void OnFrame() => Tell("frame");

        public void OnLateFrame() => Tell("late");

        protected override void OnCreated() => Tell("created");

        protected override void OnEnabled() => Tell("enabled");

        protected override void OnStart()
        {
            // Told before the callback runs, so that whatever the callback tells stands after it.
            Tell("started");
            WhenStarted?.Invoke();
        }

        protected override void OnDisabled() => Tell("disabled");

        protected override void OnDestroyed()
        {
            Tell("destroyed");
            WhenDestroyed?.Invoke();
        }
    }
}

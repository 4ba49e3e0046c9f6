/*
 * Checks three components that place things by the view camera: one leaves room for a notch, one
 * keeps an object over an agent and one points at a unit. The tests share one running game and its
 * camera, so a test that changes the camera has to put it back. They call the components' update
 * methods directly.
 */
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Ui;

public sealed class ScreenFitTests : IClassFixture<ViewStackTests.RunningGame>
{
    static Camera ViewCamera => NylUiMgr.Instance.ViewCamera!;

    [Fact]
    public void A_turned_screen_frees_the_side_of_the_notch()
    {
        var fit = new SceneObject("fit").AddComponent<NylCheckSwitchScreen>();
        (fit.liuHai, fit.offsetRate) = (true, 0.05f);
        // The first reading takes nothing off. With a rate of 0.05 the turn to the right leaves 1
        // - 0.05 = 0.95 of the width, beginning at 0, and the turn back makes the same width begin
        // at 0.05.
        foreach (var (turn, left, width) in (ReadOnlySpan<(ScreenOrientation, float, float)>)[
            (ScreenOrientation.LandscapeLeft, 0, 1), (ScreenOrientation.LandscapeRight, 0, 0.95f), (ScreenOrientation.LandscapeLeft, 0.05f, 0.95f)])
        {
            fit.ReadOrientation = () => turn;
            fit.OnUpdate();
            Assert.Equal((left, width), (ViewCamera.Viewport.Min.X, ViewCamera.Viewport.Width));
        }
        ViewCamera.Viewport = new Rect(0, 0, 1, 1);
    }

    [Fact]
    public void An_interface_object_stays_where_its_agent_is_seen()
    {
        var camera = new SceneObject("camera").AddComponent<Camera>();
        var agent = new SceneObject("agent");
        agent.Transform.Position = new Vector3(1, 2, 10);
        var follower = new SceneObject("name", NylUiMgr.Instance.GetViewRoot(ZqUILayer.Follow), rect: true).AddComponent<NetViewPosition>();
        (follower.Agent, follower.GameCamera, follower.ViewCamera) = (agent.Transform, camera, ViewCamera);
        follower.OnFrame();
        // Two cameras are compared by the place in their pictures, so the depth is dropped.
        Assert.Equal(Flat(camera.WorldToViewport(agent.Transform.Position)), Flat(ViewCamera.WorldToViewport(follower.Transform.Position)));

        static Vector2 Flat(Vector3 point) => new(MathF.Round(point.X, 3), MathF.Round(point.Y, 3));
    }

    [Fact]
    public void A_tracker_turns_its_foot_towards_the_unit()
    {
        var root = NylUiMgr.Instance.GetViewRoot(ZqUILayer.Follow)!;
        SceneObject New(string name) => new(name, root, rect: true);
        var unit = New("unit");
        unit.Transform.LocalPosition = new Vector3(20, 300, 0);
        var tracker = New("tracker").AddComponent<NetTrackTarget>();
        (tracker.unit, tracker.target, tracker.XTransform) = (unit.Transform, New("target").Transform, New("x").Transform);
        (tracker.mCamera, tracker.ViewCamera, tracker.BatteryNode) = (ViewCamera, ViewCamera, (RectTransform)root);
        for (int i = 0; i < 100; i++)
            tracker.OnFrame();
        // The foot is opposite to Up. Towards (20, 300) it has a y of 300 / 300.7, so Up.Y has to
        // come close to -1.
        Assert.InRange(tracker.Transform.Up.Y, -1.01f, -0.9f);
    }
}

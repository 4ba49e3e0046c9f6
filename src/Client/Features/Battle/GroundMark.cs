/*
 * Moves its transform over Point in each late step; JumpTo animates Point, and LifePlates uses
 * Place directly.
 */
using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Keeps an object of the interface over a place in the scene, while the camera moves.</summary>
[ForScripts]
public sealed class GroundMark : Component
{
    public Vector3 Point { get; set; }

    public static void Place(Transform mark, Vector3 point)
    {
        // Goes from scene to viewport to interface camera to the parent's space; without a camera
        // or parent the mark stays put.
        if (NylCamController.Instance is { } scene && NylUiMgr.Instance.ViewCamera is { } view && mark.Parent is { } parent)
            mark.LocalPosition = parent.ToLocal(view.ViewportToWorld(scene.mCam.WorldToViewport(point))) with { Z = 0 };
    }

    public Tween JumpTo(Vector3 point, float height, float seconds)
    {
        var (start, done) = (Point, 0f);
        return Tweens.Value(() => done, Fly, 1, seconds);

        // The added arc is zero at both ends and equals height halfway: height 2 at share 0.25
        // adds 1.5.
        void Fly(float share) => Point = Vector3.Lerp(start, point, done = share) + Vector3.UnitY * (4 * height * share * (1 - share));
    }

    protected override void OnCreated() => NylGameCore.Instance!.LateActionMap[this] = () => Place(Transform, Point);
}

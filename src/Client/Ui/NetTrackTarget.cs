/*
 * Projects the unit into the interface each frame, then turns the object's up axis gradually and
 * moves it along that axis. The unit's place passes through target and XTransform into location,
 * which outlives the frame. Nothing moves while a reference other than mCamera is missing.
 */
using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Turns an interface object towards a unit of the scene, and lets it drift there.</summary>
public sealed class NetTrackTarget : Component, IFrameStep
{
    const float Turning = 3, Speed = 0.5f;

    /// <summary>What is followed.</summary>
    [Setting]
    public Transform? unit { get; set; }

    /// <summary>Lies where the unit is seen.</summary>
    [Setting]
    public Transform? target { get; set; }

    /// <summary>The same within <see cref="BatteryNode"/>.</summary>
    [Setting]
    public Transform? XTransform { get; set; }

    [Setting]
    public Camera? mCamera { get; set; }

    [Setting]
    public Camera? ViewCamera { get; set; }

    [Setting]
    public RectTransform? BatteryNode { get; set; }

    /// <summary>-1 turns the object's foot towards the unit.</summary>
    [Setting]
    public int Toward { get; set; } = -1;

    public float Angle { get; set; }

    public Vector2 location { get; private set; }

    public void OnFrame()
    {
        if (!unit.Exists() || !target.Exists() || !XTransform.Exists() || !ViewCamera.Exists() || !BatteryNode.Exists())
            return;
        var (place, local) = (Transform.Position, Transform.LocalPosition);
        if (mCamera.Exists())
            target.Position = ViewCamera.ViewportToWorld(mCamera.WorldToViewport(unit.Position));
        // Without mCamera the aim falls back to the origin of XTransform's parent.
        XTransform.LocalPosition = mCamera.Exists() ? target.LocalPosition : Vector3.Zero;
        // A failed conversion leaves the previous location in force.
        if (BatteryNode.TryFromPixels(ViewCamera.WorldToPixels(XTransform.Position), ViewCamera, out var point))
            location = point;
        XTransform.LocalPosition = new Vector3(location, 0);
        var way = location - new Vector2(local.X, local.Y);
        // Normalizing a zero vector would give NaN, which would spread into Up and the position.
        if (way != Vector2.Zero)
            way = Vector2.Normalize(way);
        float time = World.Current.Time.Delta;
        // At a Delta of 0.1 the blend is 0.3; the cap stops frames longer than a third of a second
        // from overshooting.
        Transform.Up = Vector3.Lerp(Transform.Up, new Vector3(way.X * Toward * Toward, way.Y * Toward, 0), Math.Min(1, time * Turning));
        Transform.Position = place + Transform.Up * time * Speed;
    }
}

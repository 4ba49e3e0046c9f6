using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>An area of the interface that lets the player touch the units of the scene behind it.</summary>
public class NylTouchControl : Component, IPressable
{
    const float Reach = 1000;

    static readonly int _units = 1 << Layers.Number("Unit") | 1 << Layers.Number("Monster");

    public virtual void OnPointerDown(PointerEvent pointer) { }

    public virtual void OnPointerUp(PointerEvent pointer) => OnTouchView(pointer.Position);

    void IPressable.OnPress(PointerEvent pointer) => OnPointerDown(pointer);

    void IPressable.OnRelease(PointerEvent pointer) => OnPointerUp(pointer);

    /// <summary>Tells which unit lies under a point of the window, if any.</summary>
    protected void OnTouchView(Vector2 pixel)
    {
        if (NylCamController.Instance is { } camera && World.Current.Physics.Cast(camera.mCam.PixelsToRay(pixel), Reach, _units, out var hit)
            && hit.Collider.Object.GetComponent<NylUnit>() is { } unit)
            NylEventTrigger.Diepatch(EventTriggerType.TouchTarget, unit);
    }
}

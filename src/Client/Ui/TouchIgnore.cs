/*
 * Uses the hit test itself to notice a press: when the pointer has just gone down outside the
 * rectangle, the test runs the action, and it answers no in either case. Without a rectangle
 * nothing is reported.
 */
using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Notices presses outside of a rectangle, for a panel that closes then, and lets every touch pass.</summary>
public sealed class TouchIgnore : Component, IHitFilter
{
    [Setting]
    public RectTransform? rectTransform { get; set; }

    public Action? BeyondAction { get; set; }

    public static TouchIgnore? Get(SceneObject? obj) => obj.OrNone()?.GetOrAddComponent<TouchIgnore>();

    public void OnInit(Transform? graphic, Action? action)
    {
        // A missing graphic leaves the earlier rectangle and action in place.
        if (!graphic.Exists())
            return;
        Object.GetOrAddComponent<TouchArea>();
        rectTransform = graphic as RectTransform;
        BeyondAction = action;
    }

    /// <summary>
    /// Keeps the rectangle, which must then come from the setting or an earlier call.
    /// </summary>
    public void OnInit(Action? action) => BeyondAction = action;

    public bool IsRaycastLocationValid(Vector2 pixel, Camera camera)
    {
        if (rectTransform.Exists() && World.Current.Pointer.WentDown && !rectTransform.ContainsWorld(camera.PixelsToWorld(pixel)))
            BeyondAction?.Invoke();
        return false;
    }

    public bool IsHit(Vector2 pixel, Camera camera) => IsRaycastLocationValid(pixel, camera);
}

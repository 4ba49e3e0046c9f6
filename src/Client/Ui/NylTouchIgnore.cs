/*
 * Does its work inside the hit test: IsHit calls the handlers and then answers false, so this
 * graphic never counts as hit.
 */
using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Notices presses and releases on its rectangle and lets them pass.</summary>
public sealed class NylTouchIgnore : Graphic, IHitFilter
{
    public Action<Vector2, Camera>? DownAction { get; set; }

    public Action<Vector2, Camera>? UpAction { get; set; }

    public void OnInit(Action<Vector2, Camera>? downAction, Action<Vector2, Camera>? upAction) => (DownAction, UpAction) = (downAction, upAction);

    public override void Draw(Painter painter) { }

    /// <summary>
    /// A press and release seen in one test call both handlers, press first. A withheld pointer
    /// calls neither.
    /// </summary>
    public bool IsHit(Vector2 pixel, Camera camera)
    {
        var pointer = World.Current.Pointer;
        if (pointer.WentDown && !pointer.IsWithheld)
            DownAction?.Invoke(pixel, camera);
        if (pointer.WentUp && !pointer.IsWithheld)
            UpAction?.Invoke(pixel, camera);
        return false;
    }
}

using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// Where the scene is seen in the interface, for one frame. Fish swim before one camera and bullets fly before another; the two meet only in the window.
/// </summary>
/// <param name="Scene">View and projection of the scene's camera.</param>
/// <param name="Window">What the interface's camera sees, in world units.</param>
public readonly record struct TableSight(Matrix4x4 Scene, Rect Window)
{
    public static TableSight Of(Camera scene, Camera view)
    {
        var min = view.ViewportToWorld(Vector3.Zero).AsVector2();
        return new TableSight(scene.ViewProjection, new Rect(min, view.ViewportToWorld(new Vector3(1, 1, 0)).AsVector2() - min));
    }

    /// <summary>The point of the interface that covers a point of the scene.</summary>
    public Vector2 Project(Vector3 point)
    {
        var clip = Vector4.Transform(point, Scene);
        return Window.Center + new Vector2(clip.X, clip.Y) / (clip.W == 0 ? 1 : clip.W) * Window.Size / 2;
    }

    /// <summary>Whether a point of the interface is in the window, and at least this share of it away from each edge.</summary>
    public bool Shows(Vector2 point, float margin = 0)
    {
        var place = (point - Window.Min) / Window.Size;
        return place.X >= margin && place.X <= 1 - margin && place.Y >= margin && place.Y <= 1 - margin;
    }
}

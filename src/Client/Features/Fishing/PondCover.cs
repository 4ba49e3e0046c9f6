using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Marks a panel or a button that lies over the pond, in whichever view: the lock picks no fish beneath it. A press on it must not fire.</summary>
public sealed class PondCover : Component
{
    static readonly List<PondCover> shown = [];

    /// <param name="point">In world units of the interface.</param>
    public static bool Hides(Vector2 point)
    {
        foreach (var cover in shown)
        {
            if (cover.Object.Rect!.ContainsWorld(new Vector3(point, 0)))
                return true;
        }
        return false;
    }

    protected override void OnEnabled() => shown.Add(this);

    protected override void OnDisabled() => shown.Remove(this);
}

using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The heights of the ground. A level of open water has none, and its units stay at their own depth.</summary>
public partial class NylSceneMgr
{
    /// <summary>How far beyond the heights of the level the ground is looked for.</summary>
    const float GroundMargin = 5.5f;

    public float MaxHight { get; private set; } = float.MinValue;

    public float MinHight { get; private set; } = float.MaxValue;

    /// <summary>The point on the ground below or above this one, if there is any; else the point itself.</summary>
    /// <param name="above">How far above the level's highest point the search begins.</param>
    public Vector3 OnGround(Vector3 point, float above)
    {
        var down = new Ray(point with { Y = MaxHight + above }, -Vector3.UnitY);
        return World.Current.Physics.Cast(down, MaxHight - MinHight + GroundMargin, ZqLayerMask.Default, out var hit) ? point with { Y = hit.Point.Y } : point;
    }

    /// <summary>Reads the heights of the level that stands.</summary>
    public void MeasureGround()
    {
        (MaxHight, MinHight) = (float.MinValue, float.MaxValue);
        foreach (var point in NavigationMesh.WorldVertices)
            (MaxHight, MinHight) = (Math.Max(MaxHight, point.Y), Math.Min(MinHight, point.Y));
    }
}

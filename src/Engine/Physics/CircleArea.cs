using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>A flat round area of the interface.</summary>
public sealed class CircleArea : Component
{
    [Setting]
    public Vector2 Center { get; set; }

    [Setting]
    public float Radius { get; set; } = 1;

    /// <summary>Whether a point of the world lies in it, whatever its depth.</summary>
    public bool Contains(Vector3 point)
    {
        var local = Transform.ToLocal(point);
        return Vector2.DistanceSquared(new Vector2(local.X, local.Y), Center) <= Radius * Radius;
    }
}

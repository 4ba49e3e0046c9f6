using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>A shape that searches and rays find. Nothing is pushed or falls: shapes only tell where things are.</summary>
public abstract class Collider : Component
{
    [Setting]
    public Vector3 Center { get; set; }

    private protected Vector3 WorldCenter => Transform.ToWorld(Center);

    /// <summary>How far a point is from the surface; 0 inside.</summary>
    internal abstract float Distance(Vector3 point);

    internal abstract bool Overlaps(in OrientedBox box);

    protected override void OnEnabled() => World.Current.Physics.Add(this);

    protected override void OnDisabled() => World.Current.Physics.Remove(this);
}

/// <summary>The room that a figure takes up: an upright body with round ends, in its object's space.</summary>
public sealed class Capsule : Collider
{
    [Setting]
    public float Height { get; set; } = 2;

    [Setting]
    public float Radius { get; set; } = 0.5f;

    internal override float Distance(Vector3 point)
    {
        var (low, high, radius) = Shape;
        var along = high - low;
        float length = along.LengthSquared();
        float t = length > 0 ? Math.Clamp(Vector3.Dot(point - low, along) / length, 0, 1) : 0;
        return MathF.Max(0, Vector3.Distance(point, low + along * t) - radius);
    }

    internal override bool Overlaps(in OrientedBox box)
    {
        var (low, high, radius) = Shape;
        // The distance to the box has one lowest point along the axis.
        float from = 0, to = 1;
        for (int i = 0; i < 24; i++)
        {
            float a = from + (to - from) / 3, b = to - (to - from) / 3;
            if (box.Distance(Vector3.Lerp(low, high, a)) < box.Distance(Vector3.Lerp(low, high, b)))
                to = b;
            else
                from = a;
        }
        return box.Distance(Vector3.Lerp(low, high, (from + to) / 2)) <= radius;
    }

    (Vector3 Low, Vector3 High, float Radius) Shape
    {
        get
        {
            var scale = Vector3.Abs(Transform.WorldScale);
            float radius = Radius * MathF.Max(scale.X, scale.Z);
            var half = Transform.Up * MathF.Max(0, Height * scale.Y / 2 - radius);
            return (WorldCenter - half, WorldCenter + half, radius);
        }
    }
}

public sealed class BoxShape : Collider
{
    [Setting]
    public Vector3 Size { get; set; } = Vector3.One;

    internal override float Distance(Vector3 point) => Shape.Distance(point);

    internal override bool Overlaps(in OrientedBox box) => Shape.Overlaps(box);

    OrientedBox Shape => new(WorldCenter, Vector3.Abs(Size * Transform.WorldScale) / 2, Transform.Rotation);
}

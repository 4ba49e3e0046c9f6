using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>The room that a figure takes up: an upright body with round ends, in its object's space.</summary>
public sealed class Capsule : Component
{
    [Setting]
    public Vector3 Center { get; set; }

    [Setting]
    public float Height { get; set; } = 2;

    [Setting]
    public float Radius { get; set; } = 0.5f;
}

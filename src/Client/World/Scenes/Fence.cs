using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The part of a level in which units can walk; they slide along its edge. A level without one has no end.</summary>
public sealed class Fence : Component
{
    static Fence? current;

    /// <summary>Its corners, as x and z.</summary>
    [Setting]
    public Vector2 From { get; set; }

    [Setting]
    public Vector2 To { get; set; }

    public static Vector3 Confine(Vector3 point) => !current.Exists() ? point
        : point with { X = Math.Clamp(point.X, current.From.X, current.To.X), Z = Math.Clamp(point.Z, current.From.Y, current.To.Y) };

    protected override void OnCreated() => current = this;
}

using System.Numerics;
using System.Text;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Measures of the world that units share.</summary>
public static class NylEngineCommon
{
    /// <summary>How far the table's camera looks ahead for each unit that it looks down.</summary>
    const float Slant = 0.839f;

    public static StringBuilder DebugInfo { get; } = new();

    public static void AppendDebugInfo(string text) => DebugInfo.AppendLine(text);

    /// <summary>The distance over the ground; the largest there is when a unit is gone.</summary>
    public static float GetHorizontalDis(NylUnit? a, NylUnit? b) => a.Exists() && b.Exists() ? GetHorizontalDis(a.NetPosition, b.NetPosition) : float.MaxValue;

    public static float GetHorizontalDis(Transform a, Transform b) => GetHorizontalDis(a.Position, b.Position);

    public static float GetHorizontalDis(Vector3 a, Vector3 b) => new Vector2(b.X - a.X, b.Z - a.Z).Length();

    /// <summary>The point at this height that the player sees at the same place from his side of the table.</summary>
    public static Vector3 AtDepth(Vector3 point, float depth) => AtDepth(point, depth, NylGameCore.Instance?.SceneMgr.PositionOffset ?? 0);

    /// <summary>The same from a given side.</summary>
    public static Vector3 AtDepth(Vector3 point, float depth, int side) => new(point.X, depth, point.Z + (depth - point.Y) * side * Slant);

    /// <summary>In degrees; 0 when one has no length.</summary>
    public static float AngleBetween(Vector3 a, Vector3 b)
    {
        float lengths = a.Length() * b.Length();
        return lengths == 0 ? 0 : MathF.Acos(Math.Clamp(Vector3.Dot(a, b) / lengths, -1, 1)) * Angles.ToDegrees;
    }

    /// <summary>The direction with length 1, if it has any.</summary>
    public static Vector3 Unit(Vector3 direction) => direction.LengthSquared() < 1e-10f ? Vector3.Zero : Vector3.Normalize(direction);
}

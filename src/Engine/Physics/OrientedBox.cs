/*
 * Tests a turned box against points and against other boxes, all in the same outer space. Half
 * holds half the edge lengths along the box's own axes.
 */
using System.Numerics;

namespace Oxnyl.Engine;

readonly record struct OrientedBox(Vector3 Center, Vector3 Half, Quaternion Rotation)
{
    public float Distance(Vector3 point)
    {
        // Undoing the turn lets clamping to the half lengths find the nearest point; a point
        // inside clamps to itself and gives 0.
        var local = Vector3.Transform(point - Center, Quaternion.Inverse(Rotation));
        return Vector3.Distance(local, Vector3.Clamp(local, -Half, Half));
    }

    /// <summary>Two boxes are apart when there is a direction in which their shadows are: a face of one, or square to an edge of each.</summary>
    public bool Overlaps(in OrientedBox other)
    {
        Span<Vector3> own = stackalloc Vector3[3], others = stackalloc Vector3[3];
        SetAxes(own);
        other.SetAxes(others);
        for (int i = 0; i < 15; i++)
        {
            var axis = i < 3 ? own[i] : i < 6 ? others[i - 3] : Vector3.Cross(own[(i - 6) / 3], others[(i - 6) % 3]);
            // Parallel edges have a cross product near zero, which gives no direction to test.
            if (axis.LengthSquared() < 1e-8f)
                continue;
            // The axis needs no unit length, as reach and centre distance grow with it alike.
            float reach = 0;
            for (int side = 0; side < 3; side++)
                reach += MathF.Abs(Vector3.Dot(own[side], axis)) * Half[side] + MathF.Abs(Vector3.Dot(others[side], axis)) * other.Half[side];
            if (MathF.Abs(Vector3.Dot(other.Center - Center, axis)) > reach)
                return false;
        }
        return true;
    }

    void SetAxes(Span<Vector3> axes)
    {
        axes[0] = Vector3.Transform(Vector3.UnitX, Rotation);
        axes[1] = Vector3.Transform(Vector3.UnitY, Rotation);
        axes[2] = Vector3.Transform(Vector3.UnitZ, Rotation);
    }
}

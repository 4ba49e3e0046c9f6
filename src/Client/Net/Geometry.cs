using Q7GameMessage;

namespace ZqNetWork;

public static class Geometry
{
    /// <summary>The heading of a direction in degrees: +z is 0, +x is 90.</summary>
    public static float GetDirFromVector(float x, float z) => (float)Math.Atan2(x, z) / MathF.PI * 180;

    public static float GetDirFromVector(Vector3 vector) => GetDirFromVector(vector.X, vector.Z);
}

using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>A line of sight.</summary>
public readonly record struct Ray(Vector3 Origin, Vector3 Direction)
{
    public Vector3 At(float distance) => Origin + Direction * distance;

    /// <summary>Where it meets the plane in which an object lies (its x and y axes), in the object's own coordinates.</summary>
    public bool TryMeetPlane(in Matrix4x4 toWorld, out Vector2 local)
    {
        var x = new Vector3(toWorld.M11, toWorld.M12, toWorld.M13);
        var y = new Vector3(toWorld.M21, toWorld.M22, toWorld.M23);
        var normal = Vector3.Cross(x, y);
        float slope = Vector3.Dot(Direction, normal), size = normal.LengthSquared();
        if (slope == 0 || size == 0)
        {
            local = default;
            return false;
        }
        var point = At(Vector3.Dot(toWorld.Translation - Origin, normal) / slope) - toWorld.Translation;
        local = new Vector2(Vector3.Dot(Vector3.Cross(point, y), normal), Vector3.Dot(Vector3.Cross(x, point), normal)) / size;
        return true;
    }
}

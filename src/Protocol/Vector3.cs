using System.Diagnostics.CodeAnalysis;

namespace Q7GameMessage;

public partial class Vector3
{
    public Vector3(float x, float y, float z) => Set(x, y, z);

    /// <summary>Whether it names a place or a direction. Some that were sent are no numbers, and what goes there is never seen again.</summary>
    public static bool IsKnown([NotNullWhen(true)] Vector3? vector) =>
        vector != null && float.IsFinite(vector.X * vector.X + vector.Y * vector.Y + vector.Z * vector.Z);

    public void Set(float x, float y, float z) => (X, Y, Z) = (x, y, z);

    /// <summary>Takes the other's values; one that is not known leaves them as they are.</summary>
    public void Set(Vector3? other)
    {
        if (IsKnown(other))
            Set(other.X, other.Y, other.Z);
    }
}

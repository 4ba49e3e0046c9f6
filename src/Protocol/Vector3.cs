namespace Q7GameMessage;

public partial class Vector3
{
    public Vector3(float x, float y, float z) => Set(x, y, z);

    public void Set(float x, float y, float z) => (X, Y, Z) = (x, y, z);

    /// <summary>Takes the other's values; none leaves them as they are.</summary>
    public void Set(Vector3? other)
    {
        if (other != null)
            Set(other.X, other.Y, other.Z);
    }
}

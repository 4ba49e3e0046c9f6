using Q7GameMessage;
using Vector2 = System.Numerics.Vector2;

namespace Oxnyl.Server;

/// <summary>The rules know places as seen from above, by x and z; the messages have them in space.</summary>
static class Ground
{
    /// <summary>A place that was not given is no number, and so lies nowhere.</summary>
    public static Vector2 Flat(Vector3? place) => place == null ? new Vector2(float.NaN) : new Vector2(place.X, place.Z);

    public static Vector2 Flat(System.Numerics.Vector3 point) => new(point.X, point.Z);

    public static Vector3 InSpace(Vector2 place, float height = 0) => new(place.X, height, place.Y);
}

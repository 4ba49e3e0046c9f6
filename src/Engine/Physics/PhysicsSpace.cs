using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>Where a ray met something.</summary>
public readonly record struct RayHit(Collider Collider, Vector3 Point, float Distance);

/// <summary>Finds colliders by place, on the layers of a mask. The present layer of an object counts.</summary>
public sealed class PhysicsSpace
{
    readonly List<Collider> _colliders = [];

    /// <summary>Fills the buffer in the order in which the colliders came to life; what does not fit is dropped.</summary>
    public int FindInSphere(Vector3 center, float radius, int mask, Span<Collider> found)
    {
        int count = 0;
        for (int i = 0; i < _colliders.Count && count < found.Length; i++)
        {
            if (IsOn(_colliders[i], mask) && _colliders[i].Distance(center) <= radius)
                found[count++] = _colliders[i];
        }
        return count;
    }

    /// <summary>The same for a turned box with these half lengths.</summary>
    public int FindInBox(Vector3 center, Vector3 half, Quaternion rotation, int mask, Span<Collider> found)
    {
        var box = new OrientedBox(center, half, rotation);
        int count = 0;
        for (int i = 0; i < _colliders.Count && count < found.Length; i++)
        {
            if (IsOn(_colliders[i], mask) && _colliders[i].Overlaps(box))
                found[count++] = _colliders[i];
        }
        return count;
    }

    /// <summary>The nearest thing on the ray. A ray from nowhere or without end meets nothing.</summary>
    public bool Cast(Ray ray, float length, int mask, out RayHit hit)
    {
        hit = default;
        float nearest = length;
        if (!float.IsFinite(length) || !float.IsFinite(ray.Origin.LengthSquared()) || !float.IsFinite(ray.Direction.LengthSquared()))
            return false;
        foreach (var collider in _colliders)
        {
            if (IsOn(collider, mask) && Meet(collider, ray, nearest) is { } distance)
            {
                nearest = distance;
                hit = new RayHit(collider, ray.Origin + ray.Direction * distance, distance);
            }
        }
        return hit.Collider != null;
    }

    internal void Add(Collider collider) => _colliders.Add(collider);

    internal void Remove(Collider collider) => _colliders.Remove(collider);

    static bool IsOn(Collider collider, int mask) => (mask >> collider.Object.Layer & 1) != 0;

    /// <summary>Goes as far as nothing can be in the way, again and again, until it touches or has passed.</summary>
    static float? Meet(Collider collider, Ray ray, float length)
    {
        const float Touch = 1e-3f;
        float way = 0;
        for (int step = 0; step < 128 && way <= length; step++)
        {
            float free = collider.Distance(ray.Origin + ray.Direction * way);
            if (free < Touch)
                return way;
            way += free;
        }
        return null;
    }
}

using System.Numerics;

namespace Oxnyl.Client;

/// <summary>Keeps the amounts of a chain apart: all fish of a whirlpool end at one point.</summary>
public sealed class AmountPlaces
{
    /// <summary>Until an amount has faded for certain.</summary>
    const float Seconds = 1.7f;

    /// <summary>What an amount takes up while it rises, in world units of the interface.</summary>
    static readonly Vector2 room = new(2.2f, 1);

    /// <summary>The ways to the places round a point, the nearest first.</summary>
    static readonly Vector2[] ways =
        [.. Enumerable.Range(0, 5 * 7).Select(i => new Vector2(i % 5 - 2, i / 5 - 3) * room * 1.02f).OrderBy(way => way.Length())];

    readonly List<(Vector2 Point, double Until)> taken = [];

    /// <summary>The nearest place in the window where no other amount stands; the point itself if there is none.</summary>
    public Vector2 FreeNear(Vector2 point, TableSight sight, double now)
    {
        Forget(now);
        foreach (var way in ways)
        {
            if (sight.Shows(point + way, margin: 0.08f) && IsFree(point + way))
                return point + way;
        }
        return point;
    }

    public void Take(Vector2 point, double now)
    {
        Forget(now);
        taken.Add((point, now + Seconds));
    }

    void Forget(double now)
    {
        while (taken.Count > 0 && taken[0].Until <= now)
            taken.RemoveAt(0);
    }

    bool IsFree(Vector2 point)
    {
        foreach (var (other, _) in taken)
        {
            if (Math.Abs(other.X - point.X) < room.X && Math.Abs(other.Y - point.Y) < room.Y)
                return false;
        }
        return true;
    }
}

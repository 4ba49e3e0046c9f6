using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>For building levels: the log tells whether the object stands within an area.</summary>
public sealed class NetBattleCheck : Component
{
    readonly List<Vector3> PositionList = [];

    /// <summary>The corners in their order.</summary>
    [Setting]
    public Transform[] Area { get; set; } = [];

    public void OnCheckPosition()
    {
        PositionList.Clear();
        foreach (var corner in Area)
            PositionList.Add(corner.Position);
        Log.Error(PolygonIsContainPoint(Transform.Position, PositionList).ToString());
    }

    /// <summary>By x and y: a line from the point to the right meets the edges an odd number of times.</summary>
    public static bool PolygonIsContainPoint(Vector3 point, List<Vector3> vertices)
    {
        bool isInside = false;
        for (int i = 0; i < vertices.Count; i++)
        {
            var (from, to) = (vertices[i], vertices[(i + 1) % vertices.Count]);
            if (from.Y <= point.Y != to.Y <= point.Y && point.X < from.X + (to.X - from.X) * (point.Y - from.Y) / (to.Y - from.Y))
                isInside = !isInside;
        }
        return isInside;
    }

    protected override void OnStart() => OnCheckPosition();
}

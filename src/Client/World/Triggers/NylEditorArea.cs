using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The box of a trigger. Only its ground plan counts, and it stays where it was first asked.</summary>
public sealed class NylEditorArea : Component
{
    Vector3[]? areaInfo;

    public Vector3 Center { get; set; }

    public Vector3 Size { get; set; }

    public bool CheckAreaIntersects(Vector3 point)
    {
        areaInfo ??= [.. ZqEngineTools.GetBoxRect(Transform, Center, Size)];
        return ZqEngineTools.IsINRect(point, areaInfo[0], areaInfo[1], areaInfo[2], areaInfo[3]);
    }
}

using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Marks a box as being in the way. Paths are straight lines, so none goes round it.</summary>
public sealed class NavigationObstacle : Component
{
    public Vector3 Center { get; set; }

    public Vector3 Size { get; set; }

    public bool Carves { get; set; }
}

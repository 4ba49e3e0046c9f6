using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The corners of the ground on which a level's units walk. It tells the heights between which that lies; the ground itself is made of colliders.</summary>
public sealed class NavigationMesh : Component
{
    static readonly List<NavigationMesh> all = [];

    [Setting]
    public Vector3[] Vertices { get; set; } = [];

    /// <summary>Those of the whole level.</summary>
    public static IEnumerable<Vector3> WorldVertices => all.SelectMany(mesh => mesh.Vertices.Select(mesh.Transform.ToWorld));

    protected override void OnEnabled() => all.Add(this);

    protected override void OnDisabled() => all.Remove(this);
}

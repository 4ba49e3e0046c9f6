using System.Numerics;
using System.Runtime.InteropServices;

namespace Oxnyl.Engine;

/// <summary>
/// A corner of a solid. <paramref name="Flap"/> is how far it beats up and down with the fins; a corner with an <paramref name="Outline"/>
/// belongs to the dark line around the solid and stands out by that much along its normal.
/// </summary>
[StructLayout(LayoutKind.Sequential)]
public record struct MeshVertex(Vector3 Position, Vector3 Normal, Vector2 Uv, uint Color, float Flap, float Outline);

/// <summary>How one solid is drawn: its place, its movement and its colours. The shader reads it as it lies in memory.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct MeshLook
{
    public Matrix4x4 ToWorld;

    /// <summary>Phase of the swimming in radians, how far the body bends (1: lively), how far the fins beat, how far tips sway.</summary>
    public Vector4 Motion;

    /// <summary>The nose's z, the length from there, how much has dissolved (0 to 1), and how much light the skin throws back.</summary>
    public Vector4 Body;

    public Vector4 Tint;

    /// <summary>A colour laid over all, its alpha being the strength.</summary>
    public Vector4 Flash;

    /// <summary>Towards the light, and towards the viewer; both in world directions.</summary>
    public Vector4 Light, Viewer;

    /// <summary>Factor and summand for the depth.</summary>
    public Vector4 Depth;
}

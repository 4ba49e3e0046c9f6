/*
 * Draws nothing but still hands out texture and mesh numbers, so that callers can run as with a
 * window; targets and grey textures reach CreateTexture through the interface's defaults.
 */
using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>The device of a game without a window.</summary>
public class EmptyDrawingDevice : IDrawingDevice
{
    int _textures;
    int _meshes;

    public string Name { get; set; } = "";

    public Vector2 Size { get; set; } = new(1280, 720);

    public int CreateTexture(int width, int height, ReadOnlySpan<uint> pixels, bool smoothWhenSmall) => ++_textures;

    public void DestroyTexture(int texture) { }

    public virtual void Begin(in View view) { }

    public virtual void DrawTriangles(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices, int texture, Rect? clip) { }

    /// <summary>
    /// Counts from 1, because Model takes 0 for a mesh not yet made.
    /// </summary>
    public int CreateMesh(ReadOnlySpan<MeshVertex> vertices, ReadOnlySpan<ushort> indices) => ++_meshes;

    public void DestroyMesh(int mesh) { }

    public void DrawMesh(int mesh, int texture, in MeshLook look, Rect? clip) { }
}

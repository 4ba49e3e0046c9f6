using System.Numerics;
using System.Runtime.InteropServices;

namespace Oxnyl.Engine;

/// <summary>A corner in world coordinates. The colour is multiplied with its alpha; alpha 0 with a colour adds light.</summary>
[StructLayout(LayoutKind.Sequential)]
public record struct Vertex(Vector3 Position, Vector2 Uv, uint Color);

/// <summary>What a camera hands to the device before its pictures: where in the window, and how the world is seen.</summary>
/// <param name="Target">The texture that is drawn into; 0 for the window.</param>
/// <param name="Start">A texture with whose picture and depth the window begins; 0 for none.</param>
public readonly record struct View(Rect Pixels, Matrix4x4 ViewProjection, Color? Clear, bool TestsDepth, int Target = 0, int Start = 0);

/// <summary>The few things that pictures are made of. There is one device for a window, and one that draws nothing.</summary>
public interface IDrawingDevice
{
    /// <summary>What the graphics card is called; "" when that is not known.</summary>
    string Name => "";

    /// <summary>If not, the processor draws, which takes its time for each pixel and each triangle.</summary>
    bool HasGraphicsCard => true;

    /// <summary>The size of the window's content in pixels.</summary>
    Vector2 Size { get; }

    /// <summary>Makes a texture of rows from the top, with colours multiplied by their alpha; no pixels means an empty one.</summary>
    int CreateTexture(int width, int height, ReadOnlySpan<uint> pixels, bool smoothWhenSmall);

    /// <summary>Makes a texture that a view can draw into. Its rows count from below.</summary>
    /// <param name="width">In pixels.</param>
    /// <param name="height">In pixels.</param>
    /// <param name="isFlat">For a view that does not test depth, and shown only pixel by pixel.</param>
    int CreateTarget(int width, int height, bool isFlat = false) => CreateTexture(width, height, default, smoothWhenSmall: false);

    /// <summary>Makes a target that a view can start with, if it was drawn into upside down. 0 where the device has none.</summary>
    int CreateStart(int width, int height) => 0;

    /// <summary>Makes an empty texture without colours, which takes half the memory: a pixel is a byte of grey and a byte of alpha.</summary>
    int CreateGreyTexture(int width, int height) => CreateTexture(width, height, default, smoothWhenSmall: false);

    void UpdateGreyTexture(int texture, int x, int y, int width, int height, ReadOnlySpan<ushort> pixels) { }

    void DestroyTexture(int texture);

    void Begin(in View view);

    /// <summary>Follows the last view of a frame.</summary>
    void End() { }

    /// <summary>Draws triangles, three indices each; <paramref name="clip"/> in pixels of the window, from its lower left corner.</summary>
    void DrawTriangles(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices, int texture, Rect? clip);

    /// <summary>Draws triangles without a texture that fill the view behind all solids, and come before all else but them.</summary>
    void DrawBackdrop(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices) => DrawTriangles(vertices, indices, 0, null);

    /// <summary>Covers with a picture, and lays two drifting coats of the net over it as light of the corners' colour.</summary>
    void DrawSeabed(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices, int picture, int net, float time) =>
        DrawTriangles(vertices, indices, picture, null);

    /// <summary>Keeps a solid with the device, so that drawing it takes only a <see cref="MeshLook"/>.</summary>
    int CreateMesh(ReadOnlySpan<MeshVertex> vertices, ReadOnlySpan<ushort> indices);

    void DestroyMesh(int mesh);

    /// <summary>
    /// Draws a solid, without a skin if its texture is 0. Its own parts always hide one another, also where the view goes by order alone.
    /// </summary>
    void DrawMesh(int mesh, int texture, in MeshLook look, Rect? clip);
}

using System.Numerics;
using System.Runtime.InteropServices;

namespace Oxnyl.Engine;

/// <summary>
/// Hands all that is drawn on to another device. What spares that one some work stands in between as one of these: it holds drawings back until it
/// knows how to draw them, at the latest when something else is drawn.
/// </summary>
public abstract class DrawingRelay(IDrawingDevice device) : IDrawingDevice
{
    /// <summary>Draws at once, whatever is held back.</summary>
    protected IDrawingDevice Device => device;

    public string Name => device.Name;

    public bool HasGraphicsCard => device.HasGraphicsCard;

    public Vector2 Size => device.Size;

    public int CreateTexture(int width, int height, ReadOnlySpan<uint> pixels, bool smoothWhenSmall) =>
        device.CreateTexture(width, height, pixels, smoothWhenSmall);

    public int CreateTarget(int width, int height, bool isFlat) => device.CreateTarget(width, height, isFlat);

    public int CreateStart(int width, int height) => device.CreateStart(width, height);

    public int CreateGreyTexture(int width, int height) => device.CreateGreyTexture(width, height);

    public virtual void UpdateGreyTexture(int texture, int x, int y, int width, int height, ReadOnlySpan<ushort> pixels) =>
        device.UpdateGreyTexture(texture, x, y, width, height, pixels);

    public virtual void DestroyTexture(int texture) => device.DestroyTexture(texture);

    public virtual void Begin(in View view)
    {
        DrawHeld();
        device.Begin(view);
    }

    public virtual void End()
    {
        DrawHeld();
        device.End();
    }

    public virtual void DrawTriangles(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices, int texture, Rect? clip)
    {
        DrawHeld();
        device.DrawTriangles(vertices, indices, texture, clip);
    }

    public virtual void DrawBackdrop(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices)
    {
        DrawHeld();
        device.DrawBackdrop(vertices, indices);
    }

    public void DrawSeabed(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices, int picture, int net, float time)
    {
        DrawHeld();
        device.DrawSeabed(vertices, indices, picture, net, time);
    }

    public int CreateMesh(ReadOnlySpan<MeshVertex> vertices, ReadOnlySpan<ushort> indices) => device.CreateMesh(vertices, indices);

    public void DestroyMesh(int mesh) => device.DestroyMesh(mesh);

    public virtual void DrawMesh(int mesh, int texture, in MeshLook look, Rect? clip)
    {
        DrawHeld();
        device.DrawMesh(mesh, texture, look, clip);
    }

    /// <summary>Draws what is held back, if anything is.</summary>
    protected abstract void DrawHeld();

    protected static ulong Mix(ulong hash, ulong part) => BitOperations.RotateLeft(hash ^ part, 29) * 0x9E3779B97F4A7C15;

    /// <summary>The size of <typeparamref name="T"/> is a multiple of eight bytes.</summary>
    protected static ulong Mix<T>(ulong hash, ReadOnlySpan<T> parts)
        where T : unmanaged
    {
        foreach (ulong part in MemoryMarshal.Cast<T, ulong>(parts))
            hash = Mix(hash, part);
        return hash;
    }
}

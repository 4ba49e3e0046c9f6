using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>
/// Gives the root canvas the window's proportions: 1920 units wide in a narrow window, 1080 high in a wide one, so that a screen made for
/// 1920 × 1080 always fits. 100 canvas units are a world unit, and the interface's camera sees exactly the canvas.
/// </summary>
public sealed class CanvasFit : Component, IFrameStep
{
    public const float Width = 1920, Height = 1080, UnitsPerWorldUnit = 100;

    const float Widest = 1.78f;

    Vector2 _window;

    /// <summary>The camera that shows the canvas; if none is set, the first orthographic one that sees its layer.</summary>
    [Setting]
    public Camera? Camera { get; set; }

    /// <summary>The canvas has another size.</summary>
    public Signal Resized { get; } = new();

    public Vector2 Size => Object.Rect?.SizeDelta ?? Vector2.Zero;

    /// <summary>The canvas for a window of some pixels.</summary>
    public static Vector2 SizeFor(Vector2 window)
    {
        float ratio = window.X / Math.Max(1, window.Y);
        return ratio < Widest ? new Vector2(Width, Width / Math.Max(ratio, 0.1f)) : new Vector2(Height * ratio, Height);
    }

    public void OnFrame()
    {
        var window = World.Current.Drawing.Device.Size;
        if (window == _window || window.X < 1 || window.Y < 1 || Object.Rect is not { } rect)
            return;
        if (!Camera.Exists())
            Camera = World.Current.Drawing.Cameras.Find(camera => camera.IsOrthographic && (camera.CullingMask >> Object.Layer & 1) != 0);
        if (!Camera.Exists())
            return;
        _window = window;
        rect.SizeDelta = SizeFor(window);
        rect.LocalScale = new Vector3(1 / UnitsPerWorldUnit);
        Camera.OrthographicSize = rect.SizeDelta.Y / UnitsPerWorldUnit / 2;
        Resized.Raise();
    }

    protected override void OnCreated() => OnFrame();
}

using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

public static class SafeAreaUtils
{
    /// <summary>The part of the screen that nothing covers, in pixels.</summary>
    public static Rect Get() => new(Vector2.Zero, World.Current.Drawing.Device.Size);
}

/// <summary>Fits its rectangle to the part of the screen that nothing covers.</summary>
public sealed class NylSafeAreaView : Component
{
    RectTransform? target;

    [ForOthers]
    public void ApplySafeArea()
    {
        if (!target.Exists())
            return;
        var (area, screen) = (SafeAreaUtils.Get(), World.Current.Drawing.Device.Size);
        (target.AnchorMin, target.AnchorMax) = (area.Min / screen, area.Max / screen);
    }

    protected override void OnCreated() => target = Object.Rect;
}

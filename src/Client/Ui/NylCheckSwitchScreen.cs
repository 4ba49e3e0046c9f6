using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>How a device is held.</summary>
public enum ScreenOrientation
{
    Portrait,

    /// <summary>The top of the device points to the left.</summary>
    LandscapeLeft,
    LandscapeRight,
}

/// <summary>Keeps the interface clear of the notch of a screen that can be turned.</summary>
public sealed class NylCheckSwitchScreen : Component
{
    /// <summary>The screen has a notch.</summary>
    [Setting]
    public bool liuHai { get; set; }

    /// <summary>The notch's share of the screen's width.</summary>
    [Setting]
    public float offsetRate { get; set; }

    [Setting]
    [ForOthers]
    public float OffsetX { get; set; } = 80;

    [ForOthers]
    public Rect rect { get; set; }

    public ScreenOrientation screenOrientationKind { get; private set; } = ScreenOrientation.Portrait;

    /// <summary>How the device is held now. A window is never turned: its shape decides.</summary>
    public Func<ScreenOrientation> ReadOrientation { get; set; } = static () =>
        World.Current.Drawing.Device.Size is var size && size.X >= size.Y ? ScreenOrientation.LandscapeLeft : ScreenOrientation.Portrait;

    public void OnInit() { }

    public void OnUpdate()
    {
        if (!liuHai || ReadOrientation() is var current && current == screenOrientationKind)
            return;
        InitView();
        screenOrientationKind = current;
    }

    /// <summary>Goes by the orientation before the change, which puts the free margin on the notch's side.</summary>
    public void InitView()
    {
        if (!NylUiMgr.Instance.ViewCamera.Exists() || screenOrientationKind == ScreenOrientation.Portrait)
            return;
        float left = screenOrientationKind == ScreenOrientation.LandscapeLeft ? 0 : offsetRate;
        NylUiMgr.Instance.ViewCamera.Viewport = new Rect(left, 0, 1 - offsetRate, 1);
    }

    [ForOthers]
    public void ScreenAdaptation(string size) { }
}

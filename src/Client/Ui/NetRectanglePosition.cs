using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Keeps an interface object where another one is seen, in a rectangle of its own.</summary>
public sealed class NetRectanglePosition : Component, IFrameStep
{
    [Setting]
    public Transform? target { get; set; }

    [Setting]
    public Camera? ViewCamera { get; set; }

    /// <summary>Whose plane the object moves in.</summary>
    [Setting]
    public RectTransform? BatteryNode { get; set; }

    public void OnFrame()
    {
        if (target.Exists() && ViewCamera.Exists() && BatteryNode.Exists()
            && BatteryNode.TryFromPixels(ViewCamera.WorldToPixels(target.Position), ViewCamera, out var point))
            Transform.LocalPosition = new Vector3(point, 0);
    }
}

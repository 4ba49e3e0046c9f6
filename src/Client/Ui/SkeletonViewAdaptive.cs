using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Scales an animation that was made for one proportion of the screen to the canvas.</summary>
public sealed class SkeletonViewAdaptive : Component
{
    [Setting]
    public float SizeRatio { get; set; } = 19.2f;

    [Setting]
    public float UseRatio { get; set; } = 1.778f;

    protected override void OnCreated()
    {
        if (NylGameCore.Instance is not { } core)
            return;
        float width = core.ScreenRatio > UseRatio ? core.CanvasRealWidth : core.CanvasRealHeight * UseRatio;
        Transform.LocalScale = new Vector3(width / SizeRatio, width / SizeRatio, 1);
    }
}

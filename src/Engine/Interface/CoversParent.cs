using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>Enlarges its object where that would leave a part of its parent bare, as a picture does that is made for one proportion of the window.</summary>
public sealed class CoversParent : Component, ILateFrameStep
{
    public void OnLateFrame()
    {
        if (Object.Rect is { Parent: RectTransform parent } rect && rect.Size is { X: > 0, Y: > 0 } own)
            rect.LocalScale = new Vector3(Math.Max(1, Math.Max(parent.Size.X / own.X, parent.Size.Y / own.Y)));
    }
}

using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>What a guide points at. To show above the mask it is lifted out of its view, and a placeholder keeps its place there.</summary>
public sealed class GuideNodeData(RectTransform nodeTransform)
{
    public readonly RectTransform NodeTransform = nodeTransform;

    /// <summary>Its place among its siblings, and their parent.</summary>
    public int TargetPos;
    public Transform? TargetPath;

    /// <summary>The placeholder, while it is lifted.</summary>
    public RectTransform? BitTransform;

    /// <summary>What a press on it does besides.</summary>
    public Action? Additiona;

    /// <summary>They take the guide, the pointer's pixel and the camera.</summary>
    public Action<int, Vector2, Camera>? UpComplete, DownComplete;

    /// <summary>The view that it belongs to; 0 for none of the table's.</summary>
    internal int View;

    /// <summary>A dialog lies over its view.</summary>
    internal bool IsCovered;

    /// <summary>Gives back what was put on it for the guide.</summary>
    internal Action? Released;

    /// <summary>It is there, and not switched off.</summary>
    internal bool IsShown =>
        NodeTransform.Exists() && NodeTransform.Object.IsActiveInHierarchy && (BitTransform == null || BitTransform.OrNone()?.Object.IsActiveInHierarchy == true);

    internal void Lift(Transform vessel)
    {
        var (position, size) = (NodeTransform.Position, NodeTransform.Size);
        BitTransform!.SetParent(TargetPath, keepWorldPose: false);
        BitTransform.SiblingIndex = TargetPos;
        CopyPlace(NodeTransform, BitTransform);
        NodeTransform.SetParent(vessel);
        // Its anchors mean something else in the vessel.
        NodeTransform.AnchorMin = NodeTransform.AnchorMax = new Vector2(0.5f);
        (NodeTransform.Size, NodeTransform.Position) = (size, position);
    }

    /// <summary>The window may change its size, and a layout its mind.</summary>
    internal void FollowPlaceholder()
    {
        if (BitTransform != null)
            (NodeTransform.Size, NodeTransform.Position) = (BitTransform.Size, BitTransform.Position);
    }

    /// <summary>When its view is gone, it goes too.</summary>
    internal void PutBack()
    {
        if (BitTransform is not { } placeholder)
            return;
        BitTransform = null;
        if (!placeholder.Exists())
        {
            NodeTransform.OrNone()?.Object.Destroy();
            return;
        }
        if (NodeTransform.Exists())
        {
            NodeTransform.SetParent(placeholder.Parent);
            (NodeTransform.SiblingIndex, NodeTransform.LocalScale) = (placeholder.SiblingIndex, Vector3.One);
            CopyPlace(placeholder, NodeTransform);
        }
        // At once: it has the target's name, and the next guide may look for that.
        placeholder.Object.DestroyNow();
        NodeTransform.OrNone()?.RefreshLayout();
    }

    static void CopyPlace(RectTransform from, RectTransform to)
    {
        (to.AnchorMin, to.AnchorMax, to.Pivot, to.SizeDelta) = (from.AnchorMin, from.AnchorMax, from.Pivot, from.SizeDelta);
        to.LocalPosition = from.LocalPosition;
    }
}

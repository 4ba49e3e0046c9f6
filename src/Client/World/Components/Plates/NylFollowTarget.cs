using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Keeps an object of the interface over a point of the scene.</summary>
public sealed class NylFollowTarget : NylFollower
{
    /// <summary>Kept for scripts: a plate shows and hides itself.</summary>
    [ForOthers]
    public void SetVisible(bool visible) { }

    public void OnEnterScene(object?[] args) { }

    protected override void Follow(Vector3 point, Camera gameCamera)
    {
        if (NylUiMgr.Instance.ViewCamera is not { } uiCamera)
            return;
        var curPosition = uiCamera.ViewportToWorld(gameCamera.WorldToViewport(point));
        var local = (Transform.Parent?.ToLocal(curPosition) ?? curPosition) with { Z = 0 };
        if (local != Transform.LocalPosition)
            Transform.LocalPosition = local;
    }
}

using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Keeps an interface object where the player sees an object of the scene.</summary>
public sealed class NetViewPosition : Component, IFrameStep
{
    /// <summary>What is followed.</summary>
    [Setting]
    public Transform? Agent { get; set; }

    [Setting]
    public Camera? GameCamera { get; set; }

    [Setting]
    public Camera? ViewCamera { get; set; }

    [ForOthers]
    public Transform mTransform => Transform;

    public void OnFrame()
    {
        if (!Agent.Exists() || !GameCamera.Exists() || !ViewCamera.Exists())
            return;
        Transform.Position = ViewCamera.ViewportToWorld(GameCamera.WorldToViewport(Agent.Position));
        Transform.LocalPosition = Transform.LocalPosition with { Z = 0 };
    }
}

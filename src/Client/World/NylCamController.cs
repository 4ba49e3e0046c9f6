using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Leads the main camera of a scene.</summary>
public sealed class NylCamController : Component
{
    public static NylCamController? Instance { get; private set; }

    public void OnLateUpdate() { }
}

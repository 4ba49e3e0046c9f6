using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Loads and switches the scenes of the world, and steps the current one.</summary>
public sealed class NylSceneMgr : Component
{
    public void OnUpdate() { }

    public void OnLateUpdate() { }
}

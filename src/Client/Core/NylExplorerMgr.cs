using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Finds, opens, keeps and releases what the game loads from its bundles.</summary>
public sealed class NylExplorerMgr : Component
{
    public void OnUpdate() { }
}

using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Drives the connections of the running game and tells when they are lost.</summary>
public sealed class NylNetMgr : Component
{
    public void OnUpdate() { }
}

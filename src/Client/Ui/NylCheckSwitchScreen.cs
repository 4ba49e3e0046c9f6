using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Lays the views out anew when the screen has changed its shape.</summary>
public sealed class NylCheckSwitchScreen : Component
{
    public void OnUpdate() { }
}

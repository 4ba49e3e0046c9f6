using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Settings that old effects carry.</summary>
public sealed class LineRendererSwitch : Component
{
    [Setting]
    public int vCount { get; set; } = 5;

    [Setting]
    public float vAnimSpeed { get; set; } = 30;
}

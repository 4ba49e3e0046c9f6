namespace Oxnyl.Engine;

/// <summary>Shines along its forward direction on what cameras show of a scene.</summary>
public sealed class Light : Component
{
    [Setting]
    public Color Color { get; set; } = Color.White;

    [Setting]
    public float Intensity { get; set; } = 1;

    /// <summary>Above 1 it lifts the weak parts of its colour.</summary>
    public float Gamma { get; set; } = 1;

    /// <summary>The layers on which it shines, one bit each.</summary>
    [Setting]
    public int CullingMask { get; set; } = -1;
}

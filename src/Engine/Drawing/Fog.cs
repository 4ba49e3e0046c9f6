namespace Oxnyl.Engine;

/// <summary>Lets the solids of a scene fade into a colour with their distance from the camera, each as a whole.</summary>
public sealed class Fog : Component
{
    [Setting]
    public Color Color { get; set; } = Color.White;

    /// <summary>Where it begins, and where nothing else is seen.</summary>
    [Setting]
    public float Near { get; set; } = 10;

    [Setting]
    public float Far { get; set; } = 100;

    /// <summary>What lies over a solid at this distance, with the colour that lies over it anyway.</summary>
    internal Color Over(Color flash, float distance)
    {
        float cover = Math.Clamp((distance - Near) / Math.Max(Far - Near, 1e-3f), 0, 1) * Color.A;
        float both = 1 - (1 - cover) * (1 - flash.A);
        return cover == 0 ? flash : Color.Lerp(flash, Color, cover / both).WithAlpha(both);
    }

    protected override void OnCreated() => World.Current.Drawing.Fog = this;
}

using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Makes the light on its object the sun of a level. It shines on the place; figures have their own light.</summary>
public sealed class NylSceneMainLight : Component
{
    [Setting]
    public float GammaCorrect { get; set; } = 1;

    protected override void OnCreated()
    {
        if (Object.GetComponent<Light>() is not { } light)
            return;
        light.CullingMask = Layers.Mask("Detail", "T4MTerrain", "Background", "Default");
        light.Gamma = GammaCorrect;
        World.Current.Drawing.Sun = light;
    }
}

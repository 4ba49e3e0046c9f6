using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Fits the trails of an effect to its size. Particles follow the size of their object anyway.</summary>
public sealed class ParticleScalerEx : Component
{
    [Setting]
    public float particleScale { get; set; } = 1;

    [Setting]
    [ForOthers]
    public bool alsoScaleGameobject { get; set; } = true;

    public float prevScale { get; private set; }

    [ForOthers]
    public void ScaleShurikenSystems(float factor) { }

    [ForOthers]
    public void ScaleTrailRenderers(float factor)
    {
        foreach (var trail in Object.GetComponentsBelow<Trail>(includeInactive: false))
            (trail.StartWidth, trail.EndWidth) = (trail.StartWidth * factor, trail.EndWidth * factor);
    }

    protected override void OnStart() => prevScale = particleScale;
}

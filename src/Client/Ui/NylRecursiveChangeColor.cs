using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Hands its colour down to all that is drawn on its object and below.</summary>
public class NylRecursiveChangeColor : Component, ILateFrameStep
{
    readonly List<Visual> _visuals = [];
    Color mPrevColor;

    /// <summary>The settings that take the colour, such as "Color" or "FlashColor", where a visual has them. Particles always start with it.</summary>
    [Setting]
    public string[] ColorProperties { get; set; } = [];

    [Setting]
    public Color Color { get; set; } = Color.White;

    public void OnLateFrame()
    {
        if (Color != mPrevColor)
            ChangeObjectColor();
    }

    protected override void OnEnabled() => ChangeObjectColor();

    void ChangeObjectColor()
    {
        mPrevColor = Color;
        foreach (var visual in Object.GetComponentsBelow(includeInactive: true, _visuals))
        {
            if (visual is Particles)
                visual.Color = Color;
            foreach (string name in ColorProperties)
            {
                if (ComponentShape.For(visual.GetType()).Find(name) is { } setting && setting.Type.IsAssignableFrom(typeof(Color)))
                    setting.Set(visual, Color);
            }
        }
        _visuals.Clear();
    }
}

/// <summary>The same for a colour whose channels may exceed 1.</summary>
public sealed class NylRecursiveChangeColorHDR : NylRecursiveChangeColor;

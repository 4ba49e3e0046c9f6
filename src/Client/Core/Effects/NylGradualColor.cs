using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Colours a text or a picture from its foot to its top.</summary>
public sealed class NylGradualColor : Component
{
    Graphic? graphic;

    [Setting]
    public Color topColor { get; set; } = Color.White;

    [Setting]
    public Color bottomColor { get; set; } = Color.Black;

    /// <summary>At which height, from 0 to 1, the colour is half-way between both.</summary>
    [Setting]
    public float center { get; set; } = 0.5f;

    /// <summary>The colour at a height from 0 to 1; it goes by the component's own colours, whatever is given.</summary>
    [ForOthers]
    public Color CenterColor(Color bottom, Color top, float t) => At(t);

    protected override void OnEnabled()
    {
        graphic ??= Object.GetComponent<Graphic>();
        if (graphic.Exists())
            graphic.ColorAt = At;
    }

    protected override void OnDisabled()
    {
        if (graphic.Exists())
            graphic.ColorAt = null;
    }

    Color At(float t)
    {
        if (center == 0)
            return bottomColor;
        if (center == 1)
            return topColor;
        var middle = Color.Lerp(bottomColor, topColor, 0.5f);
        return t < center ? Color.Lerp(bottomColor, middle, t / center) : Color.Lerp(middle, topColor, (t - center) / (1 - center));
    }
}

namespace Oxnyl.Engine;

/// <summary>Shows a share from 0 to 1.</summary>
public sealed class ProgressBar : Component
{
    float _value;

    [Setting]
    public float Value
    {
        get => _value;
        set
        {
            _value = Math.Clamp(value, 0, 1);
            if (IsCreated)
                Show();
        }
    }

    /// <summary>Reaches over its parent from the left as far as the value; an image with a fill of its own is filled instead.</summary>
    [Setting]
    public RectTransform? Fill { get; set; }

    /// <summary>Stands at the end of the filled part.</summary>
    [Setting]
    public RectTransform? Handle { get; set; }

    protected override void OnCreated() => Show();

    /// <summary>Who builds it in code sets its parts only after its creation.</summary>
    protected override void OnStart() => Show();

    void Show()
    {
        if (Handle.Exists())
        {
            Handle.AnchorMin = Handle.AnchorMin with { X = _value };
            Handle.AnchorMax = Handle.AnchorMax with { X = _value };
        }
        if (!Fill.Exists())
            return;
        if (Fill.Object.GetComponent<Image>() is { Fill: not FillKind.None } image)
            image.FillAmount = _value;
        else
            Fill.AnchorMax = Fill.AnchorMax with { X = _value };
    }
}

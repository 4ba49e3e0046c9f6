namespace Oxnyl.Engine;

/// <summary>
/// Something to press or to type into. All that lies on its object and below answers the hand at once: it brightens under the pointer, swells
/// while pressed, and is dark while the control takes no input.
/// </summary>
public abstract class Control : DrawComponent, IHoverable, IPressable, ISelectable
{
    const float Quickness = 18;

    /// <summary>Waiting that is over sooner is not shown.</summary>
    const float WaitShownAfter = 0.3f;

    bool _isHovered;
    float _light, _waited;

    [Setting]
    public bool Interactable { get; set; } = true;

    /// <summary>What it has begun is not done yet: it takes no input, and breathes if that takes longer.</summary>
    public bool IsWaiting { get; set; }

    /// <summary>The size while pressed; 1 keeps it still.</summary>
    [Setting]
    public float PressedScale { get; set; } = 1;

    /// <summary>The light under the pointer, 0 to 1.</summary>
    [Setting]
    public float HoverLight { get; set; } = 0.12f;

    public bool IsPressed { get; private set; }

    public bool IsSelected { get; private set; }

    bool ShowsSelection => IsSelected && World.Current.Pointer.ShowsSelection;

    /// <summary>Leads the keyboard here.</summary>
    public void Select() => World.Current.Pointer.Select(Object);

    public virtual void OnEnter(PointerEvent pointer) => _isHovered = true;

    public virtual void OnLeave(PointerEvent pointer) => _isHovered = false;

    public virtual void OnPress(PointerEvent pointer) => IsPressed = Interactable && !IsWaiting;

    public virtual void OnRelease(PointerEvent pointer) => IsPressed = false;

    public virtual void OnSelect() => IsSelected = true;

    public virtual void OnSelectedFrame(in InputState input) { }

    public virtual void OnDeselect() => IsSelected = false;

    protected override void OnDisabled()
    {
        IsPressed = IsSelected = _isHovered = false;
        Transform.Swell = 1;
        _light = 0;
    }

    /// <summary>The press itself shows in its first frame; the way back is eased.</summary>
    internal override void Visit(ref DrawContext context, DrawList list)
    {
        _waited = IsWaiting ? _waited + World.Current.Time.UnscaledDelta : 0;
        float light = !Interactable ? -0.45f
            : _waited > WaitShownAfter ? -0.3f + 0.15f * MathF.Cos(5 * (_waited - WaitShownAfter))
            : IsPressed ? HoverLight * 1.6f
            : _isHovered || ShowsSelection ? HoverLight : 0;
        float swell = IsPressed ? PressedScale : 1;
        if (_light != light || Transform.Swell != swell)
        {
            float share = IsPressed ? 1 : Math.Min(1, World.Current.Time.UnscaledDelta * Quickness);
            _light = Approach(_light, light, share, 0.004f);
            Transform.Swell = Approach(Transform.Swell, swell, share, 0.001f);
        }
        context.Light = Math.Clamp(context.Light + _light, -1, 1);
    }

    static float Approach(float value, float goal, float share, float near) =>
        Math.Abs(goal - value) < near ? goal : value + (goal - value) * share;
}

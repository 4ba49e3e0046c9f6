/*
 * Presses, drags and arrow keys all end in the Value setter, which writes to the ProgressBar on
 * the same object and raises Changed; the slider stores no value itself.
 */
namespace Oxnyl.Engine;

/// <summary>Lets the player set the <see cref="ProgressBar"/> of its object, by pressing into it or by dragging.</summary>
public sealed class Slider : Control, IDraggable
{
    /// <summary>The number of steps between 0 and 1; 0 for any value.</summary>
    [Setting]
    public int Steps { get; set; }

    public float Value
    {
        get => Bar?.Value ?? 0;
        set
        {
            // With 4 steps, 0.6 becomes 2.4, rounds to 2 and gives 0.5.
            float next = Math.Clamp(Steps > 0 ? MathF.Round(value * Steps) / Steps : value, 0, 1);
            // An unchanged value stops here, so a drag within one step raises nothing.
            if (Bar is not { } bar || bar.Value == next)
                return;
            bar.Value = next;
            Changed.Raise(next);
        }
    }

    public Signal<float> Changed { get; } = new();

    ProgressBar? Bar => Object.GetComponent<ProgressBar>();

    public override void OnPress(PointerEvent pointer)
    {
        base.OnPress(pointer);
        Follow(pointer);
    }

    public void OnDragBegin(PointerEvent pointer) { }

    public void OnDrag(PointerEvent pointer) => Follow(pointer);

    public void OnDragEnd(PointerEvent pointer) { }

    public override void OnSelectedFrame(in InputState input)
    {
        float step = Steps > 0 ? 1f / Steps : 0.05f;
        // Left wins when both keys are down.
        if (Interactable && (input.Keys & (ControlKeys.Left | ControlKeys.Right)) != 0)
            Value += (input.Keys & ControlKeys.Left) != 0 ? -step : step;
    }

    void Follow(PointerEvent pointer)
    {
        if (!Interactable || !pointer.PressCamera.Exists() || Object.Rect is not { } rect || !rect.TryFromPixels(pointer.Position, pointer.PressCamera, out var at))
            return;
        // The divisor of at least 1 prevents division by zero in an empty rectangle; the setter
        // clamps positions beyond the ends.
        Value = (at.X - rect.Rect.Min.X) / Math.Max(1, rect.Rect.Width);
    }
}

namespace Oxnyl.Engine;

/// <summary>Does something when it is clicked, or when Enter is pressed while the keyboard has been led to it.</summary>
public class Button : Control, IClickable
{
    bool _waitedAtPress;

    public Button() => PressedScale = 1.05f;

    public Signal Clicked { get; } = new();

    public override void OnPress(PointerEvent pointer)
    {
        base.OnPress(pointer);
        _waitedAtPress = IsWaiting;
    }

    /// <summary>A press that came while it waited counts for nothing, even if its end comes later: where frames take long, that is half a second.</summary>
    public void OnClick(PointerEvent pointer)
    {
        if (!_waitedAtPress)
            Click();
    }

    public override void OnSelectedFrame(in InputState input)
    {
        // A dialog may have come to lie over it.
        if ((input.Keys & ControlKeys.Enter) != 0 && World.Current.Pointer.EnterTarget == this && World.Current.Pointer.IsReachable(Object))
            Click();
    }

    /// <summary>As if the player had clicked it: nothing happens while it takes no input.</summary>
    public void Click()
    {
        if (!Interactable || IsWaiting || !IsActive)
            return;
        World.Current.Pointer.ButtonClicked.Raise(this);
        OnClicked();
    }

    private protected virtual void OnClicked() => Clicked.Raise();
}

namespace Oxnyl.Engine;

/// <summary>Does something when it is clicked, or when Enter is pressed while the keyboard has been led to it.</summary>
public class Button : Control, IClickable
{
    public Button() => PressedScale = 1.05f;

    /// <summary>Each of several quick clicks counts, as for a step or a page. Otherwise only the first does.</summary>
    [Setting]
    public bool Repeats { get; set; }

    public Signal Clicked { get; } = new();

    public void OnClick(PointerEvent pointer) => Click();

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

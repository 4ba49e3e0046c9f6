namespace Oxnyl.Engine;

/// <summary>Does something when it is clicked, or when Enter is pressed while the keyboard has been led to it.</summary>
public class Button : Control, IClickable
{
    public Button() => PressedScale = 1.05f;

    /// <summary>Each of several quick clicks, or strokes of Enter, counts, as for a step or a page.</summary>
    [Setting]
    public bool Repeats { get; set; }

    public Signal Clicked { get; } = new();

    public void OnClick(PointerEvent pointer) => Click();

    public override void OnSelectedFrame(in InputState input)
    {
        if ((input.Keys & ControlKeys.Enter) != 0 && World.Current.Pointer.EnterTarget == this)
            Enter();
    }

    /// <summary>As if the player had clicked it: nothing happens while it takes no input.</summary>
    public void Click()
    {
        if (!Interactable || IsWaiting || !IsActive)
            return;
        World.Current.Pointer.ButtonClicked.Raise(this);
        OnClicked();
    }

    /// <summary>Enter was meant for it. But a dialog may have come to lie over it.</summary>
    internal void Enter()
    {
        var pointer = World.Current.Pointer;
        if ((Repeats || !pointer.IsQuickEnter) && pointer.IsReachable(Object))
            Click();
    }

    private protected virtual void OnClicked() => Clicked.Raise();
}

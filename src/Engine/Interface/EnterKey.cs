namespace Oxnyl.Engine;

/// <summary>Clicks the button on its object when Enter is pressed and meant for nothing else, as long as a click by hand would reach it too.</summary>
public sealed class EnterKey : Component, ILateFrameStep
{
    SceneObject? _selected, _earlier;

    public void OnLateFrame()
    {
        var pointer = World.Current.Pointer;
        // Only controls use the key: a pond or a floor that was pressed is selected too.
        var (earlier, before, now) = (_earlier, _selected, pointer.Selected.OrNone()?.GetComponent<Control>()?.Object);
        (_earlier, _selected) = (before, now);
        // A button that was only clicked would keep the key for itself, and be pressed again by it. This is asked a frame late: a dialog that selects
        // its own button covers nothing before it has been drawn.
        if (now == before && now != earlier && now.Exists() && now.GetComponent<Button>() != null && !pointer.ShowsSelection && pointer.IsReachable(Object))
            pointer.Select(null);
        // What was selected until this frame may just have used the key.
        else if (before == null && now == null && (pointer.Input.Keys & ControlKeys.Enter) != 0 && pointer.IsReachable(Object))
            Object.GetComponent<Button>()!.Click();
    }
}

namespace Oxnyl.Engine;

/// <summary>Clicks the button on its object when Enter is pressed and meant for nothing else, as long as a click by hand would reach it too.</summary>
public sealed class EnterKey : Component, ILateFrameStep
{
    Control? _before;

    public void OnLateFrame()
    {
        var pointer = World.Current.Pointer;
        var (before, now) = (_before, pointer.EnterTarget);
        _before = now;
        // What had the key until this frame may just have used it.
        if (before == null && now == null && (pointer.Input.Keys & ControlKeys.Enter) != 0)
            Object.GetComponent<Button>()!.Enter();
    }
}

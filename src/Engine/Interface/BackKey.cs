namespace Oxnyl.Engine;

/// <summary>Clicks the button on its object when Escape is pressed, as long as a click by hand would reach it too.</summary>
public sealed class BackKey : Component, IFrameStep
{
    /// <summary>Clicked instead, where the key does not mean the same as a click.</summary>
    [Setting]
    public Button? Button { get; set; }

    public void OnFrame()
    {
        var pointer = World.Current.Pointer;
        if ((pointer.Input.Keys & ControlKeys.Escape) != 0 && pointer.IsReachable(Object))
            (Button ?? Object.GetComponent<Button>())!.Click();
    }
}

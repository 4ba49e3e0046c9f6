namespace Oxnyl.Engine;

/// <summary>Clicks the button on its object when a character is typed outside of a field, as long as a click by hand would reach it too.</summary>
public sealed class LetterKey : Component, IFrameStep
{
    [Setting]
    public string Letter { get; set; } = "";

    public void OnFrame()
    {
        var pointer = World.Current.Pointer;
        if (pointer.Input.Typed is { Length: > 0 } typed && typed.Contains(Letter, StringComparison.OrdinalIgnoreCase)
            && pointer.Selected.OrNone()?.GetComponent<InputField>() == null && pointer.IsReachable(Object))
        {
            Object.GetComponent<Button>()!.Click();
        }
    }
}

namespace Oxnyl.Engine;

/// <summary>
/// Notices presses of the left mouse button that were over before the window looked: a tap on a touchpad, or any click while frames take long. The window
/// itself only knows how the button stands at the end of a frame.
/// </summary>
interface IQuickClicks : IDisposable
{
    /// <summary>Whether the button was pressed since the last call, in this window or anywhere.</summary>
    bool TakePress();
}

using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>Shows which part of an upright scroll view is seen, and lets the player drag it. It is gone while all fits.</summary>
public sealed class ScrollBar : Control, IDraggable, ILateFrameStep
{
    const float ShortestHandle = 56;

    /// <summary>How far above its middle the handle was taken.</summary>
    float _grip;

    [Setting]
    public ScrollView? View { get; set; }

    /// <summary>A child that holds on to the bar's top.</summary>
    [Setting]
    public RectTransform? Handle { get; set; }

    float Travel => Object.Rect!.Size.Y - Handle!.Size.Y;

    public void OnLateFrame()
    {
        if (!View.Exists() || !Handle.Exists())
            return;
        float seen = View.Object.Rect!.Size.Y, whole = View.Content.OrNone()?.Size.Y ?? 0, length = Object.Rect!.Size.Y;
        bool isNeeded = View.IsVertical && whole > seen + 1;
        var group = Object.GetOrAddComponent<Group>();
        (group.Alpha, group.IsTouchable) = (isNeeded ? 1 : 0, isNeeded);
        if (!isNeeded)
            return;
        Handle.Size = Handle.Size with { Y = Math.Min(length, Math.Max(ShortestHandle, length * seen / whole)) };
        Handle.AnchoredPosition = new Vector2(0, (Math.Clamp(View.VerticalPosition, 0, 1) - 1) * Travel);
    }

    /// <summary>A press beside the handle fetches it.</summary>
    public override void OnPress(PointerEvent pointer)
    {
        base.OnPress(pointer);
        if (!TryFindDepth(pointer, out float depth))
            return;
        _grip = Handle!.Size.Y / 2 - Handle.AnchoredPosition.Y - depth;
        if (Math.Abs(_grip) > Handle.Size.Y / 2)
        {
            _grip = 0;
            OnDrag(pointer);
        }
    }

    public void OnDragBegin(PointerEvent pointer) { }

    public void OnDrag(PointerEvent pointer)
    {
        if (TryFindDepth(pointer, out float depth))
            View!.VerticalPosition = 1 - Math.Clamp((depth + _grip - Handle!.Size.Y / 2) / Math.Max(1, Travel), 0, 1);
    }

    public void OnDragEnd(PointerEvent pointer) { }

    /// <summary>How far below the bar's top the pointer is.</summary>
    bool TryFindDepth(PointerEvent pointer, out float depth)
    {
        depth = 0;
        if (!View.Exists() || !Handle.Exists() || !pointer.PressCamera.Exists() || !Object.Rect!.TryFromPixels(pointer.Position, pointer.PressCamera, out var at))
            return false;
        depth = Object.Rect.Rect.Max.Y - at.Y;
        return true;
    }
}

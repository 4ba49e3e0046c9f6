using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>
/// What the pointer does. There is one for all events, and its values stay live: who keeps it while the pointer is down reads the present place.
/// </summary>
public sealed class PointerEvent
{
    /// <summary>In pixels of the window, from its lower left corner, as cameras count them.</summary>
    public Vector2 Position { get; internal set; }

    /// <summary>The way since the last frame, in pixels.</summary>
    public Vector2 Delta { get; internal set; }

    public Vector2 PressPosition { get; internal set; }

    public bool IsDown { get; internal set; }

    /// <summary>Notches of the wheel, away from the player positive.</summary>
    public float Wheel { get; internal set; }

    /// <summary>What lies under the pointer, and the camera that shows it.</summary>
    public SceneObject? Target { get; internal set; }

    public Camera? Camera { get; internal set; }

    /// <summary>What took the press, and the camera that showed it.</summary>
    public SceneObject? Pressed { get; internal set; }

    public Camera? PressCamera { get; internal set; }

    /// <summary>What is being dragged.</summary>
    public SceneObject? Dragged { get; internal set; }
}

/// <summary>
/// Components with these interfaces get the pointer's events. Each event goes to the touched object, or to the nearest one above it that takes
/// events of its kind.
/// </summary>
public interface IClickable
{
    void OnClick(PointerEvent pointer);
}

public interface IPressable
{
    void OnPress(PointerEvent pointer);

    /// <summary>Also when the pointer has left the object, and when dragging takes the pointer away from it.</summary>
    void OnRelease(PointerEvent pointer);
}

public interface IHoverable
{
    void OnEnter(PointerEvent pointer);

    void OnLeave(PointerEvent pointer);
}

public interface IDraggable
{
    /// <summary>The pointer went down on the object, or on something that lies on it; it may come to be dragged.</summary>
    void OnGrip(PointerEvent pointer) { }

    void OnDragBegin(PointerEvent pointer);

    void OnDrag(PointerEvent pointer);

    void OnDragEnd(PointerEvent pointer);
}

/// <summary>Takes what is dragged and let go over it.</summary>
public interface IDropTarget
{
    void OnDrop(PointerEvent pointer);
}

public interface IScrollable
{
    void OnScroll(PointerEvent pointer);
}

/// <summary>Can be the selected object, which the keyboard works on.</summary>
public interface ISelectable
{
    void OnSelect();

    /// <summary>Every frame while selected.</summary>
    void OnSelectedFrame(in InputState input);

    void OnDeselect();
}

/// <summary>
/// Has a say in whether its object is touched. Every filter under the pointer is asked once a frame, whatever lies on top of it, so that it can
/// also observe.
/// </summary>
public interface IHitFilter
{
    bool IsHit(Vector2 pixel, Camera camera);
}

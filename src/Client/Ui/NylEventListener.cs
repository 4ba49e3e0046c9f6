using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Hands all that the pointer does to its object on to callbacks.</summary>
public sealed class NylEventListener : Component, IClickable, IPressable, IHoverable, ISelectable, IDraggable, IDropTarget
{
    /// <summary>Takes the object that the listener sits on.</summary>
    public delegate void VoidDelegate(SceneObject obj);

    /// <summary>Takes what the pointer does, and the object that the listener sits on.</summary>
    public delegate void VoidDragDelegate(PointerEvent pointer, SceneObject obj);

    public VoidDelegate? onClick;
    public VoidDelegate? onDown;
    public VoidDelegate? onUp;
    public VoidDelegate? onSelect;
    public VoidDelegate? onUpdateSelect;
    public VoidDelegate? onDeselect;

    /// <summary>Called after <see cref="onClick"/>.</summary>
    public VoidDragDelegate? onNewClick;
    public VoidDragDelegate? onEnter;
    public VoidDragDelegate? onExit;
    public VoidDragDelegate? onBeginDrag;
    public VoidDragDelegate? onDrag;
    public VoidDragDelegate? onEndDrag;
    public VoidDragDelegate? onDrop;

    /// <summary>The listener of an object, made when it has none. The graphic takes touches from now on.</summary>
    public static NylEventListener Get(Graphic graphic)
    {
        graphic.IsTouchTarget = true;
        return graphic.Object.GetOrAddComponent<NylEventListener>();
    }

    public static NylEventListener Get(SceneObject obj) => Get(GetGraphic(obj));

    public static NylEventListener Get(Transform transform) => Get(transform.Object);

    /// <summary>The object's graphic; one that shows nothing when it has none.</summary>
    public static Graphic GetGraphic(SceneObject obj)
    {
        var graphic = obj.GetComponent<Graphic>() ?? obj.AddComponent<TouchArea>();
        graphic.IsTouchTarget = true;
        return graphic;
    }

    public void OnClick(PointerEvent pointer)
    {
        onClick?.Invoke(Object);
        onNewClick?.Invoke(pointer, Object);
    }

    public void OnPress(PointerEvent pointer) => onDown?.Invoke(Object);

    public void OnRelease(PointerEvent pointer) => onUp?.Invoke(Object);

    public void OnEnter(PointerEvent pointer) => onEnter?.Invoke(pointer, Object);

    public void OnLeave(PointerEvent pointer) => onExit?.Invoke(pointer, Object);

    public void OnSelect() => onSelect?.Invoke(Object);

    public void OnSelectedFrame(in InputState input) => onUpdateSelect?.Invoke(Object);

    public void OnDeselect() => onDeselect?.Invoke(Object);

    public void OnDragBegin(PointerEvent pointer) => onBeginDrag?.Invoke(pointer, Object);

    public void OnDrag(PointerEvent pointer) => onDrag?.Invoke(pointer, Object);

    public void OnDragEnd(PointerEvent pointer) => onEndDrag?.Invoke(pointer, Object);

    public void OnDrop(PointerEvent pointer) => onDrop?.Invoke(pointer, Object);
}

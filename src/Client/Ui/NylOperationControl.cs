using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Takes presses and drags, so that nothing behind its object gets them.</summary>
public sealed class NylOperationControl : Component, IPressable, IDraggable
{
    public void OnPress(PointerEvent pointer) { }

    public void OnRelease(PointerEvent pointer) { }

    public void OnDragBegin(PointerEvent pointer) { }

    public void OnDrag(PointerEvent pointer) { }

    public void OnDragEnd(PointerEvent pointer) { }
}

using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>Finds what the pointer touches in the last picture, and tells it; leads the keyboard to the selected object.</summary>
public sealed class PointerSystem
{
    /// <summary>A click that comes sooner after another one belongs to the same series.</summary>
    public const double QuickSeconds = 0.45;

    /// <summary>A button that is held longer than that is not pressed in haste.</summary>
    const double ClickSeconds = 0.1;

    /// <summary>An impatient hand is back on the same button sooner than that, and means it once.</summary>
    const double CalmSeconds = 0.3;

    readonly World _world;
    readonly PointerEvent _event = new();
    readonly List<SceneObject> _filtered = [];
    InputState _input = new() { Typed = "" };
    SceneObject? _hovered;
    SceneObject? _clicked;
    SceneObject? _draggable;
    bool _isPressed, _isSelectedByHand;

    /// <summary>
    /// What could be pressed around the hand when it began a series of quick clicks. What has come there since was not meant by them: neither does the
    /// second half of a double click press what the first has uncovered, nor does a hand that goes on firing answer a question that appears under it.
    /// </summary>
    readonly HashSet<SceneObject?> _around = [];

    /// <summary>The place and end of the last click.</summary>
    (Vector2 Place, double Time) _last = (default, double.NegativeInfinity);

    /// <summary>The button that was clicked last, when the click that counted began there, and when the hand was last there.</summary>
    (SceneObject? Button, double Counted, double End) _clicks = (null, double.NegativeInfinity, double.NegativeInfinity);

    double _pressedAt;

    /// <summary>The press under way came too soon after such a click. It counts only on what is made for repetition.</summary>
    bool _isRepeated;

    double _lastEnter = double.NegativeInfinity;

    internal PointerSystem(World world) => _world = world;

    /// <summary>What the player's hands did since the last frame, also while nothing listens.</summary>
    public ref readonly InputState Input => ref _input;

    /// <summary>The pointer went down, or up, in this frame.</summary>
    public bool WentDown { get; private set; }

    public bool WentUp { get; private set; }

    /// <summary>The press was meant for what lay there before, so nothing takes it, unless it lasts.</summary>
    public bool IsWithheld { get; private set; }

    /// <summary>Where the pointer is, in pixels of the window from its lower left corner.</summary>
    public Vector2 Position => _input.Pointer;

    /// <summary>Any button was clicked, by hand or by key.</summary>
    public Signal<Button> ButtonClicked { get; } = new();

    /// <summary>What the keyboard works on.</summary>
    public SceneObject? Selected { get; private set; }

    /// <summary>The control that Enter is meant for. A button that was only clicked is not: the key would press it again.</summary>
    internal Control? EnterTarget => Selected.OrNone()?.GetComponent<Control>() is { } control && !(_isSelectedByHand && control is Button) ? control : null;

    /// <summary>Enter follows an earlier one so quickly that it is no answer to what that has brought. As with clicks, the series counts once.</summary>
    internal bool IsQuickEnter { get; private set; }

    /// <summary>The selection came from the keyboard, so the player must see where it is.</summary>
    internal bool ShowsSelection { get; private set; }

    internal int Switches { get; set; }

    /// <summary>Selects the object, or the nearest one above it that can be; none deselects.</summary>
    public void Select(SceneObject? target) => Select(target, byHand: false);

    void Select(SceneObject? target, bool byHand)
    {
        _isSelectedByHand = byHand;
        var next = FindHandler<ISelectable>(target);
        if (next == Selected)
            return;
        var before = Selected;
        Selected = next;
        Send<ISelectable>(before, static (handler, _) => handler.OnDeselect());
        if (Selected == next)
            Send<ISelectable>(next, static (handler, _) => handler.OnSelect());
    }

    /// <summary>Selects the next control that can be reached, in the order of the picture.</summary>
    public void SelectNext(bool backwards = false) => SelectNext(backwards, static _ => true);

    /// <summary>What a touch at this point of the window would meet.</summary>
    public SceneObject? TargetAt(Vector2 pixel) => FindTarget(pixel, asksFilters: false, out _);

    internal void SelectNext(bool backwards, Func<Control, bool> isWanted)
    {
        var entries = _world.Drawing.Shown.Entries;
        int current = -1;
        for (int i = 0; i < entries.Length && current < 0 && Selected.Exists(); i++)
        {
            if (entries[i].Visual.Exists() && FindHandler<Control>(entries[i].Visual.Object) == Selected)
                current = i;
        }
        int step = backwards ? -1 : 1;
        if (current < 0)
            current = backwards ? 0 : -1;
        for (int i = 1; i <= entries.Length; i++)
        {
            var visual = entries[((current + i * step) % entries.Length + entries.Length) % entries.Length].Visual;
            if (!visual.Exists() || FindHandler<Control>(visual.Object) is not { } found || found == Selected
                || !isWanted(found.GetComponent<Control>()!) || !IsReachable(found))
                continue;
            Select(found);
            ShowsSelection = true;
            return;
        }
    }

    internal void Step()
    {
        bool wasDown = _input.IsPointerDown;
        var before = _input.Pointer;
        _input = _world.Input.Read();
        WentDown = _input.IsPointerDown && !wasDown;
        WentUp = !_input.IsPointerDown && wasDown;
        if (WentUp)
        {
            // Who fires drags, too, as he follows a fish.
            bool isClick = _event.Dragged == null || _event.Dragged == _event.Pressed;
            _last = (_input.Pointer, isClick ? _world.Time.Now : double.NegativeInfinity);
        }
        if (Switches == 0)
        {
            Release(isCancelled: true);
            Hover(null);
            return;
        }
        _event.Position = _input.Pointer;
        _event.Delta = _input.Pointer - before;
        _event.IsDown = _input.IsPointerDown;
        _event.Wheel = _input.Wheel;
        // A hand that clicks quickly wanders further than a finger that is down, but not to the next button.
        bool isQuick = IsQuickAfter(_last.Time) && IsNear(_last.Place, 3 * Slack), begins = WentDown || _isPressed && IsWithheld && !isQuick;
        if (begins)
        {
            if (!isQuick)
                LookAround();
            (_isPressed, IsWithheld) = (true, !_around.Contains(PressableAt(_event.Position)));
        }
        _event.Target = FindTarget(_input.Pointer, asksFilters: true, out var camera);
        _event.Camera = camera;
        Hover(FindHandler<IHoverable>(_event.Target));
        if (begins && !IsWithheld)
            Press(isQuick);
        else if (_isPressed)
            Drag();
        if (WentUp)
            Release(isCancelled: false);
        if (_input.Wheel != 0)
            Send<IScrollable>(FindHandler<IScrollable>(_event.Target), static (handler, pointer) => handler.OnScroll(pointer));
        StepKeyboard();
    }

    /// <summary>The topmost touchable object at a point of the window.</summary>
    internal SceneObject? FindTarget(Vector2 pixel, bool asksFilters, out Camera? camera)
    {
        SceneObject? top = null;
        camera = null;
        _filtered.Clear();
        var cameras = _world.Drawing.Cameras;
        var entries = _world.Drawing.Shown.Entries;
        for (int c = cameras.Count - 1; c >= 0; c--)
        {
            var seenBy = cameras[c];
            if (!seenBy.IsActive || seenBy.TargetTexture != null || !seenBy.Pixels.Contains(pixel))
                continue;
            var ray = seenBy.PixelsToRay(pixel);
            var onPlane = ray.Direction.Z == 0 ? ray.Origin : ray.At(-ray.Origin.Z / ray.Direction.Z);
            for (int i = entries.Length - 1; i >= 0; i--)
            {
                ref readonly var entry = ref entries[i];
                if (entry.Visual is not Graphic { IsTouchTarget: true } graphic || !entry.Context.IsTouchable || entry.Context.Canvas == null
                    || !graphic.IsActive || (seenBy.CullingMask >> graphic.Object.Layer & 1) == 0
                    || entry.Context.Clip is { } clip && !clip.Contains(new Vector2(onPlane.X, onPlane.Y))
                    || !ray.TryMeetPlane(graphic.Transform.ToWorldMatrix, out var local) || !graphic.Contains(local))
                    continue;
                if (asksFilters && !PassesFilters(graphic.Object, pixel, seenBy))
                    continue;
                if (top != null)
                    continue;
                top = graphic.Object;
                camera = seenBy;
                if (!asksFilters)
                    return top;
            }
        }
        return top;
    }

    static SceneObject? FindHandler<T>(SceneObject? from)
        where T : class
    {
        if (!from.Exists())
            return null;
        for (var at = from.Transform; at != null; at = at.Parent)
        {
            foreach (var component in at.Object.ComponentList)
            {
                if (component is T && component.IsActive)
                    return at.Object;
            }
        }
        return null;
    }

    /// <summary>An object with several targets, or under several cameras, is asked once.</summary>
    bool PassesFilters(SceneObject obj, Vector2 pixel, Camera camera)
    {
        bool passes = true, asks = false;
        var components = obj.ComponentList;
        for (int i = 0; i < components.Count; i++)
        {
            if (components[i] is not IHitFilter filter || !components[i].IsActive)
                continue;
            if (!asks && _filtered.Contains(obj))
                return false;
            asks = true;
            try
            {
                passes &= filter.IsHit(pixel, camera);
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }
        if (asks)
            _filtered.Add(obj);
        return passes;
    }

    void Hover(SceneObject? next)
    {
        if (next == _hovered)
            return;
        var before = _hovered;
        _hovered = next;
        Send<IHoverable>(before, static (handler, pointer) => handler.OnLeave(pointer));
        Send<IHoverable>(next, static (handler, pointer) => handler.OnEnter(pointer));
    }

    void Press(bool isQuick)
    {
        _event.PressPosition = _event.Position;
        _event.PressCamera = _event.Camera;
        var pressed = FindHandler<IPressable>(_event.Target);
        _pressedAt = _world.Time.Now;
        // A press that was withheld and lasts is no click.
        _clicked = WentDown ? FindHandler<IClickable>(_event.Target) : null;
        _isRepeated = _clicked != null && _clicked == _clicks.Button && (IsSoonAfter(_clicks.Counted, QuickSeconds) || IsSoonAfter(_clicks.End, CalmSeconds));
        // Also while it waits for an answer.
        if (_clicked == _clicks.Button)
            _clicks.End = _pressedAt;
        _event.Pressed = pressed;
        _draggable = FindHandler<IDraggable>(_event.Target);
        ShowsSelection = false;
        // The first click may have led the keyboard on, such as into a field.
        if (!_isRepeated && !(isQuick && pressed == null))
            Select(_event.Target, byHand: true);
        Send<IDraggable>(_draggable, static (handler, pointer) => handler.OnGrip(pointer));
        Send<IPressable>(_event.Pressed, static (handler, pointer) => handler.OnPress(pointer));
        // What it takes up only while it is pressed was not meant by the press.
        if (_clicked.OrNone()?.GetComponent<Control>() is { IsPressed: false })
            _clicked = null;
    }

    /// <summary>A series of clicks begins here.</summary>
    void LookAround()
    {
        _around.Clear();
        for (int x = -1; x <= 1; x++)
        {
            for (int y = -1; y <= 1; y++)
                _around.Add(PressableAt(_event.Position + new Vector2(x, y) * 3 * Slack));
        }
    }

    SceneObject? PressableAt(Vector2 pixel) => FindHandler<IPressable>(TargetAt(pixel));

    bool IsQuickAfter(double last) => IsSoonAfter(last, QuickSeconds);

    /// <summary>What came in this frame may have come at any moment of it.</summary>
    bool IsSoonAfter(double last, double seconds) => _world.Time.Now - _world.Time.Delta < last + seconds;

    /// <summary>How far a finger may slip, in pixels, before it drags.</summary>
    float Slack => Math.Max(6, _world.Drawing.Device.Size.Y / 90);

    bool HasSlipped => !IsNear(_event.PressPosition, Slack);

    bool IsNear(Vector2 place, float distance) => Vector2.DistanceSquared(_event.Position, place) <= distance * distance;

    void Drag()
    {
        if (_event.Dragged == null && _draggable.Exists() && HasSlipped)
        {
            _event.Dragged = _draggable;
            Send<IDraggable>(_draggable, static (handler, pointer) => handler.OnDragBegin(pointer));
            // A list that is dragged by one of its buttons must not press it in the end.
            if (_event.Pressed != _draggable)
                ReleasePressed();
            if (_clicked != _draggable)
                _clicked = null;
        }
        if (_event.Dragged != null && _event.Delta != Vector2.Zero)
            Send<IDraggable>(_event.Dragged, static (handler, pointer) => handler.OnDrag(pointer));
    }

    void ReleasePressed()
    {
        var pressed = _event.Pressed;
        Send<IPressable>(pressed, static (handler, pointer) => handler.OnRelease(pointer));
        _event.Pressed = null;
    }

    void Release(bool isCancelled)
    {
        if (!_isPressed)
            return;
        _isPressed = false;
        var (clicked, dragged) = (_clicked, _event.Dragged);
        (_clicked, _draggable) = (null, null);
        ReleasePressed();
        // A button that moves or shrinks away from a quiet pointer was still meant.
        if (!isCancelled && clicked.Exists() && clicked.IsActiveInHierarchy && (FindHandler<IClickable>(_event.Target) == clicked || !HasSlipped))
        {
            var button = clicked.GetComponent<Button>();
            if (button != null)
                _clicks = (clicked, _isRepeated ? _clicks.Counted : _pressedAt, Math.Max(_pressedAt, _world.Time.Now - ClickSeconds));
            if (!_isRepeated || button is { Repeats: true })
                Send<IClickable>(clicked, static (handler, pointer) => handler.OnClick(pointer));
        }
        if (dragged != null)
        {
            if (!isCancelled)
                Send<IDropTarget>(FindHandler<IDropTarget>(_event.Target), static (handler, pointer) => handler.OnDrop(pointer));
            Send<IDraggable>(dragged, static (handler, pointer) => handler.OnDragEnd(pointer));
        }
        _event.Dragged = null;
    }

    void StepKeyboard()
    {
        if (Selected != null && (!Selected.Exists() || !Selected.IsActiveInHierarchy))
            Select(null);
        if ((_input.Keys & ControlKeys.Enter) != 0)
            (IsQuickEnter, _lastEnter) = (IsQuickAfter(_lastEnter), _world.Time.Now);
        // The letters of a frame come before its Tab: they were typed for the field that is left.
        Send<ISelectable>(Selected, static (handler, _) => handler.OnSelectedFrame(World.Current.Pointer.Input));
        if ((_input.Keys & ControlKeys.Tab) != 0)
            SelectNext((_input.Keys & ControlKeys.Shift) != 0);
    }

    /// <summary>Whether a touch on its middle would meet it: not under a dialog, nor scrolled out of sight.</summary>
    internal bool IsReachable(SceneObject control)
    {
        if (!control.GetComponent<Control>()!.Interactable)
            return false;
        var middle = control.Rect?.Rect.Center ?? Vector2.Zero;
        var point = control.Transform.ToWorld(new Vector3(middle, 0));
        foreach (var camera in _world.Drawing.Cameras)
        {
            if (camera.IsActive && (camera.CullingMask >> control.Layer & 1) != 0
                && FindHandler<Control>(TargetAt(camera.WorldToPixels(point))) == control)
                return true;
        }
        return false;
    }

    void Send<T>(SceneObject? to, Action<T, PointerEvent> call)
        where T : class
    {
        if (!to.Exists())
            return;
        var components = to.ComponentList;
        for (int i = 0; i < components.Count; i++)
        {
            if (components[i] is not T handler || !components[i].IsActive)
                continue;
            try
            {
                call(handler, _event);
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }
    }
}

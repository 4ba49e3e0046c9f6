using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>Moves a content that is larger than its own rectangle, by dragging and with the wheel.</summary>
public sealed class ScrollView : Component, IDraggable, IScrollable, ILateFrameStep
{
    const float Slowing = 4, Return = 14, SlowestPixels = 12, NotchLength = 120;

    RectTransform? _content;
    Vector2 _velocity;
    Vector2 _grip;
    Vector2 _placeAtGrip;
    Vector2 _placeBefore;
    Vector2 _told = new(float.NaN);
    bool _isDragged;

    [Setting]
    public RectTransform? Content
    {
        get => _content;
        set
        {
            _content = value;
            _velocity = default;
        }
    }

    [Setting]
    public bool IsHorizontal { get; set; }

    [Setting]
    public bool IsVertical { get; set; } = true;

    /// <summary>Glides on after a swing.</summary>
    [Setting]
    public bool HasInertia { get; set; } = true;

    /// <summary>Can be pulled a little beyond its ends.</summary>
    [Setting]
    public bool IsElastic { get; set; } = true;

    /// <summary>Called with <see cref="NormalizedPosition"/> whenever it has changed.</summary>
    public Signal<Vector2> Scrolled { get; } = new();

    /// <summary>0 at the left and lower end of the content, 1 at the right and upper one.</summary>
    public Vector2 NormalizedPosition
    {
        get
        {
            var (room, place) = Measure();
            return new Vector2(room.X > 0 ? place.X / room.X : 0, room.Y > 0 ? place.Y / room.Y : 1);
        }
        set
        {
            _velocity = default;
            var (room, place) = Measure();
            Move(place - new Vector2(room.X > 0 ? value.X * room.X : 0, room.Y > 0 ? value.Y * room.Y : room.Y));
            Tell();
        }
    }

    public float HorizontalPosition
    {
        get => NormalizedPosition.X;
        set => NormalizedPosition = new Vector2(value, NormalizedPosition.Y);
    }

    /// <summary>1 shows the top.</summary>
    public float VerticalPosition
    {
        get => NormalizedPosition.Y;
        set => NormalizedPosition = new Vector2(NormalizedPosition.X, value);
    }

    Vector2 Axes => new(IsHorizontal ? 1 : 0, IsVertical ? 1 : 0);

    /// <summary>A touch holds a gliding content.</summary>
    public void OnGrip(PointerEvent pointer) => _velocity = default;

    public void OnDragBegin(PointerEvent pointer)
    {
        if (!_content.Exists() || !TryFind(pointer.PressPosition, pointer, out _grip))
            return;
        _isDragged = true;
        _placeAtGrip = _placeBefore = _content.AnchoredPosition;
        _velocity = default;
    }

    public void OnDrag(PointerEvent pointer)
    {
        if (!_isDragged || !_content.Exists() || !TryFind(pointer.Position, pointer, out var at))
            return;
        _content.AnchoredPosition = _placeAtGrip + (at - _grip) * Axes;
        var beyond = Excess();
        // Beyond an end the content follows half as far, or not at all.
        Move(beyond * (IsElastic ? -0.5f : -1));
    }

    public void OnDragEnd(PointerEvent pointer)
    {
        _isDragged = false;
        if (!HasInertia)
            _velocity = default;
    }

    public void OnScroll(PointerEvent pointer)
    {
        // One notch moves by a fixed way: a glide of this speed ends there.
        var way = IsVertical ? new Vector2(0, -pointer.Wheel) : new Vector2(pointer.Wheel, 0);
        if (Vector2.Dot(_velocity, way) < 0)
            _velocity = default;
        _velocity += way * Axes * NotchLength * Slowing;
    }

    public void OnLateFrame()
    {
        float seconds = World.Current.Time.UnscaledDelta;
        if (!_content.Exists() || seconds <= 0)
            return;
        if (_isDragged)
        {
            var speed = (_content.AnchoredPosition - _placeBefore) / seconds;
            _velocity = Vector2.Lerp(_velocity, speed, Math.Min(1, seconds * 15));
            _placeBefore = _content.AnchoredPosition;
        }
        else
            Glide(seconds);
        Tell();
    }

    /// <summary>Also the gaps between the things in it can be gripped.</summary>
    protected override void OnCreated()
    {
        if (Object.GetComponent<Graphic>() == null)
            Object.AddComponent<TouchArea>();
    }

    protected override void OnDisabled()
    {
        _isDragged = false;
        _velocity = default;
    }

    void Glide(float seconds)
    {
        var beyond = Excess();
        if (beyond == Vector2.Zero && _velocity == Vector2.Zero)
            return;
        if (beyond != Vector2.Zero)
        {
            // The spring back to an end takes over from the glide that led beyond it.
            _velocity *= MathF.Exp(-Return * seconds);
            var back = beyond.Length() < 0.5f ? beyond : beyond * (1 - MathF.Exp(-Return * seconds));
            Move(-back);
        }
        Move(_velocity * seconds);
        _velocity *= MathF.Exp(-Slowing * seconds);
        if (!IsElastic)
            Move(-Excess());
        if (_velocity.Length() >= SlowestPixels)
            return;
        _velocity = default;
        // At rest on whole units, so that pictures stay as sharp as text.
        if (Excess() == Vector2.Zero)
            _content!.AnchoredPosition = new Vector2(MathF.Round(_content.AnchoredPosition.X), MathF.Round(_content.AnchoredPosition.Y));
    }

    void Move(Vector2 way)
    {
        if (way != Vector2.Zero && _content.Exists())
            _content.AnchoredPosition += way * Axes;
    }

    void Tell()
    {
        var now = NormalizedPosition;
        if (now == _told)
            return;
        bool isFirst = float.IsNaN(_told.X);
        _told = now;
        if (!isFirst)
            Scrolled.Raise(now);
    }

    /// <summary>How far the content has been drawn beyond its end, on each axis; one that fits rests at its upper left corner.</summary>
    Vector2 Excess()
    {
        var (room, place) = Measure();
        return new Vector2(
            room.X <= 0 ? -place.X : place.X < 0 ? -place.X : Math.Min(0, room.X - place.X),
            room.Y <= 0 ? room.Y - place.Y : place.Y < 0 ? -place.Y : Math.Min(0, room.Y - place.Y)) * Axes;
    }

    /// <summary>How much larger the content is than the view, and how much of it lies left of and below the view.</summary>
    (Vector2 Room, Vector2 Place) Measure()
    {
        if (!_content.Exists() || Object.Rect is not { } view)
            return default;
        var min = view.ToLocal(_content.ToWorld(new Vector3(_content.Rect.Min, 0)));
        var max = view.ToLocal(_content.ToWorld(new Vector3(_content.Rect.Max, 0)));
        return (new Vector2(max.X - min.X, max.Y - min.Y) - view.Rect.Size, view.Rect.Min - new Vector2(min.X, min.Y));
    }

    bool TryFind(Vector2 pixel, PointerEvent pointer, out Vector2 at)
    {
        at = default;
        return pointer.PressCamera.Exists() && Object.Rect is { } rect && rect.TryFromPixels(pixel, pointer.PressCamera, out at);
    }
}

using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>
/// The transform of an interface object: a rectangle, y up, measured in canvas units. The anchors are points of the parent's rectangle
/// (0 to 1); the offsets hold the distance of the own corners from them.
/// </summary>
public sealed class RectTransform : Transform
{
    Vector2 _anchorMin = new(0.5f);
    Vector2 _anchorMax = new(0.5f);
    Vector2 _pivot = new(0.5f);
    Vector2 _anchoredPosition;
    Vector2 _sizeDelta = new(100);
    float _z;
    Vector2 _size;
    bool _isSizeKnown;

    [Setting]
    public Vector2 AnchorMin
    {
        get => _anchorMin;
        set => Change(ref _anchorMin, value);
    }

    [Setting]
    public Vector2 AnchorMax
    {
        get => _anchorMax;
        set => Change(ref _anchorMax, value);
    }

    /// <summary>The point of the own rectangle that the position names.</summary>
    [Setting]
    public Vector2 Pivot
    {
        get => _pivot;
        set => Change(ref _pivot, value);
    }

    /// <summary>The pivot, seen from the anchors.</summary>
    [Setting]
    public Vector2 AnchoredPosition
    {
        get => _anchoredPosition;
        set
        {
            if (_anchoredPosition == value)
                return;
            // A move changes no size, here or below.
            _anchoredPosition = value;
            ForgetPose();
        }
    }

    /// <summary>The own size less the distance of the anchors; the size itself while the anchors are one point.</summary>
    [Setting]
    public Vector2 SizeDelta
    {
        get => _sizeDelta;
        set => Change(ref _sizeDelta, value);
    }

    /// <summary>The lower left corner, seen from its anchor.</summary>
    public Vector2 OffsetMin
    {
        get => _anchoredPosition - _sizeDelta * _pivot;
        set
        {
            var max = OffsetMax;
            SizeDelta = max - value;
            AnchoredPosition = value + _sizeDelta * _pivot;
        }
    }

    /// <summary>The upper right corner, seen from its anchor.</summary>
    public Vector2 OffsetMax
    {
        get => _anchoredPosition + _sizeDelta * (Vector2.One - _pivot);
        set
        {
            var min = OffsetMin;
            SizeDelta = value - min;
            AnchoredPosition = min + _sizeDelta * _pivot;
        }
    }

    public Vector2 Size
    {
        get
        {
            if (!_isSizeKnown)
            {
                _size = _sizeDelta + ParentSize * (_anchorMax - _anchorMin);
                _isSizeKnown = true;
            }
            return _size;
        }
        set => SizeDelta = value - ParentSize * (_anchorMax - _anchorMin);
    }

    /// <summary>The rectangle in local coordinates: the pivot is the origin.</summary>
    public Rect Rect => new(-Size * _pivot, Size);

    Vector2 ParentSize => (Parent as RectTransform)?.Size ?? Vector2.Zero;

    /// <summary>Makes the rectangle cover its parent's.</summary>
    public void Stretch()
    {
        AnchorMin = Vector2.Zero;
        AnchorMax = Vector2.One;
        SizeDelta = Vector2.Zero;
        AnchoredPosition = Vector2.Zero;
    }

    /// <summary>The point of the own plane that a camera shows at a pixel of the window, in local coordinates.</summary>
    public bool TryFromPixels(Vector2 pixel, Camera camera, out Vector2 local) => camera.PixelsToRay(pixel).TryMeetPlane(ToWorldMatrix, out local);

    /// <summary>Places and measures at once all that has a layout, here and below.</summary>
    public void RefreshLayout() => LayoutPart.Refresh(Object);

    public bool ContainsWorld(Vector3 point)
    {
        var local = ToLocal(point);
        return Rect.Contains(new Vector2(local.X, local.Y));
    }

    private protected override Vector3 ReadLocalPosition()
    {
        var position = AnchorPoint + _anchoredPosition;
        return new Vector3(position, _z);
    }

    private protected override void WriteLocalPosition(Vector3 value)
    {
        _z = value.Z;
        _anchoredPosition = new Vector2(value.X, value.Y) - AnchorPoint;
    }

    private protected override void OnRectChanged()
    {
        _isSizeKnown = false;
        ForgetPose();
        TellChildrenOfRect();
    }

    /// <summary>The point of the parent that <see cref="AnchoredPosition"/> starts from, seen from the parent's pivot.</summary>
    Vector2 AnchorPoint
    {
        get
        {
            if (Parent is not RectTransform parent)
                return Vector2.Zero;
            return parent.Size * (_anchorMin + (_anchorMax - _anchorMin) * _pivot - parent._pivot);
        }
    }

    void Change(ref Vector2 field, Vector2 value)
    {
        if (field == value)
            return;
        field = value;
        OnRectChanged();
    }
}

using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>
/// For a part of a label that wanders over an area, its parent's parent: it makes way at the edge, so that it is never cut, and fades when the point
/// that is labelled goes out. It stands before the object's visuals.
/// </summary>
public sealed class KeptInside : DrawComponent
{
    /// <summary>How far outside the point is when nothing is left, in canvas units.</summary>
    const float Fading = 60;

    Vector2 _shift;

    /// <summary>What stays free: left, bottom, right, top.</summary>
    [Setting]
    public Vector4 Gap { get; set; }

    internal override void Visit(ref DrawContext context, DrawList list)
    {
        if (Transform is not RectTransform { Parent: { Parent: RectTransform area } label } own)
            return;
        var (point, inside) = (Flat(label.LocalPosition), area.Rect);
        var (home, scale) = (point + Flat(own.LocalPosition) - _shift, Flat(own.LocalScale));
        var least = inside.Min + new Vector2(Gap.X, Gap.Y) - own.Rect.Min * scale;
        var most = inside.Max - new Vector2(Gap.Z, Gap.W) - own.Rect.Max * scale;
        var shift = Vector2.Max(least, Vector2.Min(home, most)) - home;
        own.AnchoredPosition += shift - _shift;
        _shift = shift;
        context.Alpha *= Math.Max(0, 1 - Vector2.Distance(point, Vector2.Clamp(point, inside.Min, inside.Max)) / Fading);
    }

    static Vector2 Flat(Vector3 point) => new(point.X, point.Y);
}

using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>Something to see, or only to touch, that fills the rectangle of an interface object.</summary>
public abstract class Graphic : Visual
{
    /// <summary>Whether a touch on it ends here; what is below gets none.</summary>
    [Setting]
    public bool IsTouchTarget { get; set; } = true;

    /// <summary>Colours it by height, from 0 at the foot to 1 at the top, in place of its own colours.</summary>
    public Func<float, Color>? ColorAt { get; set; }

    public Rect Area => Object.Rect?.Rect ?? new Rect(-50, -50, 100, 100);

    /// <summary>Whether a point of the own plane belongs to it.</summary>
    public virtual bool Contains(Vector2 point) => Area.Contains(point);
}

/// <summary>Takes touches and shows nothing.</summary>
public sealed class TouchArea : Graphic
{
    public override void Draw(Painter painter) { }
}

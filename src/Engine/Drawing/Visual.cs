namespace Oxnyl.Engine;

/// <summary>A component that takes part in drawing: it shows something, or changes how what is below it is shown.</summary>
public abstract class DrawComponent : Component
{
    /// <summary>Called each frame on the way down the tree; changes to the context hold for the object's other components and all below.</summary>
    internal abstract void Visit(ref DrawContext context, DrawList list);
}

/// <summary>Something to see.</summary>
public abstract class Visual : DrawComponent
{
    [Setting]
    public Color Color { get; set; } = Color.White;

    /// <summary>Added to the order of the canvas above; what has a higher order lies on top.</summary>
    [Setting]
    public int SortingOrder { get; set; }

    /// <summary>It hides all that lies behind it, so a scene may draw it out of turn.</summary>
    internal virtual bool IsSolid => false;

    public abstract void Draw(Painter painter);

    internal override void Visit(ref DrawContext context, DrawList list) => list.Add(this, context, context.Order + SortingOrder);
}

/// <summary>What an object hands down to those below it while they are drawn.</summary>
struct DrawContext
{
    public int Order;
    public float Alpha;

    /// <summary>Brightens (up to 1) or darkens (down to -1) what is drawn.</summary>
    public float Light;

    /// <summary>False where a group above takes no touches.</summary>
    public bool IsTouchable;

    /// <summary>A layout above has placed all that is below it.</summary>
    public bool IsLaidOut;

    /// <summary>The receiver of touches above, if any.</summary>
    public Canvas? Canvas;

    /// <summary>What a mask leaves to be seen, in world units of the interface plane.</summary>
    public Rect? Clip;

    public static readonly DrawContext Root = new() { Alpha = 1, IsTouchable = true };
}

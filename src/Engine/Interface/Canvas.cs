namespace Oxnyl.Engine;

/// <summary>
/// Gives the interface objects below it a place of their own in the order of drawing and touching, if asked for, and receives touches for them:
/// without a canvas that does, nothing below is touched.
/// </summary>
public sealed class Canvas : DrawComponent
{
    /// <summary>What is below lies at <see cref="Order"/> instead of at its place in the tree.</summary>
    [Setting]
    public bool OverridesOrder { get; set; }

    [Setting]
    public int Order { get; set; }

    [Setting]
    public bool ReceivesTouches { get; set; } = true;

    internal override void Visit(ref DrawContext context, DrawList list)
    {
        if (OverridesOrder)
            context.Order = Order;
        context.Canvas = ReceivesTouches ? this : null;
    }
}

namespace Oxnyl.Engine;

/// <summary>Fades what is on its object and below, and decides whether it takes touches.</summary>
public sealed class Group : DrawComponent
{
    [Setting]
    public float Alpha { get; set; } = 1;

    [Setting]
    public bool IsTouchable { get; set; } = true;

    internal override void Visit(ref DrawContext context, DrawList list)
    {
        context.Alpha *= Alpha;
        context.IsTouchable &= IsTouchable;
    }
}

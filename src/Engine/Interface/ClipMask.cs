using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>Shows, and lets be touched, only what lies within its own rectangle.</summary>
public sealed class ClipMask : DrawComponent
{
    internal override void Visit(ref DrawContext context, DrawList list)
    {
        if (Object.Rect is not { } rect)
            return;
        var min = rect.ToWorld(new Vector3(rect.Rect.Min, 0));
        var max = rect.ToWorld(new Vector3(rect.Rect.Max, 0));
        var area = new Rect(new Vector2(min.X, min.Y), new Vector2(max.X - min.X, max.Y - min.Y));
        context.Clip = context.Clip is { } above ? above.Intersect(area) : area;
    }
}

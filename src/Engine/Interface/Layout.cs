using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>
/// A component that places or measures interface objects. It works whenever it is drawn, from the inside out;
/// <see cref="RectTransform.RefreshLayout"/> does it at once for those who need the result now.
/// </summary>
public abstract class LayoutPart : DrawComponent
{
    internal static void Refresh(SceneObject obj)
    {
        foreach (var child in obj.Transform.Children)
        {
            if (child.Object.IsActive && child is RectTransform)
                Refresh(child.Object);
        }
        for (int i = 0; i < obj.ComponentList.Count; i++)
        {
            if (obj.ComponentList[i] is LayoutPart { Enabled: true } part && obj.Rect is { } rect)
                part.Apply(rect);
        }
    }

    internal override void Visit(ref DrawContext context, DrawList list)
    {
        if (context.IsLaidOut)
            return;
        context.IsLaidOut = true;
        Refresh(Object);
    }

    internal abstract void Apply(RectTransform rect);
}

/// <summary>Puts the active children in a row, a column or a grid.</summary>
public abstract class Layout : LayoutPart
{
    /// <summary>The gap between neighbours.</summary>
    [Setting]
    public Vector2 Gap { get; set; }

    /// <summary>Left, bottom, right, top.</summary>
    [Setting]
    public Vector4 Padding { get; set; }

    /// <summary>Where the children stand when there is room to spare.</summary>
    [Setting]
    public TextAnchor Anchor { get; set; } = TextAnchor.UpperLeft;

    /// <summary>The size that holds all children with the padding.</summary>
    public Vector2 ContentSize { get; private protected set; }

    private protected Vector2 Margins => new(Padding.X + Padding.Z, Padding.Y + Padding.W);

    private protected static bool Takes(Transform child) =>
        child is RectTransform && child.Object.IsActive && child.Object.GetComponent<LayoutItem>() is not { IsIgnored: true };

    /// <summary>The upper left corner of a block of this size within the rectangle, seen from its upper left corner, y down.</summary>
    private protected Vector2 Start(RectTransform rect, Vector2 size)
    {
        var spare = rect.Size - size - Margins;
        return new Vector2(Padding.X + spare.X * ((int)Anchor % 3) / 2, Padding.W + spare.Y * ((int)Anchor / 3) / 2);
    }

    /// <summary>Puts a child's upper left corner at a place, seen from that of the rectangle, y down.</summary>
    private protected static void Place(RectTransform child, Vector2 corner)
    {
        var scale = new Vector2(child.LocalScale.X, child.LocalScale.Y);
        child.AnchorMin = child.AnchorMax = new Vector2(0, 1);
        child.AnchoredPosition = new Vector2(corner.X + child.Size.X * scale.X * child.Pivot.X, -corner.Y - child.Size.Y * scale.Y * (1 - child.Pivot.Y));
    }

    private protected static Vector2 SizeOf(RectTransform child) => child.Size * new Vector2(child.LocalScale.X, child.LocalScale.Y);
}

/// <summary>Side by side, or one above the other.</summary>
public abstract class LineLayout : Layout
{
    /// <summary>Gives all children the full breadth of the line.</summary>
    [Setting]
    public bool Stretches { get; set; }

    private protected abstract Vector2 Along { get; }

    internal override void Apply(RectTransform rect)
    {
        Vector2 along = Along, across = Vector2.One - along;
        var inside = rect.Size - Margins;
        float gap = Vector2.Dot(Gap, along), length = -gap, breadth = 0, growth = 0;
        foreach (var child in rect.Children)
        {
            if (!Takes(child))
                continue;
            float share = GrowthOf(child);
            var own = SizeOf((RectTransform)child);
            // What grows is measured anew each time, from nothing.
            length += gap + (share > 0 ? 0 : Vector2.Dot(own, along));
            breadth = Math.Max(breadth, Vector2.Dot(own, across));
            growth += share;
        }
        length = Math.Max(0, length);
        ContentSize = along * length + across * breadth + Margins;
        float spare = growth > 0 ? Math.Max(0, Vector2.Dot(inside, along) - length) : 0;
        float width = Stretches ? Vector2.Dot(inside, across) : breadth;
        var at = Start(rect, along * (length + spare) + across * width);
        float lean = along.X > 0 ? (int)Anchor / 3 / 2f : (int)Anchor % 3 / 2f;
        foreach (var transform in rect.Children)
        {
            if (!Takes(transform))
                continue;
            var child = (RectTransform)transform;
            float share = GrowthOf(child);
            if (share > 0 || Stretches)
                child.Size = along * (share > 0 ? spare * share / growth : Vector2.Dot(child.Size, along)) + across * (Stretches ? width : Vector2.Dot(child.Size, across));
            var own = SizeOf(child);
            Place(child, at + across * (width - Vector2.Dot(own, across)) * lean);
            at += along * (Vector2.Dot(own, along) + gap);
        }
    }

    static float GrowthOf(Transform child) => child.Object.GetComponent<LayoutItem>()?.Growth ?? 0;
}

public sealed class RowLayout : LineLayout
{
    private protected override Vector2 Along => Vector2.UnitX;
}

public sealed class ColumnLayout : LineLayout
{
    private protected override Vector2 Along => Vector2.UnitY;
}

/// <summary>Cells of one size, row by row from the top.</summary>
public sealed class GridLayout : Layout
{
    [Setting]
    public Vector2 CellSize { get; set; } = new(100);

    /// <summary>Cells in a row; 0 for as many as fit.</summary>
    [Setting]
    public int Columns { get; set; }

    internal override void Apply(RectTransform rect)
    {
        int count = 0;
        foreach (var child in rect.Children)
            count += Takes(child) ? 1 : 0;
        var step = CellSize + Gap;
        int columns = Columns > 0 ? Columns : Math.Max(1, (int)((rect.Size.X - Margins.X + Gap.X + 0.5f) / Math.Max(1, step.X)));
        columns = Math.Clamp(columns, 1, Math.Max(1, count));
        int rows = (count + columns - 1) / columns;
        var size = count > 0 ? step * new Vector2(columns, rows) - Gap : Vector2.Zero;
        ContentSize = size + Margins;
        var start = Start(rect, size);
        int index = 0;
        foreach (var child in rect.Children)
        {
            if (!Takes(child))
                continue;
            ((RectTransform)child).SizeDelta = CellSize;
            Place((RectTransform)child, start + step * new Vector2(index % columns, index / columns));
            index++;
        }
    }
}

/// <summary>What a child asks of the layout above.</summary>
public sealed class LayoutItem : Component
{
    /// <summary>Keeps its own place.</summary>
    [Setting]
    public bool IsIgnored { get; set; }

    /// <summary>Its share of the room that a row or column has to spare.</summary>
    [Setting]
    public float Growth { get; set; }
}

/// <summary>Gives its object the size of its text, or of what its layout holds.</summary>
public sealed class ContentFit : LayoutPart
{
    [Setting]
    public bool FitsWidth { get; set; } = true;

    [Setting]
    public bool FitsHeight { get; set; } = true;

    /// <summary>Added round a text: left, bottom, right, top.</summary>
    [Setting]
    public Vector4 Padding { get; set; }

    /// <summary>Never smaller than this.</summary>
    [Setting]
    public Vector2 Smallest { get; set; }

    internal override void Apply(RectTransform rect)
    {
        var layout = Object.GetComponent<Layout>();
        layout?.Apply(rect);
        if ((layout?.ContentSize ?? Object.GetComponent<Text>()?.PreferredSize + new Vector2(Padding.X + Padding.Z, Padding.Y + Padding.W)) is not { } wanted)
            return;
        wanted = Vector2.Max(wanted, Smallest);
        rect.Size = new Vector2(FitsWidth ? wanted.X : rect.Size.X, FitsHeight ? wanted.Y : rect.Size.Y);
        // The children stand by the size, which they have just decided.
        layout?.Apply(rect);
    }
}

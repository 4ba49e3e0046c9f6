using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// The recycling grid as the screens use it. It keeps its cells and its place when the entries change, and follows every move, also one that ends
/// beyond the last line. Running downwards, <see cref="UIGroup.perLine"/> cells share its width; with 0, as many as fit keep their own.
/// </summary>
public sealed class ScrollList : UIGroup, ILateFrameStep
{
    Vector2 _laidOutFor;
    float? _gap;

    /// <summary>There are this many entries now, and any of them may have changed.</summary>
    public void Show(int count)
    {
        if (_laidOutFor != Object.Rect!.Size || !grid.Exists())
            LayOut();
        if (!grid.Exists())
            return;
        SetDataCount(count);
        MoveTo(grid.AnchoredPosition);
        SetUpdateRectItem(GetCurScrollPerLineIndex(), refills: true);
    }

    /// <summary>Scrolls no further than it takes to show an entry whole.</summary>
    public void Reveal(int dataIndex)
    {
        if (!grid.Exists())
            return;
        var (corner, view) = (GetLocalPositionByIndex(dataIndex), viewRectTransform!.Size);
        var showsStart = new Vector2(LeftSpacing - corner.X, -corner.Y - TopSpacing);
        var showsEnd = new Vector2(view.X - corner.X - cellWidth - RightSpacing, cellHeight + BottomSpacing - corner.Y - view.Y);
        MoveTo(Vector2.Clamp(grid.AnchoredPosition, Vector2.Min(showsStart, showsEnd), Vector2.Max(showsStart, showsEnd)));
        FollowGrid();
    }

    public void OnLateFrame()
    {
        if (grid.Exists() && _laidOutFor != Object.Rect!.Size)
            Show(dataCount);
        FollowGrid();
    }

    void MoveTo(Vector2 place)
    {
        var room = Vector2.Max(Vector2.Zero, grid!.Size - viewRectTransform!.Size);
        grid.AnchoredPosition = Vector2.Clamp(place, new Vector2(-room.X, 0), new Vector2(0, room.Y));
    }

    void LayOut()
    {
        _laidOutFor = Object.Rect!.Size;
        _gap ??= cellWidthSpace;
        float width = _laidOutFor.X - LeftSpacing - RightSpacing, gap = _gap.Value;
        int count = Math.Max(1, perLine);
        if (arrangement == Arrangement.Vertical && Transform.Find("Renderer") is RectTransform cell)
        {
            if (perLine > 0)
                cell.Size = cell.Size with { X = (width + gap) / count - gap };
            else if ((count = Math.Max(1, (int)((width + gap) / (cell.Size.X + gap)))) > 1)
                gap = (width - cell.Size.X * count) / (count - 1);
        }
        OnInit(0, cellHeightSpace, gap, arrangement, count);
        if (grid.Exists() && scrollRect.Exists() && template.Exists())
            SetScrollArrangement();
    }
}

using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

public enum Arrangement
{
    /// <summary>A fixed grid.</summary>
    None,
    Horizontal,
    Vertical,
}

/// <summary>Fills a cell with the entry that it shows now.</summary>
public delegate void OnInitializeItem(SceneObject cell, int dataIndex);

/// <summary>
/// Shows a long list with a few cells: copies of the child "Renderer" on the child "Grid", which the object's scroll view moves. A cell that goes
/// out of sight serves the entry that comes into it. A line is a row, or a column when the list runs sideways.
/// </summary>
public class UIGroup : Component
{
    /// <summary>How far beyond its start a list is still followed, as a share of its length.</summary>
    const float Overshoot = 1.1f;

    [Setting] public Arrangement arrangement;
    [Setting] public int maxPerLine = 2;
    [Setting] public int perLine = 1;
    [Setting] public float cellWidthSpace, cellHeightSpace;

    public OnInitializeItem? onInitializeItem;
    public ScrollView? scrollRect;

    private protected float cellWidth, cellHeight;
    private protected RectTransform? viewRectTransform, grid, template;
    private protected int curScrollPerLineIndex = -1;

    readonly List<UIGroupContentItem> listItem = [];
    readonly Queue<UIGroupContentItem> unUseItem = new();
    (int Left, int Right, int Top, int Bottom) Padding;
    int viewCount;

    [Setting] public float LeftSpacing { get => Padding.Left; set => Padding.Left = (int)value; }

    [Setting] public float RightSpacing { get => Padding.Right; set => Padding.Right = (int)value; }

    [Setting] public float TopSpacing { get => Padding.Top; set => Padding.Top = (int)value; }

    [Setting] public float BottomSpacing { get => Padding.Bottom; set => Padding.Bottom = (int)value; }

    public int dataCount { get; private set; }

    private protected Vector2 Step => new(cellWidth + cellWidthSpace, cellHeight + cellHeightSpace);

    public void OnInit(int itemCount)
    {
        maxPerLine = Math.Max(1, perLine);
        OnInitView(itemCount);
    }

    public void OnInit(int itemCount, float heightSpace, float widthSpace, Arrangement arrangement, int perLine)
    {
        (this.arrangement, maxPerLine, cellWidthSpace, cellHeightSpace) = (arrangement, Math.Max(1, perLine), widthSpace, heightSpace);
        OnInitView(itemCount);
    }

    /// <summary>The cell that shows an entry; none while that is out of sight.</summary>
    public SceneObject? GetCell(int dataIndex)
    {
        foreach (var item in listItem)
        {
            if (item.index == dataIndex)
                return item.Object;
        }
        return null;
    }

    /// <summary>Where the upper left corner of an entry's cell lies on the grid.</summary>
    public Vector3 GetLocalPositionByIndex(int index)
    {
        var (line, place) = Math.DivRem(index, maxPerLine);
        return arrangement switch
        {
            Arrangement.Vertical => new Vector3(LeftSpacing + Step.X * place, -Step.Y * line - TopSpacing, 0),
            Arrangement.Horizontal => new Vector3(LeftSpacing + Step.X * line, -Step.Y * place - TopSpacing, 0),
            _ => new Vector3(Step.X * place, -Step.Y * line, 0),
        };
    }

    /// <summary>Has the cells in use filled again.</summary>
    public void UpdataInitializeItem()
    {
        for (int i = 0; i < listItem.Count; i++)
            Fill(listItem[i]);
    }

    [ForOthers]
    public void ResetPosition()
    {
        if (!scrollRect.Exists() || !grid.Exists() || !template.Exists() || grid.AnchoredPosition == Vector2.Zero)
            return;
        SetUpdateRectItem(0);
        grid.AnchoredPosition = Vector2.Zero;
    }

    public void SetNormalizedPosition(float position)
    {
        if (!scrollRect.Exists())
            return;
        if (arrangement == Arrangement.Vertical)
            scrollRect.VerticalPosition = position;
        else if (arrangement == Arrangement.Horizontal)
            scrollRect.HorizontalPosition = position;
    }

    /// <summary>Scrolls, and has the cells follow, also to the very end.</summary>
    public void SetViewNormalizedPosition(float position)
    {
        SetNormalizedPosition(position);
        FollowGrid();
    }

    /// <summary>One more entry at the end, which comes into sight.</summary>
    public void AddItem()
    {
        AddEndItem();
        SetViewNormalizedPosition(arrangement == Arrangement.Horizontal ? 1 : 0);
    }

    public void AddEndItem()
    {
        if (!scrollRect.Exists() || !grid.Exists())
            Log.Error($"异常:请检测<{Name}>对象上UIWarpContent对应ScrollRect、grid、ItemTemplate 是否存在值....{scrollRect} _{grid}");
        else if (dataCount < 1)
            OnInteriorInit(dataCount + 1);
        else
            AddItem(dataCount);
    }

    /// <summary>An entry has been put in at this place.</summary>
    public void AddItem(int dataIndex)
    {
        if (dataIndex < 0 || dataIndex > dataCount || !grid.Exists())
            return;
        bool showsLast = GetCell(dataCount - 1) != null;
        SetDataCount(dataCount + 1);
        foreach (var item in listItem)
        {
            if (item.index >= dataIndex)
                item.index += showsLast ? 1 : 0;
        }
        if (showsLast)
            SetUpdateRectItem(GetCurScrollPerLineIndex());
    }

    /// <summary>The entry at this place has been taken out.</summary>
    [ForOthers]
    public void DelItem(int dataIndex)
    {
        if (dataIndex < 0 || dataIndex >= dataCount || !grid.Exists())
            return;
        var oldSize = grid.SizeDelta;
        bool isNeededAgain = listItem.Count < dataCount;
        SetDataCount(dataCount - 1);
        for (int i = listItem.Count - 1; i >= 0; i--)
        {
            var item = listItem[i];
            if (item.index > dataIndex)
                item.index--;
            else if (item.index == dataIndex && isNeededAgain)
                MakeIdle(i);
            else if (item.index == dataIndex)
            {
                listItem.RemoveAt(i);
                item.Object.Destroy();
            }
        }
        OnCalculateAnchoredPosition(oldSize);
        SetUpdateRectItem(GetCurScrollPerLineIndex());
    }

    internal void SetDataCount(int count)
    {
        if (count == dataCount)
            return;
        dataCount = count;
        SetUpdateContentSize();
    }

    /// <summary>One entry that cannot be shown leaves the others in order.</summary>
    internal void Fill(UIGroupContentItem item)
    {
        try
        {
            onInitializeItem?.Invoke(item.Object, item.index);
        }
        catch (ScriptException e)
        {
            Log.Error(e.Message);
        }
    }

    protected override void OnDestroyed()
    {
        (onInitializeItem, grid, template, scrollRect) = (null, null, null, null);
        listItem.Clear();
        unUseItem.Clear();
    }

    /// <summary>Gives cells to the lines that are in sight now.</summary>
    private protected void FollowGrid()
    {
        if (grid.Exists() && GetCurScrollPerLineIndex() is var line && line != curScrollPerLineIndex)
            SetUpdateRectItem(line);
    }

    /// <summary>A list that is pulled beyond its start still begins with its first line.</summary>
    private protected int GetCurScrollPerLineIndex() => arrangement switch
    {
        Arrangement.Vertical => (int)(Math.Max(0, grid!.AnchoredPosition.Y) / Step.Y),
        Arrangement.Horizontal => (int)(Math.Max(0, -grid!.AnchoredPosition.X) / Step.X),
        _ => 0,
    };

    private protected void SetScrollArrangement()
    {
        (scrollRect!.IsHorizontal, scrollRect.IsVertical) = (arrangement == Arrangement.Horizontal, arrangement == Arrangement.Vertical);
        viewCount = arrangement switch
        {
            Arrangement.Vertical => (int)MathF.Ceiling(viewRectTransform!.Size.Y / cellHeight) + 1,
            Arrangement.Horizontal => (int)MathF.Ceiling(viewRectTransform!.Size.X / cellWidth) + 1,
            _ => maxPerLine,
        };
    }

    /// <param name="refills">The cells that keep their entry are filled again as well.</param>
    private protected void SetUpdateRectItem(int line, bool refills = false)
    {
        if (line < 0)
            return;
        curScrollPerLineIndex = line;
        int first = line * maxPerLine, end = Math.Min((line + viewCount) * maxPerLine, dataCount);
        for (int i = listItem.Count - 1; i >= 0; i--)
        {
            if (listItem[i].index < first || listItem[i].index >= end)
                MakeIdle(i);
        }
        if (refills)
            UpdataInitializeItem();
        for (int index = first; index < end; index++)
        {
            if (GetCell(index) == null)
                CreateItem(index);
        }
    }

    void OnInitView(int itemCount)
    {
        (viewRectTransform, scrollRect) = (Object.Rect, Object.GetComponent<ScrollView>());
        (template, grid) = (Transform.Find("Renderer") as RectTransform, Transform.Find("Grid") as RectTransform);
        if (scrollRect == null || grid == null || template == null)
        {
            Log.Error($"异常:请检测<{Name}>对象上UIWarpContent对应ScrollRect、grid、renderer 是否存在值....{scrollRect} _{grid}_{template}");
            return;
        }
        (cellWidth, cellHeight) = (template.Size.X, template.Size.Y);
        dataCount = 0;
        scrollRect.Content = grid;
        grid.SizeDelta = new Vector2(5);
        listItem.Clear();
        unUseItem.Clear();
        while (grid.ChildCount > 0)
            grid.GetChild(0).Object.DestroyNow();
        if (itemCount <= 0)
            return;
        SetNormalizedPosition(1);
        OnInteriorInit(itemCount);
    }

    void OnInteriorInit(int itemCount)
    {
        SetScrollArrangement();
        SetDataCount(itemCount);
        scrollRect!.Scrolled.RemoveAll();
        scrollRect.Scrolled.Add(OnValueChanged);
        SetUpdateRectItem(0);
    }

    void SetUpdateContentSize()
    {
        if (!grid.Exists())
            return;
        int lines = (dataCount + maxPerLine - 1) / maxPerLine;
        if (arrangement == Arrangement.Vertical)
            grid.SizeDelta = grid.SizeDelta with { Y = TopSpacing + Step.Y * lines - cellHeightSpace + BottomSpacing };
        else if (arrangement == Arrangement.Horizontal)
            grid.SizeDelta = new Vector2(LeftSpacing + Step.X * lines - cellWidthSpace + RightSpacing, 10);
    }

    void MakeIdle(int place)
    {
        var item = listItem[place];
        item.index = -1;
        listItem.RemoveAt(place);
        unUseItem.Enqueue(item);
    }

    void CreateItem(int dataIndex)
    {
        if ((unUseItem.TryDequeue(out var idle) ? idle : MakeCell()) is not { } item)
            return;
        item.warpContent = this;
        listItem.Add(item);
        item.index = dataIndex;
    }

    UIGroupContentItem? MakeCell()
    {
        if (!template.Exists() || !grid.Exists())
        {
            Log.Error("异常。UIWarpContent addChild(goPrefab = null  || parent = null)");
            return null;
        }
        var cell = template.Object.Copy(grid);
        cell.Layer = grid.Object.Layer;
        // It holds on to the corner that stays where it is when the grid grows.
        cell.Rect!.AnchorMin = cell.Rect.AnchorMax = grid.Pivot;
        cell.Rect.SizeDelta = new Vector2(cellWidth, cellHeight);
        return cell.GetOrAddComponent<UIGroupContentItem>();
    }

    void OnValueChanged(Vector2 position)
    {
        float share = arrangement == Arrangement.Horizontal ? position.X : position.Y;
        if (share is > 0 and < Overshoot && grid.Exists() && GetCurScrollPerLineIndex() < dataCount / maxPerLine)
            FollowGrid();
    }

    /// <summary>A list that has lost a line moves back by one.</summary>
    void OnCalculateAnchoredPosition(Vector2 oldSize)
    {
        var (size, place, view) = (grid!.SizeDelta, grid.AnchoredPosition, viewRectTransform!.Size);
        if (size == oldSize)
            return;
        if (arrangement == Arrangement.Vertical && place.Y >= Step.Y && view.Y < size.Y)
            place.Y -= Step.Y;
        else if (arrangement == Arrangement.Horizontal && -place.X >= Step.X && view.X < size.X)
            place.X += Step.X;
        grid.AnchoredPosition = place;
    }
}

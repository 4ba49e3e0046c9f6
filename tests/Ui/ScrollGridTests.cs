/*
 * Checks how a scrolling group makes, reuses and fills its cells, on a small stage instead of the
 * whole client. New builds the scroll view, the grid and the hidden cell template, and hooks a
 * callback that notes which index each cell was last filled with. A test then starts the group
 * with OnInit or Show, scrolls or changes its entries, and compares Shown with the indices
 * expected in sight. One line more than fits is usually kept, which is why six rows are seen where
 * five fill the view.
 */
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Tests.Interface;
using Xunit;

namespace Oxnyl.Tests.Ui;

/// <summary>A view of 400 × 500 with cells of 100 × 100.</summary>
public sealed class ScrollGridTests : IDisposable
{
    readonly TestStage _stage = new();
    /// <summary>
    /// Reused cells overwrite their entry, but destroyed or hidden ones stay in here. Shown
    /// therefore filters them out.
    /// </summary>
    readonly Dictionary<SceneObject, int> _filled = [];
    ScrollView _view = null!;
    RectTransform _grid = null!;

    public void Dispose() => _stage.Dispose();

    [Theory]
    [InlineData(Arrangement.Vertical, 12, 3 + 120, -110 * 2 - 7)]
    [InlineData(Arrangement.Horizontal, 10, 3 + 120 * 2, -110 - 7)]
    [InlineData(Arrangement.None, 4, 120, -110 * 2)]
    public void Only_the_lines_in_sight_have_cells(Arrangement arrangement, int cells, float x, float y)
    {
        var group = New<UIGroup>();
        (group.LeftSpacing, group.TopSpacing) = (3.7f, 7);
        group.OnInit(100, 10, 20, arrangement, 2);
        Assert.Equal(Enumerable.Range(0, cells), Shown());
        Assert.Equal(new Vector3(x, y, 0), group.GetLocalPositionByIndex(5));
        var cell = group.GetCell(3)!.Rect!;
        // The cell's position is its middle, while the group gives the upper left corner, half a
        // cell of 50 away both ways.
        Assert.Equal(group.GetLocalPositionByIndex(3), cell.LocalPosition + new Vector3(-50, 50, 0));
    }

    [Fact]
    public void The_very_end_is_followed_only_when_it_is_asked_for()
    {
        var group = New<UIGroup>();
        group.OnInit(100);
        group.SetNormalizedPosition(0);
        Assert.Equal(Enumerable.Range(0, 6), Shown());
        // Here 0 is the top. 100 rows are 10000 high, so half of the way is (10000 - 500) / 2 =
        // 4750, which begins within row 47.
        group.SetNormalizedPosition(0.5f);
        Assert.Equal(Enumerable.Range(47, 6), Shown());
        // Adding without an index goes to the end. There the spare cell has no row to show, so
        // five are left: 96 to 100.
        group.AddItem();
        Assert.Equal(Enumerable.Range(96, 5), Shown());
        group.ResetPosition();
        Assert.Equal(Enumerable.Range(0, 6), Shown());
        Assert.Equal(6, _grid.ChildCount);

        group.OnInit(100, 0, 0, Arrangement.Horizontal, 1);
        group.AddItem();
        Assert.Equal(100, Shown().Last());
    }

    [Fact]
    public void An_emptied_list_forgets_its_cells_and_can_begin_again()
    {
        var group = New<UIGroup>();
        group.OnInit(20);
        group.OnInit(0);
        // With the old notes gone, a refill that still reached a forgotten cell would be noticed.
        _filled.Clear();
        group.UpdataInitializeItem();
        Assert.Empty(_filled);
        Assert.Equal(0, _grid.ChildCount);
        group.AddEndItem();
        group.AddEndItem();
        Assert.Equal([0, 1], Shown());
    }

    [Theory]
    [InlineData(3, true, 2)]
    [InlineData(20, false, 6)]
    public void Entries_come_and_go(int count, bool cellMoves, int cellsLeft)
    {
        var group = New<UIGroup>();
        group.OnInit(count);
        var second = group.GetCell(1)!;
        group.AddItem(1);
        // With 3 entries the new one gets a cell of its own and the old second cell moves on to
        // index 2. With 20 the six cells stay where they are and are filled anew.
        Assert.Equal(cellMoves ? 2 : 1, _filled[second]);
        Assert.Equal(Enumerable.Range(0, Math.Min(6, count + 1)), Shown());
        group.DelItem(2);
        group.DelItem(0);
        // After one entry more and two fewer, count lies beyond the last index, so this call must
        // change nothing. The height below confirms count - 1 entries.
        group.DelItem(count);
        _stage.Frames(1);
        Assert.Equal(cellsLeft, _grid.ChildCount);
        Assert.Equal(Enumerable.Range(0, cellsLeft), Shown());
        Assert.Equal((count - 1) * 100, _grid.Size.Y);
    }

    [Fact]
    public void Ten_thousand_rows_scroll_with_the_same_cells_and_no_garbage()
    {
        var list = New<ScrollList>();
        list.Show(10_000);
        _stage.Move(0, 0);
        // A first scroll gets one-time allocations out of the way before the measuring. The
        // callback adds none, as it only overwrites entries of known cells.
        Scroll(20);
        long before = GC.GetAllocatedBytesForCurrentThread();
        Scroll(400);
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
        Assert.Equal(6, _grid.ChildCount);
        Assert.Equal(Enumerable.Range(9995, 5), Shown());

        void Scroll(int frames)
        {
            for (int i = 0; i < frames; i++)
            {
                _stage.Input.Turn(-40);
                _stage.Frames(1);
            }
            // Lets the movement come to rest, so that the rows are compared at a standstill.
            _stage.Frames(100);
        }
    }

    [Fact]
    public void A_list_keeps_its_place_as_far_as_its_entries_reach()
    {
        var list = New<ScrollList>();
        list.perLine = 0;
        list.Show(400);
        list.Reveal(202);
        list.Show(300);
        Assert.Equal(Enumerable.Range(184, 24), Shown());
        list.Show(3);
        Assert.Equal([0, 1, 2], Shown());
        Assert.Equal(Vector2.Zero, _grid.AnchoredPosition);
    }

    [Fact]
    public void The_bar_is_there_when_it_is_needed_and_leads_to_the_end()
    {
        var list = New<ScrollList>();
        var bar = _stage.New<ScrollBar>("Bar", new Vector2(300, 0), new Vector2(20, 500));
        (bar.View, bar.Handle) = (_view, _stage.New("Handle", bar.Object, Vector2.Zero, new Vector2(20)).Rect);
        list.Show(3);
        _stage.Frames(1);
        Assert.Equal(0, bar.Object.GetComponent<Group>()!.Alpha);
        list.Show(20);
        _stage.Frames(2);
        _stage.Move(300, 240, true);
        // The scroll view counts from the bottom, so 1 is the top, the other way round from
        // SetNormalizedPosition.
        Assert.Equal(1, _view.VerticalPosition, 0.001);
        // The bar ends at -250. A pointer beyond it leads to the end and no farther.
        _stage.Move(300, -280);
        Assert.Equal(Enumerable.Range(15, 5), Shown());
    }

    T New<T>()
        where T : UIGroup, new()
    {
        _view = _stage.New<ScrollView>("List", Vector2.Zero, new Vector2(400, 500));
        _grid = _stage.New("Grid", _view.Object, Vector2.Zero, Vector2.One).Rect!;
        // Anchored at the upper left corner, so that rows grow downwards and their y is negative.
        _grid.AnchorMin = _grid.AnchorMax = _grid.Pivot = Vector2.UnitY;
        _stage.New("Renderer", _view.Object, Vector2.Zero, new Vector2(100)).IsActive = false;
        var group = _view.Object.AddComponent<T>();
        (group.arrangement, group.onInitializeItem) = (Arrangement.Vertical, (cell, index) => _filled[cell] = index);
        return group;
    }

    /// <summary>What the cells that can be seen were last filled with.</summary>
    int[] Shown() => [.. _filled.Where(cell => cell.Key.Exists() && cell.Key.GetComponent<Group>()!.Alpha > 0).Select(cell => cell.Value).Order()];
}

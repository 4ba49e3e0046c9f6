/*
 * Checks the layout components by the sizes and places that they give to objects. A test builds a
 * small tree on its stage, lets the layout run, either in a frame or at once through
 * RefreshLayout, and compares the result, mostly as rectangles read back by Places. The sizes are
 * in canvas units, and y grows upwards. xunit makes a new instance for each test, so no two tests
 * share a stage or its world.
 */
using System.Numerics;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Interface;

public sealed class LayoutTests : IDisposable
{
    readonly TestStage _stage = new();

    public void Dispose() => _stage.Dispose();

    [Theory]
    [InlineData(1024, 600, 1920, 1125)]
    [InlineData(1280, 720, 1920, 1080)]
    [InlineData(1000, 1000, 1920, 1920)]
    [InlineData(2560, 1080, 2560, 1080)]
    public void The_canvas_always_has_room_for_a_full_screen(float width, float height, float canvasWidth, float canvasHeight)
    {
        var drawing = (EmptyDrawingDevice)_stage.World.Drawing.Device;
        var fit = _stage.Canvas.AddComponent<CanvasFit>();
        int changes = 0;
        fit.Resized.Add(() => changes++);
        var picture = _stage.New<CoversParent>("picture", Vector2.Zero, new Vector2(2000, 1000)).Transform;
        // The size changes only after the fit and its handler are in place, so the fit has to
        // notice it by itself during a frame.
        drawing.Size = new Vector2(width, height);
        _stage.Frames(2);
        // For 1024 by 600 the possible scales are 1024 / 1920 = 0.533 and 600 / 1080 = 0.556. The
        // smaller one rules, so the canvas is 1920 wide and 600 / 0.533 = 1125 high.
        Assert.Equal(new Vector2(canvasWidth, canvasHeight), fit.Size);
        // Half the canvas height, times the canvas scale of 0.01.
        Assert.Equal(canvasHeight / 200, _stage.Camera.OrthographicSize, 0.001f);
        Assert.Equal(1, changes);
        // At 1920 by 1125 the ratios are 0.96 and 1.125. The larger one is needed to leave no
        // strip uncovered.
        Assert.Equal(Math.Max(1, Math.Max(canvasWidth / 2000, canvasHeight / 1000)), picture.LocalScale.X, 0.001f);
    }

    [Fact]
    public void A_row_shares_its_spare_room_and_ignores_what_is_hidden()
    {
        var row = _stage.New<RowLayout>("row", Vector2.Zero, new Vector2(500, 100));
        (row.Gap, row.Padding, row.Anchor) = (new Vector2(10), new Vector4(20, 0, 30, 0), TextAnchor.MiddleLeft);
        var first = Add(row, 100, 40);
        Add(row, 100, 40).Object.IsActive = false;
        var middle = Add(row, 1, 60);
        middle.Object.AddComponent<LayoutItem>().Growth = 1;
        var last = Add(row, 50, 100);
        _stage.Frames(2);
        // Of 500, the padding takes 20 + 30, two gaps take 20 and the fixed widths 150, which
        // leaves 280 for the child with Growth. The hidden child costs neither its width nor a
        // gap.
        Assert.Equal([new Rect(20, 30, 100, 40), new Rect(130, 20, 280, 60), new Rect(420, 0, 50, 100)], Places(row, first, middle, last));
    }

    [Fact]
    public void A_column_in_a_column_is_measured_before_the_outer_one_is_placed()
    {
        var outer = _stage.New<ColumnLayout>("outer", Vector2.Zero, new Vector2(200, 10));
        outer.Object.AddComponent<ContentFit>().FitsWidth = false;
        outer.Stretches = true;
        var inner = _stage.New<ColumnLayout>("inner", Vector2.Zero, new Vector2(10, 10), outer.Object);
        inner.Object.AddComponent<ContentFit>();
        inner.Gap = new Vector2(5);
        Add(inner, 50, 30);
        Add(inner, 80, 30);
        var below = Add(outer, 10, 40);
        ((RectTransform)outer.Transform).RefreshLayout();
        // The inner column needs 30 + 5 + 30 = 65, and with the 40 below it the outer one needs
        // 105. Had the outer been placed first, it would have used the inner's old height of 10.
        Assert.Equal(new Vector2(200, 105), outer.Object.Rect!.Size);
        Assert.Equal([new Rect(0, 40, 200, 65), new Rect(0, 0, 200, 40)], Places(outer, (RectTransform)inner.Transform, below));
    }

    [Fact]
    public void A_grid_fills_its_rows_from_the_top()
    {
        var grid = _stage.New<GridLayout>("grid", Vector2.Zero, new Vector2(330, 300));
        (grid.CellSize, grid.Gap, grid.Anchor) = (new Vector2(100, 50), new Vector2(10), TextAnchor.UpperCenter);
        var cells = Enumerable.Range(0, 4).Select(_ => Add(grid, 1, 1)).ToArray();
        _stage.Frames(1);
        // Three cells and two gaps take 320 of 330, and half of the rest is the 5 at the left. The
        // fourth cell starts a new row at 250 - 10 - 50 = 190, in line with the first column.
        Assert.Equal([new Rect(5, 250, 100, 50), new Rect(115, 250, 100, 50), new Rect(225, 250, 100, 50), new Rect(5, 190, 100, 50)], Places(grid, cells));
    }

    [Fact]
    public void A_bubble_takes_the_size_of_its_text()
    {
        var text = _stage.New<Text>("bubble", Vector2.Zero, new Vector2(10, 10));
        var fit = text.Object.AddComponent<ContentFit>();
        (fit.Padding, fit.Smallest) = (new Vector4(10), new Vector2(60, 0));
        text.Content = "i";
        _stage.Frames(1);
        float small = text.Area.Width;
        text.Content = "a longer text";
        text.Object.Rect!.RefreshLayout();
        // The letter and its padding need less than Smallest, so that decides. The longer text
        // gets its own width plus 10 on either side.
        Assert.Equal(60, small);
        Assert.Equal(text.PreferredWidth + 20, text.Area.Width, 0.01f);
    }

    [Fact]
    public void A_standing_picture_allocates_nothing()
    {
        var (scroll, column) = (_stage.New<ScrollView>("list", Vector2.Zero, new Vector2(300, 500)), _stage.New<ColumnLayout>("rows", Vector2.Zero, new Vector2(300)));
        scroll.Content = (RectTransform)column.Transform;
        scroll.Object.AddComponent<ClipMask>();
        column.Object.AddComponent<ContentFit>();
        for (int i = 0; i < 10; i++)
        {
            var button = _stage.New<Button>("button", Vector2.Zero, new Vector2(200, 40), column.Object);
            button.Object.AddComponent<Image>();
            _stage.New<Text>("text", Vector2.Zero, new Vector2(200, 40), button.Object).Content = $"<b>Button</b> <color=red>{i}</color>";
        }
        _stage.Move(0, 0);
        // These frames let layout, glyphs and buffers settle, so that the measured frames show
        // only what a picture at rest costs.
        _stage.Frames(100);
        long before = GC.GetAllocatedBytesForCurrentThread();
        _stage.Frames(100);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    RectTransform Add(Component parent, float width, float height) => _stage.New("child", parent.Object, Vector2.Zero, new Vector2(width, height)).Rect!;

    /// <summary>The rectangles of children from the lower left corner of the parent.</summary>
    static Rect[] Places(Component parent, params RectTransform[] children) =>
        [.. children.Select(child =>
        {
            // LocalPosition runs from pivot to pivot, and Rect.Min from a pivot to the lower left
            // corner. Adding the child's and taking away the parent's gives the distance from
            // corner to corner.
            var corner = child.LocalPosition + new Vector3(child.Rect.Min - parent.Object.Rect!.Rect.Min, 0);
            return new Rect(MathF.Round(corner.X), MathF.Round(corner.Y), MathF.Round(child.Size.X), MathF.Round(child.Size.Y));
        })];
}

/*
 * Tries small display components on a bare stage, without a game or server. Each test builds the
 * visuals a component works on, lets single frames pass and reads the resulting colour, picture,
 * corners or order. The tint, the flip book and the polygon do their work during a frame, whereas
 * the sorting order waits for a call.
 */
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Tests.Interface;
using Xunit;

namespace Oxnyl.Tests.Ui;

public sealed class EffectHelperTests : IDisposable
{
    readonly TestStage _stage = new();

    public void Dispose() => _stage.Dispose();

    [Fact]
    public void A_tint_reaches_the_named_colours_below_when_it_changes()
    {
        var tint = New<NylRecursiveChangeColorHDR>();
        var (model, image, sparks) = (New<ModelVisual>(tint), New<Image>(tint), New<Particles>(tint));
        model.Object.IsActive = false;
        (tint.ColorProperties, tint.Color) = (["FlashColor", "SortingOrder"], new Color(2, 0, 0));
        _stage.Frames(1);
        // The model takes the tint in its FlashColor although it is inactive, and the sparks take
        // it in their Color; the image keeps its white. "SortingOrder" names a setting that is no
        // colour and must do no harm.
        Assert.Equal((tint.Color, Color.White, tint.Color), (model.FlashColor, image.Color, sparks.Color));
        // Black set by hand survives the next frame, because the unchanged tint is not written
        // again.
        sparks.Color = Color.Black;
        _stage.Frames(1);
        Assert.Equal(Color.Black, sparks.Color);
    }

    [Fact]
    public void A_flip_book_begins_with_its_second_picture_and_goes_round()
    {
        var image = New<Image>();
        var book = image.Object.AddComponent<NylSpriteReplaceAni>();
        book.ReplaceSprite = [.. "012".Select(name => new Sprite(name.ToString(), new Texture("", 1, 1, [0u])))];
        string shown = "";
        foreach (float interval in (float[])[60, 0, 0, 60, 0, 0])
        {
            // An interval of 60 holds the picture and 0 turns it in the next frame. The frames
            // show nothing, 1, 2, 2 held, then 0 and 1, so the first picture appears only after a
            // full round.
            book.interval = interval;
            _stage.Frames(1);
            shown += image.Sprite?.Name ?? "-";
        }
        Assert.Equal("-12201", shown);
    }

    [Theory]
    [InlineData(6, 6)]
    [InlineData(3, 0)]
    public void A_polygon_follows_its_markers(int markers, int corners)
    {
        var chart = New<Group>();
        var places = Enumerable.Range(0, markers).Select(i => _stage.New("marker", chart.Object, new Vector2(i * 100, 0), Vector2.One)).ToArray();
        New<NylRasunTriangle>(chart);
        _stage.Frames(1);
        // The marker is moved after the first frame, so the corners must be taken from the markers
        // anew. With three markers nothing is drawn.
        places[2].Rect!.AnchoredPosition = new Vector2(200, 300);
        _stage.Frames(1);
        Assert.Equal(places.Take(corners).Select(place => place.Transform.Position), _stage.Drawn.Select(corner => corner.Position));
    }

    [Fact]
    public void The_order_moves_only_when_it_is_told_to()
    {
        var order = New<NetRendererOrder>();
        var image = New<Image>(order);
        (image.SortingOrder, image.Object.IsActive) = (9, false);
        _stage.Frames(1);
        // The call overwrites the image's own 9, even though the image is inactive.
        order.OnSortingOrder();
        Assert.Equal(-60, image.SortingOrder);
    }

    T New<T>(Component? parent = null)
        where T : Component, new() => _stage.New<T>(typeof(T).Name, Vector2.Zero, new Vector2(100), parent?.Object);
}

/*
 * Checks how EmojiText turns bracketed tokens and link tags into letters, corners and click
 * events. The constructor places a text of 400 by 200 on a bare stage, aligned to its upper left.
 * Clicks on links and beside them go into the same list, as a name or as null, so their order can
 * be checked together.
 */
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Tests.Interface;
using Xunit;

namespace Oxnyl.Tests.Ui;

public sealed class EmojiTextTests : IDisposable
{
    readonly TestStage _stage = new();
    readonly EmojiText _text;
    readonly List<string?> _clicks = [];

    public EmojiTextTests()
    {
        _text = _stage.New<EmojiText>("line", Vector2.Zero, new Vector2(400, 200));
        (_text.Anchor, _text.Wraps) = (TextAnchor.UpperLeft, true);
        _text.onHrefClick.Add(_clicks.Add);
        _text.onNotHrefClick.Add(_clicks.Add);
    }

    public void Dispose() => _stage.Dispose();

    /// <summary>
    /// A known token counts as one letter when the text is rich, and as its four characters when it
    /// is not. In "a[[1][25]]" that leaves a, two brackets and two emoji, which makes 5. An unknown
    /// number, a blank inside or a missing bracket keeps all ten characters.
    /// </summary>
    [Theory]
    [InlineData("[12]", true, 1)]
    [InlineData("[12]", false, 4)]
    [InlineData("a[[1][25]]", true, 5)]
    [InlineData("[99][1 ][1", true, 10)]
    public void A_token_of_the_table_takes_the_place_of_one_letter(string content, bool isRich, int letters)
    {
        (_text.Content, _text.IsRich) = (content, isRich);
        Assert.Equal(letters, _text.LetterCount);
    }

    [Fact]
    public void An_emoji_is_a_square_drawn_from_its_place_on_the_atlas()
    {
        _text.Atlas = new Sprite("atlas", new Texture("atlas", 1, 1, [0u]));
        _text.Content = "[7]";
        Assert.Equal(_text.PreferredHeight, _text.PreferredWidth, 0.01);
        _stage.Frames(1);
        var corners = _stage.Drawn;
        Assert.Equal(4, corners.Count);
        // The cell is a fifth of the atlas wide and is drawn a 64th of itself further in: from
        // 0.203125 on the left up to 0.396875 at the top.
        Assert.Equal(0.2 + 0.2 / 64, corners.Min(corner => corner.Uv.X), 0.0001);
        Assert.Equal(0.4 - 0.2 / 64, corners.Max(corner => corner.Uv.Y), 0.0001);
    }

    [Fact]
    public void A_link_shows_its_words_and_tells_its_name()
    {
        _text.Content = "Buy<a href=item:1001>[Sword]</a>";
        var link = Assert.Single(_text.Links);
        // "Buy" and "[Sword]" make 3 + 7 letters, as the tags do not count and the word is no
        // token. With four corners a letter the link runs from 3 * 4 = 12 to 9 * 4 + 3 = 39.
        Assert.Equal((10, 12, 39), (_text.LetterCount, link.startIndex, link.endIndex));
        Click(link.boxes[0].Center);
        // The stage has its origin in the middle of the text, so this point lies on "Buy", near
        // the upper left corner, and reports null.
        Click(new Vector2(-195, 85));
        Assert.Equal(["item:1001", null], _clicks);
    }

    [Fact]
    public void A_link_behind_emoji_and_tags_is_where_its_letters_are_on_both_lines()
    {
        _text.Content = "[1][2]";
        // The width of the two emoji alone tells where the link has to begin on the first line.
        float before = _text.PreferredWidth;
        _text.Content = "<b>[1][2]</b><a href=team:7><color=red>join our fine crew of divers</color></a>";
        var boxes = _text.Links[0].boxes.ToArray();
        // The left edge of the text is at -200. The link starts behind the emoji there and again
        // at the edge on the second line, which gives it two boxes.
        Assert.Equal([before - 200, -200], boxes.Select(box => box.Min.X), (a, b) => Math.Abs(a - b) < 0.01);
        Click(boxes[0].Center);
        Click(boxes[1].Center);
        Assert.Equal(["team:7", "team:7"], _clicks);
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 2)]
    public void What_does_not_fit_is_cut_off(bool wraps, int lines)
    {
        _text.Content = "x";
        float line = _text.PreferredHeight;
        // Two and a half lines of height hold two whole ones; the half line must stay empty.
        _text.Object.Rect!.Size = new Vector2(400, line * 2.5f);
        (_text.Content, _text.Wraps, _text.CutsOff) = (string.Concat(Enumerable.Repeat("word [1] ", 1000)), wraps, true);
        _stage.Frames(1);
        Assert.InRange(_stage.Drawn.Max(corner => corner.Position.X) * 100, 100, 204);
        // The box reaches 1.25 lines above its middle. Two lines end 0.75 below it, and 1.25 +
        // 0.75 gives 2; rounding takes up what the letters leave free of their line.
        Assert.Equal(lines, Math.Round(1.25 - _stage.Drawn.Min(corner => corner.Position.Y) * 100 / line));
    }

    void Click(Vector2 at) => _stage.Click(at.X, at.Y);
}

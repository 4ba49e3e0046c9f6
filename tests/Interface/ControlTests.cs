/*
 * Drives the controls of the interface as a player would, with clicks, keys, typed text and the
 * wheel, and checks their values, events and drawing. Each test has a stage of its own, on which
 * it builds controls with New or the helpers AddScroll and AddField. The stage's own Click, Press,
 * Type and Move let the world react at once, while calls on its Input only queue up for the next
 * frame, which lets a test put several inputs into one. Positions count from the middle of the
 * stage, with y upwards.
 */
using System.Numerics;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Interface;

public sealed class ControlTests : IDisposable
{
    readonly TestStage _stage = new();

    public void Dispose() => _stage.Dispose();

    /// <summary>
    /// The limit counts UTF-16 units. An emoji takes two, so after abc it would make 5 of 4 allowed
    /// and is left out whole, not cut in half. A password shows one dot for each character seen,
    /// hence three dots for p😀w.
    /// </summary>
    [Theory]
    [InlineData("abc", 0, InputKind.Text, "abc", "abc")]
    [InlineData("abcdef", 4, InputKind.Text, "abcd", "abcd")]
    [InlineData("abc😀", 4, InputKind.Text, "abc", "abc")]
    [InlineData("a1b2", 0, InputKind.Number, "12", "12")]
    [InlineData("p😀w", 0, InputKind.Password, "p😀w", "•••")]
    [InlineData("<b>", 0, InputKind.Text, "<b>", "<b>")]
    public void A_field_takes_what_its_kind_and_limit_allow(string typed, int limit, InputKind kind, string content, string shown)
    {
        var field = AddField("field", 0);
        (field.Kind, field.Limit) = (kind, limit);
        _stage.Click(0, 0);
        _stage.Type(typed);
        Assert.Equal((content, shown), (field.Content, field.Label!.Content));
        // For <b> this must be 3: typed markup is shown as letters and not obeyed.
        Assert.Equal(shown.Length, field.Label.LetterCount);
    }

    [Fact]
    public void An_image_shows_nothing_once_its_sprite_is_released()
    {
        var image = _stage.New<Image>("image", Vector2.Zero, new Vector2(10, 10));
        image.Sprite = new Sprite("sprite", new Texture("texture", 1, 1, [uint.MaxValue]));
        _stage.Frames(1);
        Assert.NotEmpty(_stage.Drawn);
        // The image still refers to the sprite, which is destroyed but not taken away, so it must
        // notice that by itself in the next frame.
        image.Sprite.Destroy();
        _stage.Frames(1);
        Assert.Empty(_stage.Drawn);
    }

    [Fact]
    public void Editing_happens_at_the_caret_and_pasted_lines_become_one()
    {
        var field = AddField("field", 0);
        _stage.Click(0, 0);
        _stage.Type("a😀c");
        _stage.Press(ControlKeys.Left);
        // The caret stands before the c, and one press removes both halves of the emoji, which
        // leaves ac.
        _stage.Press(ControlKeys.Backspace);
        _stage.Input.Clipboard = "x\r\ny\n";
        // The dash waits in the queue and comes in just before the pasted text. The line break
        // between x and y becomes one blank and the last one vanishes, which gives a-x yc. Home
        // and Delete then take away the a.
        _stage.Input.Type("-");
        _stage.Press(ControlKeys.Paste);
        _stage.Press(ControlKeys.Home);
        _stage.Press(ControlKeys.Delete);
        _stage.Type("<");
        Assert.Equal("<-x yc", field.Content);
        _stage.Press(ControlKeys.Escape);
        _stage.Type("no");
        Assert.Equal("<-x yc", field.Content);
    }

    [Fact]
    public void The_first_digit_replaces_an_amount_and_the_next_ones_follow_it()
    {
        var field = AddField("field", 0);
        (field.Kind, field.StartsAnew, field.Content) = (InputKind.Number, true, "1000");
        _stage.Click(0, 0);
        // A letter is no valid input for a number, so it must not use up the fresh start: 1000
        // stays until the 5 replaces it.
        _stage.Type("x");
        Assert.Equal("1000", field.Content);
        _stage.Type("5");
        _stage.Type("0");
        Assert.Equal("50", field.Content);
        _stage.Press(ControlKeys.Escape);
        _stage.Click(0, 0);
        // Moving the caret gives up the fresh start, so the 7 is added to 50 instead of replacing
        // it.
        _stage.Press(ControlKeys.End);
        _stage.Type("7");
        Assert.Equal("507", field.Content);
        _stage.Press(ControlKeys.SelectAll);
        // Shift pressed alone must leave the selection as it is, so that the 3 replaces all of
        // 507.
        _stage.Press(ControlKeys.Shift);
        _stage.Type("3");
        Assert.Equal("3", field.Content);
    }

    [Fact]
    public void Tab_goes_through_what_can_be_reached_and_Enter_sends_the_form()
    {
        var account = AddField("account", 200);
        var password = AddField("password", 100);
        AddField("hidden", -200);
        // The cover is 90 high and lies over the 60 of the hidden field, which therefore cannot be
        // reached.
        var cover = _stage.New<Image>("cover", new Vector2(0, -200), new Vector2(400, 90));
        _stage.New<Toggle>("remember", new Vector2(0, 50), new Vector2(40));
        var send = _stage.New<Button>("send", Vector2.Zero, new Vector2(200, 50));
        int sent = 0;
        send.Clicked.Add(() => sent++);
        _stage.Frames(1);
        _stage.Press(ControlKeys.Tab);
        // All within one frame.
        _stage.Input.Type("me");
        _stage.Input.Press(ControlKeys.Tab);
        _stage.Type("secret");
        _stage.Frames(1);
        // Both fields are filled although text and Tab came within one frame, so inputs are
        // handled in their order. Nothing has been sent yet.
        Assert.Equal(("me", "secret", 0), (account.Content, password.Content, sent));
        _stage.Press(ControlKeys.Enter);
        Assert.Equal(1, sent);
        _stage.Press(ControlKeys.Tab);
        Assert.Equal(account.Object, _stage.World.Pointer.Selected);
        // Going back from the topmost field leads round to the send button at 0 and not to the
        // covered field at -200, which lies lower.
        _stage.Press(ControlKeys.Tab | ControlKeys.Shift);
        Assert.Equal(send.Object, _stage.World.Pointer.Selected);
        Assert.True(cover.Exists());
    }

    [Fact]
    public void Enter_does_not_press_a_button_that_was_only_clicked()
    {
        int bought = 0, chats = 0;
        var buy = _stage.New<Button>("buy", Vector2.Zero, new Vector2(200, 50));
        buy.Clicked.Add(() => bought++);
        var chat = _stage.New<Button>("chat", new Vector2(0, 100), new Vector2(200, 50));
        chat.Object.AddComponent<EnterKey>();
        chat.Clicked.Add(() => chats++);
        _stage.Click(0, 0);
        // The click has already bought once. Enter now goes to the chat button with its EnterKey,
        // and the buy button answers to Enter only after Select has chosen it.
        _stage.Press(ControlKeys.Enter);
        Assert.Equal((1, 1), (bought, chats));
        _stage.Frames(30);
        buy.Select();
        _stage.Press(ControlKeys.Enter);
        Assert.Equal((2, 1), (bought, chats));
    }

    [Fact]
    public void Of_a_set_of_toggles_one_stays_on()
    {
        var set = _stage.Canvas.AddComponent<ToggleSet>();
        var template = SceneObject.NewTemplate("tab", rect: true);
        template.AddComponent<TouchArea>();
        template.AddComponent<Toggle>().Set = set;
        var tabs = new Toggle[3];
        for (int i = 0; i < tabs.Length; i++)
        {
            var tab = template.Copy(_stage.Canvas.Transform);
            tab.Rect!.AnchoredPosition = new Vector2(i * 110, 0);
            tabs[i] = tab.GetComponent<Toggle>()!;
        }
        var changes = new List<string>();
        for (int i = 0; i < tabs.Length; i++)
        {
            // The loop variable is shared by all the listeners, so without this copy each would
            // report the number 3.
            int tab = i;
            tabs[i].Changed.Add(isOn => changes.Add($"{tab} {isOn}"));
        }
        _stage.Click(110, 0);
        _stage.Click(110, 0);
        _stage.Click(220, 0);
        // The second click on tab 1 changes nothing, since the toggle that is on cannot be
        // switched off by itself. The old one reports before the new one.
        Assert.Equal(["1 True", "1 False", "2 True"], changes);
        Assert.Equal(tabs[2], set.Current);
    }

    [Fact]
    public void A_slider_follows_the_pointer_in_its_steps()
    {
        var slider = _stage.New<Slider>("slider", Vector2.Zero, new Vector2(200, 40));
        var bar = slider.Object.AddComponent<ProgressBar>();
        bar.Fill = _stage.New("fill", slider.Object, Vector2.Zero, Vector2.Zero).Rect;
        slider.Steps = 4;
        int changes = 0;
        slider.Changed.Add(_ => changes++);
        _stage.Move(0, 0);
        // The slider reaches from -100 to 100. At -45 the pointer is at 55 / 200 = 0.275, which
        // goes to the nearest quarter, 0.25.
        _stage.Move(-45, 0, true);
        Assert.Equal(0.25f, bar.Value);
        // While held, the slider follows even a pointer far above it. Both 60 and 61 are near 0.8
        // and give 0.75, so they count as one change, and with 0.25 and 1 there are three.
        _stage.Move(60, 300);
        _stage.Move(61, 300);
        Assert.Equal(0.75f, slider.Value);
        _stage.Move(900, 0);
        _stage.Move(900, 0, false);
        Assert.Equal((1f, 3, 1f), (slider.Value, changes, bar.Fill!.AnchorMax.X));
    }

    [Fact]
    public void A_list_is_dragged_by_what_lies_in_it_and_returns_from_beyond_its_end()
    {
        var (scroll, content) = AddScroll(1000);
        var positions = new List<Vector2>();
        scroll.Scrolled.Add(positions.Add);
        var button = _stage.New<Button>("button", Vector2.Zero, new Vector2(100, 50), content.Object);
        int clicks = 0;
        button.Clicked.Add(() => clicks++);
        _stage.Frames(2);
        Assert.Equal(1, scroll.VerticalPosition, 0.001f);
        // Halfway down, the middle of the content and with it the button lie under the pointer, so
        // the drag begins on the button.
        scroll.VerticalPosition = 0.5f;
        _stage.Frames(1);
        _stage.Move(0, 0);
        _stage.Move(0, 0, true);
        _stage.Move(0, 70);
        // The content is 700 longer than the view, so 70 upwards makes 0.1. Holding still at the
        // same place must add nothing.
        _stage.Move(0, 70);
        Assert.Equal(0.4f, scroll.VerticalPosition, 0.001f);
        _stage.Move(0, -2000);
        Assert.True(scroll.VerticalPosition > 1.1f);
        _stage.Move(0, -2000, false);
        _stage.Frames(100);
        Assert.Equal(1, scroll.VerticalPosition, 0.001f);
        // Letting go after a drag is no click. The way back from beyond the end is reported to
        // listeners too, up to the final position.
        Assert.Equal(0, clicks);
        Assert.Equal(scroll.NormalizedPosition, positions[^1]);
    }

    [Fact]
    public void The_wheel_moves_a_list_by_whole_units_and_not_beyond_its_end_for_good()
    {
        var (scroll, content) = AddScroll(1000);
        _stage.Frames(2);
        _stage.Move(0, 0);
        // One notch should move about a hundred units and come to rest on a whole number. The
        // fifty below go far past the end at 1000 - 300 = 700, and the list must come back to it.
        _stage.Input.Turn(-1);
        _stage.Frames(120);
        Assert.InRange(content.AnchoredPosition.Y, 90, 130);
        Assert.Equal(MathF.Round(content.AnchoredPosition.Y), content.AnchoredPosition.Y);
        _stage.Input.Turn(-50);
        _stage.Frames(300);
        Assert.Equal(700, content.AnchoredPosition.Y, 0.6f);
        Assert.Equal(0, scroll.VerticalPosition, 0.001f);
    }

    [Fact]
    public void A_content_that_fits_stays_at_the_top()
    {
        var (scroll, content) = AddScroll(100);
        _stage.Frames(2);
        // With a content of 100 in a view of 300 there is nothing to scroll, so the position stays
        // at exactly 1, the top.
        _stage.Input.Turn(-3);
        _stage.Move(0, 0);
        _stage.Frames(100);
        Assert.Equal(0, content.AnchoredPosition.Y, 0.01f);
        Assert.Equal(1, scroll.VerticalPosition);
    }

    (ScrollView Scroll, RectTransform Content) AddScroll(float height)
    {
        var scroll = _stage.New<ScrollView>("list", Vector2.Zero, new Vector2(200, 300));
        // Anchored and pivoted at its top, the content has Y 0 when the list is at its start, and
        // Y grows by as much as is scrolled.
        var content = _stage.New("content", scroll.Object, Vector2.Zero, new Vector2(200, height)).Rect!;
        (content.AnchorMin, content.AnchorMax, content.Pivot) = (new Vector2(0.5f, 1), new Vector2(0.5f, 1), new Vector2(0.5f, 1));
        scroll.Content = content;
        return (scroll, content);
    }

    InputField AddField(string name, float y)
    {
        var field = _stage.New<InputField>(name, new Vector2(0, y), new Vector2(400, 60));
        field.Label = _stage.New<Text>("label", Vector2.Zero, new Vector2(380, 50), field.Object);
        // The frame lets the new field take its place before a test clicks on it.
        _stage.Frames(1);
        return field;
    }
}

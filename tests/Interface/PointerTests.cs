/*
 * Checks how the pointer and the Enter key find their receiver and when a press counts as a click.
 * Components derived from Recording write what they are told into one shared log, whose order the
 * tests compare, while tests with real buttons count calls of Clicked. Time passes only in the
 * frames that the stage runs: a Click is one frame as long as its pause, then three of 0.02
 * seconds with the button up, down and up. So the second press comes pause + 0.04 seconds after
 * the last release, and the expected results hang on these sums.
 */
using System.Numerics;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Interface;

public sealed class PointerTests : IDisposable
{
    readonly TestStage _stage = new();
    readonly List<string> _log = [];

    public void Dispose() => _stage.Dispose();

    [Fact]
    public void What_lies_on_top_is_hit_unless_it_is_masked_hidden_or_takes_no_touches()
    {
        Add<Recorder>("low");
        var middle = Add<Recorder>("middle");
        var top = Add<Recorder>("top");
        _stage.Click(0, 0);
        // Later siblings lie on top, so the first click went to the last one added. A canvas with
        // an order of its own lifts the middle one above it.
        middle.Object.AddComponent<Canvas>().OverridesOrder = true;
        middle.Object.GetComponent<Canvas>()!.Order = 5;
        _stage.Click(0, 0);
        middle.Object.GetComponent<Canvas>()!.ReceivesTouches = false;
        _stage.Click(0, 0);
        var group = top.Object.AddComponent<Group>();
        // Being invisible does not keep an object from being hit: the fourth click still goes to
        // the top one. Only IsTouchable lets it through, and then to the low one, since the middle
        // canvas still takes no touches.
        group.Alpha = 0;
        _stage.Click(0, 0);
        group.IsTouchable = false;
        _stage.Click(0, 0);
        Assert.Equal(["top clicked", "middle clicked", "top clicked", "top clicked", "low clicked"], Only("clicked"));
    }

    [Fact]
    public void A_mask_cuts_off_touches_and_a_turned_object_is_hit_where_it_shows()
    {
        var window = _stage.New("window", _stage.Canvas, new Vector2(-200, 0), new Vector2(100, 100));
        window.AddComponent<ClipMask>();
        Record(_stage.New<Recorder>("wide", Vector2.Zero, new Vector2(300, 50), window));
        var turned = Add<Recorder>("turned", 200);
        turned.Transform.LocalAngles = new Vector3(0, 0, 45);
        // The window shows -250 to -150 of the wide object, so -240 and -160 hit while -260 and
        // -140 are cut off. Turned by 45 degrees, the square reaches 70.7 to each side of 200,
        // which takes in 265 and 135.
        foreach (float x in new[] { -240f, -260, -160, -140, 265, 135 })
            _stage.Click(x, 0);
        // This lies within the square as it was before the turn, but 45 + 45 = 90 is beyond the
        // 70.7 of the turned one.
        _stage.Click(245, 45);
        Assert.Equal(["wide clicked", "wide clicked", "turned clicked", "turned clicked"], Only("clicked"));
    }

    [Fact]
    public void An_event_goes_to_the_nearest_object_above_that_takes_its_kind()
    {
        var panel = Add<Dragger>("panel");
        var button = _stage.New<Recorder>("button", Vector2.Zero, new Vector2(50, 50), panel.Object);
        Record(button);
        // The label is hit first but takes no events, so they rise to the button. The button takes
        // no drags, so those rise on to the panel.
        _stage.New<Text>("label", Vector2.Zero, new Vector2(50, 50), button.Object);
        _stage.Click(0, 0);
        Assert.Equal(["button entered", "button pressed", "button released", "button clicked"], _log);
        _log.Clear();
        _stage.Move(0, 0, true);
        _stage.Move(30, 0);
        _stage.Move(40, 0);
        _stage.Move(40, 0, false);
        // The button is released as soon as the drag begins, not when the finger goes up, and gets
        // no click. 30 is outside the button, whose half is 25, but still on the panel.
        Assert.Equal(["button pressed", "button left", "panel drag begins", "button released", "panel dragged 30", "panel dragged 10", "panel drag ends"], _log);
    }

    [Fact]
    public void A_press_that_ends_elsewhere_is_no_click()
    {
        Add<Recorder>("button");
        _stage.Move(0, 0);
        _stage.Move(0, 0, true);
        _stage.Move(300, 0);
        _stage.Move(300, 0, false);
        // The release goes to the object that was pressed, although the pointer is far away by
        // then.
        Assert.Equal(["button entered", "button pressed", "button left", "button released"], _log);
    }

    [Fact]
    public void Quick_clicks_belong_to_what_the_first_one_has_met_for_as_long_as_they_go_on()
    {
        Add<Recorder>("below");
        var dialog = Add<Recorder>("dialog");
        _stage.Click(0, 0);
        dialog.Object.IsActive = false;
        // Only the press of it comes in time.
        _stage.Click(2, 2, pause: 0.4f);
        // This press comes more than 0.8 seconds after the first click, but only 0.44 after the
        // second release. The series goes on from its latest click, so the object below is still
        // spared.
        _stage.Click(0, 0, pause: 0.4f);
        Assert.DoesNotContain("below pressed", _log);
        // With the usual pause the press comes 0.54 seconds after the last release, which ends the
        // series.
        _stage.Click(0, 0);
        Assert.Equal(["dialog clicked", "below clicked"], Only("clicked"));
    }

    [Fact]
    public void A_press_that_lasts_is_taken_up_by_what_has_come_but_is_no_click()
    {
        Add<Recorder>("below");
        var dialog = Add<Recorder>("dialog");
        _stage.Click(0, 0);
        dialog.Object.IsActive = false;
        _stage.World.RunFrame(0.2f);
        _log.Clear();
        _stage.Move(0, 0, true);
        Assert.DoesNotContain("below pressed", _log);
        // The hand rests for half a second with the button down. The press reaches the new object
        // in that time, without any movement or second press.
        _stage.Frames(25);
        _stage.Move(0, 0, false);
        Assert.Equal(["below pressed"], Only("pressed"));
        Assert.Empty(Only("clicked"));
    }

    /// <summary>Places of the hand, of which the button takes those below 50.</summary>
    [Theory]
    [InlineData(44, 56, 44)]
    [InlineData(56, 44)]
    [InlineData(44, 44, 44, 44)]
    public void Of_quick_clicks_at_the_edge_of_a_button_one_counts(params int[] places)
    {
        int clicks = 0;
        _stage.New<Button>("buy", Vector2.Zero, new Vector2(100)).Clicked.Add(() => clicks++);
        foreach (int y in places)
            _stage.Click(0, y, pause: 0.15f);
        // The button ends at 50, so 56 misses it. A miss at first must not swallow the hit that
        // follows, and further hits must not add to the first.
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void Who_slips_on_a_row_can_choose_it_at_once()
    {
        int clicks = 0;
        _stage.New<Button>("row", Vector2.Zero, new Vector2(100, 60), Add<Dragger>("list").Object).Clicked.Add(() => clicks++);
        _stage.Move(0, 0);
        _stage.Move(0, 0, true);
        // The hand moves 14 while the button is down but stays on the row. This slip and the quick
        // click after it must together give one click.
        _stage.Move(14, 0);
        _stage.Move(14, 0, false);
        _stage.Click(14, 0, pause: 0.1f);
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void A_double_click_whose_first_half_lasts_counts_once()
    {
        int clicks = 0;
        _stage.New<Button>("buy", Vector2.Zero, new Vector2(100)).Clicked.Add(() => clicks++);
        _stage.Frames(50);
        _stage.Move(0, 0, true);
        _stage.Frames(25);
        _stage.Move(0, 0, false);
        // This press comes 0.64 seconds after the first press but only 0.12 after its release.
        // Reckoned from the first press, it would count as a new click.
        _stage.Click(0, 0, pause: 0.08f);
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void A_list_can_be_dragged_beside_a_row_that_was_just_clicked()
    {
        var list = Add<Dragger>("list");
        _stage.New<Button>("row", Vector2.Zero, new Vector2(100, 60), list.Object);
        _stage.Click(0, 25);
        _stage.World.RunFrame(0.2f);
        // The row ends at 30, so this press is 11 from the last click but outside the row. The
        // list must get it although it comes only 0.22 seconds after the release.
        _stage.Move(0, 36, true);
        _stage.Move(0, 80);
        _stage.Move(0, 80, false);
        Assert.Contains("list drag begins", _log);
    }

    [Theory]
    [InlineData(2)]
    [InlineData(10)]
    [InlineData(12)]
    public void A_press_every_half_second_counts_each_time_however_long_it_lasts(int framesHeld)
    {
        int clicks = 0;
        _stage.New<Button>("raise", Vector2.Zero, new Vector2(100)).Clicked.Add(() => clicks++);
        _stage.Move(0, 0, false);
        for (int i = 0; i < 6; i++)
        {
            _stage.Move(0, 0, true);
            _stage.Frames(framesHeld - 1);
            _stage.Move(0, 0, false);
            // A round has 25 frames, or 0.5 seconds from press to press, whatever framesHeld is.
            // With 12 frames held, only 0.26 seconds lie between release and next press, and it
            // must still count.
            _stage.Frames(24 - framesHeld);
        }
        Assert.Equal(6, clicks);
    }

    [Fact]
    public void Impatient_clicks_while_a_purchase_is_under_way_begin_no_second_one()
    {
        int clicks = 0;
        var buy = _stage.New<Button>("buy", Vector2.Zero, new Vector2(100));
        buy.Clicked.Add(() => (clicks, buy.IsWaiting) = (clicks + 1, true));
        _stage.Click(0, 0);
        _stage.Click(0, 0);
        buy.IsWaiting = false;
        // The button waits no longer, but this press follows the refused click by 0.19 seconds. A
        // click that was refused carries the series on all the same.
        _stage.Click(0, 0, pause: 0.15f);
        _stage.Click(0, 0, pause: 0.15f);
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void A_series_of_quick_clicks_counts_once_but_on_what_is_made_for_repetition()
    {
        var counts = new Dictionary<string, int>();
        foreach (var (name, x, repeats) in new[] { ("buy", 0f, false), ("more", 200, true) })
        {
            var button = _stage.New<Button>(name, new Vector2(x, 0), new Vector2(100));
            button.Repeats = repeats;
            button.Clicked.Add(() => counts[name] = counts.GetValueOrDefault(name) + 1);
            // The place shifts by 15 from click to click, which does not break the series. The
            // first click on "more" comes just as quickly after the last on "buy" but 200 away,
            // and counts.
            for (int i = 0; i < 5; i++)
                _stage.Click(x + i % 2 * 15, 0, pause: 0.2f);
        }
        Assert.Equal((1, 5), (counts["buy"], counts["more"]));
    }

    /// <summary>As one follows a fish, by clicks or while the button is held.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_hand_that_wanders_presses_nothing_that_has_come_meanwhile(bool holds)
    {
        var sea = Add<Recorder>("sea").Object;
        sea.Rect!.SizeDelta = new Vector2(1000, 600);
        // This one is not given the shared log, so its drags stay out of what is compared.
        sea.AddComponent<Dragger>();
        var question = Add<Recorder>("question", 60);
        question.Object.IsActive = false;
        for (int x = 0; x < 60; x += 10)
        {
            if (holds)
                _stage.Move(x, 0, true);
            else
                _stage.Click(x, 0, pause: 0.14f);
        }
        question.Object.IsActive = true;
        _stage.Move(60, 0, false);
        // The hand is now 60 from where it began, but each step was only 10. The place is compared
        // with the latest one, not with the first.
        _stage.Click(60, 0, pause: 0.14f);
        Assert.DoesNotContain("question pressed", _log);
    }

    [Fact]
    public void A_double_click_leaves_the_keyboard_where_its_first_half_has_led_it()
    {
        var (friend, line) = (_stage.New<Button>("friend", Vector2.Zero, new Vector2(100)), _stage.New<Button>("line", new Vector2(200, 0), new Vector2(100)));
        friend.Clicked.Add(line.Select);
        _stage.Click(-45, 0);
        _stage.Click(-45, 0, pause: 0.2f);
        Assert.Equal(line.Object, _stage.World.Pointer.Selected);
        friend.Object.IsActive = false;
        // With the friend gone, the second half of a double click falls on nothing, and that must
        // not take the selection away either.
        _stage.Click(-45, 0, pause: 0.2f);
        Assert.Equal(line.Object, _stage.World.Pointer.Selected);
    }

    [Fact]
    public void Enter_struck_twice_answers_no_question_that_the_first_stroke_has_brought()
    {
        List<string> pressed = [];
        var (send, confirm) = (_stage.New<Button>("send", Vector2.Zero, new Vector2(100)), _stage.New<Button>("confirm", new Vector2(200, 0), new Vector2(100)));
        send.Clicked.Add(() =>
        {
            pressed.Add("send");
            confirm.Select();
        });
        confirm.Clicked.Add(() => pressed.Add("confirm"));
        _stage.Frames(1);
        send.Select();
        _stage.Press(ControlKeys.Enter);
        _stage.Frames(10);
        // The second stroke comes 0.22 seconds after the first and is ignored, although "confirm"
        // is already selected. The third comes 0.62 seconds later and is taken.
        _stage.Press(ControlKeys.Enter);
        Assert.Equal(["send"], pressed);
        _stage.Frames(30);
        _stage.Press(ControlKeys.Enter);
        Assert.Equal(["send", "confirm"], pressed);
    }

    [Fact]
    public void Every_filter_under_the_pointer_is_asked_once_a_frame_also_when_pressed_and_released()
    {
        var low = Add<Filter>("low");
        // Add has already given it a touch area. With two of them on one object, the filter must
        // still be asked only once.
        low.Object.AddComponent<TouchArea>();
        Add<Recorder>("middle");
        Add<Filter>("top");
        _stage.Move(0, 0);
        _stage.Move(0, 0);
        _log.Clear();
        _stage.Move(0, 0, true);
        _stage.Move(0, 0, false);
        // Filters are asked before any event is sent, from top to bottom, even the one beneath the
        // object that is hit. Each answers no, so the middle one gets the events.
        Assert.Equal(["top asked, down", "low asked, down", "middle pressed", "top asked, up", "low asked, up", "middle released", "middle clicked"], _log);
    }

    [Fact]
    public void The_event_follows_the_pointer_while_it_is_down()
    {
        var button = Add<Recorder>("button");
        _stage.Move(0, 0);
        _stage.Move(0, 0, true);
        // The same event object is kept and looked at again after the move: Position follows the
        // pointer and PressPosition stays. Pixels count from the lower left corner, so the canvas
        // origin is (500, 300).
        var kept = button.Last!;
        _stage.Move(70, 0);
        Assert.Equal(new Vector2(570, 300), kept.Position);
        Assert.Equal(new Vector2(500, 300), kept.PressPosition);
    }

    [Fact]
    public void Without_an_active_switch_nothing_is_told_and_a_press_under_way_ends()
    {
        var toggle = _stage.World.Scenes.FindObject("switch")!;
        Add<Recorder>("button");
        _stage.Move(0, 0);
        _stage.Move(0, 0, true);
        // The press ends with a release and a leave but no click. The whole Click made while the
        // switch is off adds nothing to the log.
        toggle.IsActive = false;
        _stage.Move(0, 0);
        _stage.Click(0, 0);
        Assert.Equal(["button entered", "button pressed", "button released", "button left"], _log);
        toggle.IsActive = true;
        _stage.Click(0, 0);
        Assert.Contains("button clicked", _log);
    }

    [Fact]
    public void A_handler_that_destroys_its_object_or_throws_stops_nothing()
    {
        // The output is static and outlives the stage, so it has to be put back even if the test
        // fails.
        var before = Log.Output;
        Log.Output = (_, _) => { };
        try
        {
            var button = _stage.New<Button>("button", Vector2.Zero, new Vector2(100, 100));
            int clicks = 0;
            button.Clicked.Add(() => throw new InvalidOperationException("expected"));
            button.Clicked.Add(() => clicks++);
            // The destruction comes last among the handlers. The second click then finds no
            // button, which keeps the count at 1.
            button.Clicked.Add(() => button.Object.DestroyNow());
            _stage.Click(0, 0);
            _stage.Click(0, 0);
            Assert.Equal(1, clicks);
        }
        finally
        {
            Log.Output = before;
        }
    }

    [Fact]
    public void A_button_clicks_when_it_has_shrunk_away_from_a_quiet_pointer()
    {
        var button = _stage.New<Button>("button", Vector2.Zero, new Vector2(100, 100));
        button.PressedScale = 0.8f;
        int clicks = 0;
        button.Clicked.Add(() => clicks++);
        // Pressing shrinks the half width from 50 to 40, so the button's edge withdraws from under
        // the pointer at 49. A pointer that has not moved must still click.
        _stage.Click(49, 0);
        Assert.Equal(1, clicks);
        button.Interactable = false;
        _stage.Click(0, 0);
        button.Interactable = true;
        button.Clicked.RemoveAll();
        _stage.Click(0, 0);
        Assert.Equal(1, clicks);
    }

    /// <summary>
    /// Filters by the end of the line, and only when it is enumerated, so the log must not be
    /// cleared before that.
    /// </summary>
    IEnumerable<string> Only(string what) => _log.Where(line => line.EndsWith(what, StringComparison.Ordinal));

    T Add<T>(string name, float x = 0)
        where T : Recording, new()
    {
        var result = _stage.New<T>(name, new Vector2(x, 0), new Vector2(100, 100));
        Record(result);
        return result;
    }

    void Record(Recording component) => component.Log = _log;

    abstract class Recording : Component
    {
        /// <summary>
        /// A list of its own until Record puts the shared one in its place. Inside these classes
        /// the name hides the engine's Log.
        /// </summary>
        public List<string> Log = [];

        protected void Note(string what) => Log.Add($"{Name} {what}");
    }

    sealed class Recorder : Recording, IClickable, IPressable, IHoverable
    {
        public PointerEvent? Last { get; private set; }

        public void OnClick(PointerEvent pointer) => Note("clicked");

        public void OnPress(PointerEvent pointer)
        {
            Last = pointer;
            Note("pressed");
        }

        public void OnRelease(PointerEvent pointer) => Note("released");

        public void OnEnter(PointerEvent pointer) => Note("entered");

        public void OnLeave(PointerEvent pointer) => Note("left");
    }

    sealed class Dragger : Recording, IDraggable
    {
        public void OnDragBegin(PointerEvent pointer) => Note("drag begins");

        public void OnDrag(PointerEvent pointer) => Note($"dragged {pointer.Delta.X}");

        public void OnDragEnd(PointerEvent pointer) => Note("drag ends");
    }

    sealed class Filter : Recording, IHitFilter
    {
        public bool IsHit(Vector2 pixel, Camera camera)
        {
            // The press is visible to a filter in the very frame in which it happens.
            var pointer = World.Current.Pointer;
            Note("asked" + (pointer.WentDown ? ", down" : pointer.WentUp ? ", up" : ""));
            return false;
        }
    }
}

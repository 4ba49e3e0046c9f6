/*
 * Runs the Lua parts and pop-ups of the interface inside a whole client and reads the outcome from
 * scripts, labels and scene objects. Start waits for the login view and defines the globals that
 * the later scripts use, so it comes first in the tests. Run executes a piece of script, Read
 * brings the value of an expression back as text, and the fixture's clicks and typing stand for
 * the player. Globals such as panel, answer and told carry state from one Run to the next within a
 * test.
 */
using Oxnyl.Client;
using Oxnyl.Engine;
using Xunit;
using static Oxnyl.Tests.ClientFixture;

namespace Oxnyl.Tests.Ui;

/// <summary>The pieces of the screens, put together by a script and used with the pointer.</summary>
public sealed class ScreenPieceTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance of the class for each test case, so no globals or open views pass
    /// from one test to another.
    /// </summary>
    readonly ClientFixture _game = new();

    static ScriptHost Scripts => NylLuaMgr.Instance.luaEnv;

    /// <summary>
    /// Finds the window that Start puts there under this name, so it is of use only after Start.
    /// </summary>
    static Transform Panel => Views.GetViewRoot(ZqUILayer.NextView)!.Find("Panel")!;

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// Short forms are cut and not rounded: 1,299,999 gives 1.2M. 9007199254740993 is 2^53 + 1,
    /// which a double cannot hold, so it shows that whole numbers stay whole. 11100 seconds are 3 ×
    /// 3600 + 5 × 60, and a negative time left reads as zero. Plain replaces a '&lt;' before a
    /// letter, a slash or the end, but leaves the one in '&lt;3'.
    /// </summary>
    [Fact]
    public void Numbers_times_and_the_words_of_others_read_well()
    {
        Start();
        (string Call, string Text)[] cases =
        [
            ("Number(0)", "0"), ("Number(-123456)", "-123,456"), ("Number(9007199254740993)", "9,007,199,254,740,993"),
            ("Short(99999)", "99,999"), ("Short(999999)", "999K"), ("Short(1299999)", "1.2M"), ("Short(3000000000)", "3B"),
            ("TimeLeft(-4)", "0:00"), ("TimeLeft(249)", "4:09"), ("TimeLeft(11100)", "3h 05m"), ("TimeLeft(187200)", "2d 4h"),
            ("Ago(Words.Now() + 9)", "just now"), ("Ago(Words.Now() - 150)", "2 min ago"), ("Ago(Words.Now() - 260000)", "3 days ago"),
            (@"Plain('<size=900>a\n</b> <3 <')", "‹size=900>a ‹/b> <3 ‹"), ("Plain('海海海海', 3)", "海海海…"), ("Plain('海海海', 3)", "海海海"),
        ];
        // The call is part of both sides, so a failure names the expression that read wrongly.
        Assert.Equal(cases, cases.Select(one => (one.Call, Read("Words." + one.Call))));
    }

    [Fact]
    public void A_list_knows_its_chosen_row_again_and_its_cells_act_for_the_row_that_they_show()
    {
        Start();
        // The list is filled and scrolled to its last row while its page is still hidden behind
        // the tab 'Other'. The function told adds to what is there, so a choice that is reported
        // twice would show.
        Run("""
            put('Tabs', panel.root, 'tabs')
            put('List', put('Things', panel.root, 'page'), 'grid')
            tabs = panel:Tabs('Tabs', { 'Other', 'Things' })
            function rows(first, last)
                local made = {}
                for guid = first, last do made[#made + 1] = { Guid = guid } end
                return made
            end
            list = panel:List('Things/List', function(cell, row) cell:Item('', 2001, row.Guid) end,
                { key = 'Guid', empty = 'Soon', choose = function(row) told = (told or '') .. row.Guid .. ' ' end })
            list:Show(rows(1, 10000))
            list:Reveal(10000)
            """);
        ZqEngineTools.SetLayer(Panel, Layers.Number("UI"), spareEffects: false);
        var grid = Panel.Find("Things/List")!.Object.GetComponent<UIGroup>()!;
        Assert.False(grid.IsActive);
        _game.Click(Panel.Find("Tabs/Things")!.Object);
        // Cells are counted from 0, so cell 9999 shows the row with Guid 10000. The one click both
        // chooses the row and opens the hint card of its item.
        _game.Click(grid.GetCell(9999)!);
        Assert.Equal("10000 ", Read("told"));
        Assert.Equal("10,000", grid.GetCell(9999)!.Transform.Find("Amount")!.Object.GetComponent<Text>()!.Content);
        Assert.Contains("Gems", _game.TextOf("Game/Canvas/HintCard/Title"));

        // These are new tables, so the chosen row can be known again only by its key. Guid 10000
        // is now the third row, at index 2.
        Run("list:Show(rows(9998, 10001))");
        Assert.Equal([false, false, true, false], Enumerable.Range(0, 4).Select(i => grid.GetCell(i)!.Transform.Find("Chosen")!.Object.IsActive));
        // Without rows the choice is forgotten, the text for an empty list appears and the hint
        // card goes.
        Run("list:Show({})");
        _game.RunFrames(3);
        Assert.Equal(("nil", "Soon"), (Read("list.chosen"), _game.TextOf("Game/Canvas/NextView/Panel/Things/List/Empty/Label")));
        Assert.Null(Views.CanvasTrans!.Find("HintCard"));
    }

    [Fact]
    public void Pop_ups_hand_over_only_what_is_allowed()
    {
        Start();
        Run("Popup.Amount({ item = 2001, least = 5, most = 50, price = 120 }, function(amount) answer = amount end)");
        _game.Click(Part(AskAmount, "Panel/Amount/Less").Object);
        _game.Click(AskAmount, "Panel/Amount/More");
        // Less and then More end at 6, one above the least of 5, and 6 × 120 is 720.
        Assert.Equal("720", _game.TextOf(AskAmount, "Panel/Total/Amount"));
        _game.Click(AskAmount, "Panel/Amount/Field");
        // Twenty digits are more than a 64-bit integer holds, and there is a sign and a letter
        // besides. The answer still lands on the most that is allowed.
        Enter("-99999999999999999999x");
        Assert.Equal("50", Read("answer"));

        Run("Popup.Number({ most = 500 }, function(number) answer = number end)");
        // Unlike the amount above, a number over the limit is refused: the old answer of 50 stays
        // and the dialog names the limit.
        Enter("501");
        Assert.Equal(("50", "The most is 500"), (Read("answer"), _game.TextOf(AskText, "Panel/Problem")));
        Run("Popup.Text({ is_secret = true }, function(text) answer = text end)");
        _game.Input.Type(" a ");
        _game.RunFrame();
        Assert.Equal("•••", _game.TextOf(AskText, "Panel/Field/Label"));
        // Types nothing more and only confirms. The spaces around the secret have to survive, and
        // the field must not keep it afterwards.
        Enter("");
        Assert.Equal((" a ", ""), (Read("answer"), _game.TextOf(AskText, "Panel/Field/Label")));

        // Rewards asked for in quick succession join in one dialog, and equal items are added up:
        // 500 + 700 of item 1001 make 1,200, beside the two of 2001.
        Run("Popup.Rewards({ { 1001, 500 }, { 2001, 2 } }) Popup.Rewards({ { 1001, 700 } })");
        _game.Await(Rewards);
        var things = Views.GetViewTransform(Rewards)!.Object.GetComponentBelow<UIGroup>()!;
        Assert.Equal((2, "1,200"), (things.dataCount, things.GetCell(0)!.Transform.Find("Item/Amount")!.Object.GetComponent<Text>()!.Content));
        _game.Click(Rewards, "Panel/Confirm");
        Run("Popup.Rewards({ { 2001, 1 } })");
        _game.Await(Rewards);
        // Confirming has emptied the dialog, so the new reward does not join the old ones. The
        // same group is read again, as the view is used once more.
        Assert.Equal(1, things.dataCount);
    }

    [Fact]
    public void Gold_is_shown_and_typed_in_the_players_unit()
    {
        Start();
        // The table is static and outlives the fixture, so the changed unit has to be dropped in
        // the finally block, even when an assertion fails.
        Config_Constant.GetData(236034)!.Value = 0.01f;
        try
        {
            Run("""
                put('Price', panel.root, 'price')
                put('Wage', panel.root, 'amount')
                panel:Price('Price', 1001, 12345)
                wage = panel:Amount('Wage', print, true)
                wage:SetRange(100, 1234567, 1234567)
                """);
            var field = Panel.Find("Wage/Field")!.Object.GetComponent<InputField>()!;
            // With a unit of 0.01 the raw 12345 reads as 123.45. The field shows 1234567 as 12345,
            // without the fraction, while the value behind it keeps the full raw amount.
            Assert.Equal(("123.45", "123K", "12345", "1234567"),
                (_game.TextOf("Game/Canvas/NextView/Panel/Price/Amount"), Read("Words.ShortGold(12345678)"), field.Content, Read("wage.value")));
            // What is typed counts in the player's unit: 50 / 0.01 is 5000 raw.
            field.Content = "50";
            Assert.Equal("5000", Read("wage.value"));
        }
        finally
        {
            Config_Constant.CleanData();
        }
    }

    [Fact]
    public void The_dialog_that_was_opened_last_lies_in_front_whichever_was_loaded_first()
    {
        const int settings = 3031;
        Start();
        // The settings are loaded first but shown last, so an order taken from loading would put
        // them behind the rewards.
        Views.PreLoadUI(settings);
        Run("Popup.Rewards({ { 1001, 500 } })");
        _game.Await(Rewards);
        Views.Show(settings);
        Assert.True(Views.GetViewTransform(settings)!.SiblingIndex > Views.GetViewTransform(Rewards)!.SiblingIndex);
    }

    [Theory]
    [InlineData("button-gold")]
    [InlineData("button-small-gold")]
    [InlineData("button-small-red")]
    public void A_dark_button_looks_like_a_calm_one_and_gets_its_own_look_back(string template)
    {
        Start();
        Run($"put('Calm', panel.root, 'button'); put('Own', panel.root, '{template}')");
        var own = Look("Own");
        // The two looks have to differ at first, or the comparisons below would prove nothing.
        Assert.NotEqual(Look("Calm"), own);
        // A button without an action goes dark. Doing it twice shows that the second call does not
        // take the calm look for the button's own.
        Run("panel:Button('Own', 'NO'); panel:Button('Own', 'STILL NO')");
        Assert.Equal(Look("Calm"), Look("Own"));
        Run("panel:Button('Own', 'YES', print)");
        Assert.Equal(own, Look("Own"));

        static (Sprite?, Color) Look(string name) =>
            (Panel.Find(name)!.Object.GetComponent<Image>()!.Sprite, Panel.Find(name + "/Label")!.Object.GetComponent<Text>()!.Color);
    }

    [Fact]
    public void A_tip_makes_way_for_a_dialog_that_opens_after_it()
    {
        Start();
        Run("Popup.Tip(('Long enough to stay. '):rep(4))");
        _game.Await(Tip);
        var tip = Views.GetViewTransform(Tip)!;
        // Measured from the middle of the view, so a tip above the middle is positive and one
        // below it negative.
        float Height() => tip.Find("Panel")!.Position.Y - tip.Position.Y;
        Assert.True(Height() > 0);
        Run("Popup.Sure('Sure', 'Is it?', 'YES', print)");
        _game.RunUntil(() => Height() < 0);
    }

    [Fact]
    public void An_answer_is_for_the_question_that_was_shown_and_not_for_the_next()
    {
        Start();
        Run("""
            Notices, said = require 'part/Notices', ''
            function ask(name)
                Notices.Add { icon = 'UI/Icon/check', text = name, yes = 'YES', accept = function() said = said .. name end, is_stale = function() return stale == name end }
            end
            ask('first')
            ask('second')
            """);
        Press("first");
        Assert.Equal("", Read("said"));
        Press("second");
        Assert.Equal("second", Read("said"));

        void Press(string name)
        {
            // The shown question is made stale and dropped from the list with no frame in between,
            // so the view still shows the first one when its button is clicked. That click must
            // not accept the second, which is why said stays empty. On the second call stale is
            // still 'first', so the answer counts.
            _game.Await(Notice, name);
            // Another question may have come just now, and dropped the stale one.
            Run("stale = 'first' Notices.First()");
            Views.GetViewTransform(Notice)!.Find("Panel/Yes")!.Object.GetComponent<Button>()!.Click();
        }
    }

    static void Run(string script) => Scripts.Run(script, "test");

    /// <summary>
    /// The value passes through the global read. Since tostring is applied, nil arrives as "nil"
    /// and numbers as text.
    /// </summary>
    static string Read(string expression)
    {
        Run($"read = tostring({expression})");
        return Scripts.Get<string>("read")!;
    }

    /// <summary>
    /// put looks for the copy directly after Load, so it relies on Load calling back before it
    /// returns.
    /// </summary>
    void Start()
    {
        _game.Await(LoginView);
        Run("""
            Words, Popup = require 'part/Words', require 'part/Popup'
            function put(name, parent, template)
                CS.NylLuaUtils.Load('Prefab', 'UI/Part/' .. template, function(found) found[0]:Copy(parent).Name = name end)
                return parent:Find(name)
            end
            panel = require('part/Part').New(put('Panel', CS.NylUiMgr.Instance:GetViewRoot(CS.ZqUILayer.NextView), 'window'))
            """);
    }

    /// <summary>
    /// The text gets a frame of its own, so that it is in the field before Enter is handled.
    /// </summary>
    void Enter(string text)
    {
        _game.Input.Type(text);
        _game.RunFrame();
        _game.Input.Press(ControlKeys.Enter);
        _game.RunFrame();
    }
}

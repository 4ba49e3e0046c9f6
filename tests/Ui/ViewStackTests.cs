/*
 * Checks how views of different layers hide, reveal and release one another, by comparing the
 * notes their Lua callbacks leave with an expected string. One running game serves the tests of
 * the class; its callbacks append to the Lua table `heard`, which Heard() reads and empties. The
 * constructor registers eight views under ids 1 to 8 and clears the stage. The Lua globals `hold`,
 * `failing` and `returning` steer the callbacks, so a test sets them through Script before the
 * step they should affect.
 */
using Oxnyl.Client;
using Oxnyl.Engine;
using Xunit;
using static Oxnyl.Tests.ClientFixture;

namespace Oxnyl.Tests.Ui;

/// <summary>Views of several layers, in the running game; what their scripts are told is written down.</summary>
public sealed class ViewStackTests : IClassFixture<ViewStackTests.RunningGame>, IDisposable
{
    const string AnyTemplate = "UI/Common/View/TipView";

    /// <summary>
    /// A view's id is its place here plus one, so W1 is 1 and V1 is 3; Id() and Heard() both rely
    /// on this order.
    /// </summary>
    static readonly (string Name, ZqUILayer Layer)[] _views =
    [
        ("W1", ZqUILayer.Window), ("W2", ZqUILayer.Window), ("V1", ZqUILayer.View), ("V2", ZqUILayer.View), ("B", ZqUILayer.Bottom),
        ("T", ZqUILayer.Tips), ("P1", ZqUILayer.Popup), ("P2", ZqUILayer.Popup),
    ];

    readonly ClientFixture _game;

    public ViewStackTests(RunningGame running)
    {
        _game = running.Client;
        // The game outlives each test, so views left on the stage go first, and the notes that
        // this makes are thrown away by Heard() below.
        Views.ClearNode();
        for (int i = 0; i < _views.Length; i++)
            Config_UI.SetData(i + 1, new Config_UI { UID = i + 1, Path = AnyTemplate, UILayer = _views[i].Layer, bLuaView = true });
        Heard();
    }

    public void Dispose() => Views.ClearNode();

    /// <summary>
    /// "V1&lt;W2" means V1 was shown by way of W2, and "-V1" that it was hidden. In the third case
    /// W1 hides B, and W2 hides V1 and then W1, while T in the tips layer stays. Popups do not hide
    /// each other: P1 is told again when P2 above it goes, but not in the last case, where T came
    /// between them.
    /// </summary>
    [Theory]
    [InlineData("+V1 +V1", "V1<V1 V1<V1", "V1")]
    [InlineData("+V1 +V2 +V1", "V1<V1 V2<V2 V1<V1", "V1 V2")]
    [InlineData("+B +W1 +V1 +T +W2", "B<B -B W1<W1 V1<V1 T<T -V1 -W1 W2<W2", "W2 T")]
    [InlineData("+B +W1 +V1 +W2 -W2", "B<B -B W1<W1 V1<V1 -V1 -W1 W2<W2 -W2 W1<W2 V1<W2", "W1 V1")]
    [InlineData("+B +W1 -W1", "B<B -B W1<W1 -W1 B<W1", "B")]
    [InlineData("+W1 +V1 +T -W1", "W1<W1 V1<V1 T<T -V1 -W1", "T")]
    [InlineData("+W1 +W2 +W1 -W1", "W1<W1 -W1 W2<W2 -W2 W1<W1 -W1 W2<W1", "W2")]
    [InlineData("+P1 +P2 -P2", "P1<P1 P2<P2 P1<P2 -P2", "P1")]
    [InlineData("+P1 +T +P2 -P2 -T -T", "P1<P1 T<T P2<P2 -P2 -T", "P1")]
    public void Views_cover_and_uncover_each_other_by_their_layers(string steps, string heard, string visible)
    {
        foreach (string step in steps.Split(' '))
        {
            if (step[0] == '+')
                Views.Show(Id(step[1..]));
            else
                Views.Hide(Id(step[1..]));
        }
        Assert.Equal(heard, Heard());
        Assert.Equal(visible.Split(' ').Order(), _views.Select(view => view.Name).Where(name => Views.GetViewActive(Id(name))).Order());
    }

    /// <summary>
    /// The delay is about two seconds: the view lives at 1.9 and is gone at 2.1. The first two runs
    /// add up to three seconds, so the same object survives only if showing it again stops the
    /// countdown.
    /// </summary>
    [Fact]
    public void A_hidden_view_is_released_a_little_later_unless_it_comes_back()
    {
        Views.Show(Id("V1"));
        var obj = Views.GetViewTransform(Id("V1"))!.Object;
        Views.Hide(Id("V1"));
        _game.Run(1.5);
        Views.Show(Id("V1"));
        _game.Run(1.5);
        Assert.Same(obj, Views.GetViewTransform(Id("V1"))!.Object);
        Views.Hide(Id("V1"));
        _game.Run(1.9);
        Assert.True(Views.GetViewSurvive(Id("V1")));
        _game.Run(0.2);
        Assert.False(Views.GetViewSurvive(Id("V1")));
        Assert.False(obj.Exists());
        Assert.EndsWith("free V1", Heard());
    }

    /// <summary>
    /// OnHide shows W2 again once, since it resets `returning` first; the second Hide therefore
    /// goes through. The 2.5 seconds between exceed the release delay, so a countdown left running
    /// would show.
    /// </summary>
    [Fact]
    public void A_view_that_its_script_shows_again_as_it_goes_stays_until_it_is_closed()
    {
        Views.Show(Id("W1"));
        Views.Show(Id("W2"));
        Script($"returning = {Id("W2")}");
        Views.Hide(Id("W2"));
        _game.Run(2.5);
        Assert.Equal((false, true), (Views.GetViewActive(Id("W1")), Views.GetViewActive(Id("W2"))));
        Views.Hide(Id("W2"));
        Assert.Equal((true, false), (Views.GetViewActive(Id("W1")), Views.GetViewActive(Id("W2"))));
    }

    /// <summary>
    /// With `hold` set, OnInit adds a retain count that keeps the view from arriving until
    /// MinusRetainCount. The wishes after the first fall into that gap, and the callback of ShowEx
    /// runs once even if the view ends up hidden.
    /// </summary>
    [Theory]
    [InlineData("+", "V1<V1", true)]
    [InlineData("+-", "", false)]
    [InlineData("+-+", "V1<V1", true)]
    public void What_is_wanted_last_holds_when_the_view_arrives(string wishes, string heard, bool visible)
    {
        int id = Id("V1"), arrived = 0;
        Script("hold = true");
        Views.ShowEx(id, () => arrived++);
        Script("hold = false");
        foreach (char wish in wishes[1..])
        {
            if (wish == '+')
                Views.Show(id);
            else
                Views.Hide(id);
        }
        _game.Run(0.1);
        Assert.Equal("", Heard());
        Views.MinusRetainCount(id);
        _game.Run(0.1);
        Assert.Equal((heard, visible, 1), (Heard(), Views.GetViewActive(id), arrived));
    }

    [Fact]
    public void A_view_released_on_its_way_stays_away()
    {
        int id = Id("W1");
        Script("hold = true");
        Views.Show(id);
        Script("hold = false");
        Views.RemoveFromStage(id);
        Views.MinusRetainCount(id);
        _game.Run(0.1);
        Assert.Equal((false, 0, "free W1"), (Views.GetViewSurvive(id), Views.GetActiveWindow(), Heard()));
    }

    /// <summary>
    /// Hiding W2 would normally bring W1 back, as in the cases above; SimpleActive(false) outlasts
    /// that.
    /// </summary>
    [Fact]
    public void A_view_switched_off_directly_stays_off_until_it_is_switched_on()
    {
        Views.Show(Id("W1"));
        Views.SimpleActive(Id("W1"), false);
        Views.Show(Id("W2"));
        Views.Hide(Id("W2"));
        Assert.False(Views.GetViewActive(Id("W1")));
        Views.SimpleActive(Id("W1"), true);
        Assert.True(Views.GetViewActive(Id("W1")));
    }

    /// <summary>
    /// Only V1 is held back. View 99 has a path without a template and 98 gets no configuration
    /// here, and neither may keep the scene from finishing.
    /// </summary>
    [Fact]
    public void A_loading_scene_waits_for_its_views_and_not_for_those_that_are_missing()
    {
        var scene = new NylMainScene();
        NylGameCore.Instance!.SceneMgr.currentScene = scene;
        Script("hold = true");
        Views.PreLoadUI(Id("V1"));
        Script("hold = false");
        Config_UI.SetData(99, new Config_UI { UID = 99, Path = "UI/Nowhere/NoView", bLuaView = true });
        Views.PreLoadUI(99);
        Views.PreLoadUI(98);
        Assert.Equal((false, false), (Views.GetViewSurvive(99), scene.IsFinish));
        Views.MinusRetainCount(Id("V1"));
        _game.Run(0.1);
        Assert.True(scene.IsFinish);
        // The game is shared, so the scene must not stay for the next test.
        NylGameCore.Instance.SceneMgr.currentScene = null;
    }

    /// <summary>
    /// Id 3 is V1. Its OnShow fails before the note, so "V1&lt;V1" is missing, yet V1 still counts
    /// as shown: W2 hides it and later brings it back.
    /// </summary>
    [Fact]
    public void An_error_in_a_view_is_told_and_leaves_the_others_in_order()
    {
        Script("failing = 3");
        Views.Show(Id("W1"));
        Views.Show(Id("V1"));
        Script("failing = nil");
        Views.Show(Id("W2"));
        Views.Hide(Id("W2"));
        Assert.Equal("W1<W1 -V1 -W1 W2<W2 -W2 W1<W2 V1<W2", Heard());
        Assert.Contains(_game.Lines, line => line.Contains("this view is broken"));
    }

    /// <summary>
    /// Id 97 fails in OnInit, 99 has no template. Preloading fails silently; only Show brings up
    /// the tip, and W1 stays visible although a window would otherwise cover it.
    /// </summary>
    [Theory]
    [InlineData(97, AnyTemplate)]
    [InlineData(99, "UI/Nowhere/NoView")]
    public void A_damaged_view_stays_away_and_the_player_who_wanted_it_is_told(int id, string template)
    {
        Config_UI.SetData(id, new Config_UI { UID = id, Path = template, UILayer = ZqUILayer.Window, bLuaView = true });
        Views.Show(Id("W1"));
        Views.PreLoadUI(id);
        Assert.False(Views.GetViewActive(Tip));
        Views.Show(id);
        Assert.Equal((false, true, true), (Views.GetViewSurvive(id), Views.GetViewActive(Id("W1")), Views.GetViewActive(Tip)));
    }

    static int Id(string name) => Array.FindIndex(_views, view => view.Name == name) + 1;

    static void Script(string text) => NylLuaMgr.Instance.luaEnv.Run(text, "test");

    /// <summary>What the scripts have been told since the last time.</summary>
    static string Heard()
    {
        // Lua evaluates both right-hand sides before it assigns, so the old notes are joined
        // before the table is replaced.
        Script("report, heard = table.concat(heard, ' '), {}");
        string report = NylLuaMgr.Instance.luaEnv.Get<string>("report")!;
        for (int i = 0; i < _views.Length; i++)
            report = report.Replace($"#{i + 1}", _views[i].Name);
        return report;
    }

    public sealed class RunningGame : IDisposable
    {
        public RunningGame()
        {
            Client.Await(LoginView);
            // `note` looks up the global `heard` at each call, so it writes to the new table after
            // Heard() has swapped it. A `failing` or `returning` of nil matches no id.
            Script("""
                heard = {}
                local function note(text) heard[#heard + 1] = text end
                function UIMgr:OnInit(id)
                    if id == 97 then error 'this script is damaged' end
                    if hold then CS.NylUiMgr.Instance:AddRetainCount(id) end
                end
                function UIMgr:OnShow(id, from)
                    if id == failing then error 'this view is broken' end
                    note('#' .. id .. '<#' .. from)
                end
                function UIMgr:OnHide(id)
                    note('-#' .. id)
                    if id == returning then
                        returning = nil
                        CS.NylUiMgr.Instance:Show(id)
                    end
                end
                function UIMgr:UnloadFree(id) note('free #' .. id) end
                """);
        }

        public ClientFixture Client { get; } = new();

        public void Dispose() => Client.Dispose();
    }
}

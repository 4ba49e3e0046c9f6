/*
 * Drives the guide manager of a running client with small hand-written rows and checks when guides
 * start, finish, get reported and clean up after themselves. The constructor enters the lobby
 * once; each test then feeds rows through Guided, lets game time pass or points at pixels, and
 * reads guide states, the mask and the tips. Several tests begin rows again and again in the same
 * game, so every round depends on the one before having put its target back. Dispose turns logged
 * errors into a failure, so a test that provokes errors on purpose has to clear them itself.
 */
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Tests.GameWorld;
using Xunit;
using static Oxnyl.Tests.ClientFixture;
using static Oxnyl.Tests.Guide.Guided;
using State = Oxnyl.Client.NylGuideMgr.GuideStateType;

namespace Oxnyl.Tests.Guide;

public sealed class GuideEngineTests : IDisposable
{
    /// <summary>
    /// A pixel off the masked targets, used to press or let go where a click must miss.
    /// </summary>
    static readonly Vector2 _beside = new(300, 20);

    readonly ClientFixture _game = new();
    readonly Guided _guided;

    public GuideEngineTests()
    {
        _guided = new Guided(_game);
        _game.EnterLobby();
        _game.RunUntil(() => Stage.IsIn(Stage.Lobby));
        _guided.Run(0.5f);
    }

    /// <summary>
    /// Each row stands for one rule. Completing 1 drags 2 along although trigger 99 never comes,
    /// and 2 reaches 10. Rows 3 and 4 share group 7, so finishing 3 settles 4 without an event or a
    /// report. Row 5 waits for a predecessor that does not exist. Row 6 starts to listen after 2,
    /// when the completion of 1 has already gone by. Row 7 is reported while its action still
    /// stands.
    /// </summary>
    [Fact]
    public void Guides_run_in_chains_and_groups_after_the_servers_list()
    {
        using var completed = new Raised(EventTriggerType.CompleteGuide);
        _guided.Select(
            Row(1, condition: "ViewOpen 3031", change: row => row.NextGuide = 2),
            Row(2, condition: "WaitTrigger 99", change: row => row.NextGuide = 10),
            Row(3, change: row => row.GuideGroup = 7),
            Row(4, "OpenView 39031", change: row => row.GuideGroup = 7),
            Row(5, change: row => row.PreGuide = 404),
            Row(6, condition: "GuideComplete 1", change: row => row.PreGuide = 2),
            Row(7, "AutoSelectNpc 0", change: row => row.AutoReport = true),
            Row(10, "OpenView 43031", "WaitTrigger 10"),
            Row(11, "UnlockSkillDamage 5", "WaitTrigger 11", row => row.StartGuide = 1),
            Row(12, condition: "WaitTrigger 12", change: row => row.StartGuide = 1),
            Row(13, "UnlockSkillDamage 6", "WaitTrigger 13", row => row.StartGuide = 2),
            Row(14, "OpenAction 272001", "WaitTrigger 14", row => row.StartGuide = 2),
            Row(15, "SubmitGuideGroup 9", "WaitTrigger 15", row => row.NextGuide = 16),
            Row(16, condition: "WaitTrigger 16"));
        _guided.Open(Settings);
        Assert.Empty(completed);
        // In spite of their names these answer true while a guide still holds the thing back, so
        // both are locked until the server's list arrives.
        Assert.True(Guides.IsUnlockView(43031) && Guides.IsUnlockDamage(6));

        // The first list names 11 without 12, its partner in StartGuide 1, so both wait again; 13
        // and 14 are both listed and stay complete. Row 15 counts as complete without pulling 16
        // after it.
        Guides.SetAvatarGuide([10, 11, 13, 14, 15]);
        // A second list changes nothing: 5 and 12, which it names, are still in Start below.
        Guides.SetAvatarGuide([5, 11, 12]);
        _game.RunFrame();

        // 10 was complete before: the chain only says so again.
        Assert.Equal([1, 2, 10, 3], completed.Select(args => (int)args[0]!));
        Assert.Equal([5, 6, 7, 11, 12, 16], Guides.GuideDataMap.Where(guide => guide!.StateType == State.Start).Select(guide => guide!.GuideId));
        Assert.Equal((true, false, false, false), (Guides.IsUnlockDamage(5), Guides.IsUnlockDamage(6), Guides.IsUnlockView(43031), Guides.IsUnlockView(Profile)));
        Assert.Empty(Guides.UnlockViewNodeMap);
        _game.RunUntil(() => Reported.Contains(7));
        // The avatar's list can also hold ids of the real rows, such as 270001; the bound leaves
        // the rows of this test.
        Assert.Equal([1, 2, 3, 7], Reported.Where(id => id < 100));

        // Selecting new rows must detach the old conditions. If the replaced one still listened
        // for trigger 12, the launch would set its flag again.
        var replaced = Guides.GetGuideData(12)!.ConditionData!;
        _guided.Select(Row(12, condition: "WaitTrigger 13"));
        replaced.IsExecute = false;
        Launch(12);
        Assert.False(replaced.IsExecute);
    }

    /// <summary>
    /// Rows 1 to 5 lack a parameter, name something unknown or have no action, and give the five
    /// log lines. Rows 6 and 7 parse because Enum.Parse also accepts numbers, and then stay in
    /// Start. Row 0 gets no entry and no such line, and 8 completes although its parameter is no
    /// number.
    /// </summary>
    [Fact]
    public void A_faulty_row_is_logged_and_locks_nothing()
    {
        _guided.Begin(
            Row(1, "SelectView 1031"), Row(2, "OpenView 3031", "KillMonster 0"), Row(3, "OpenAction 404"), Row(4, "AutoGotoCopy 404 x"),
            Row(5, change: row => row.GuideAction = null!), Row(6, "16 0"), Row(7, condition: "20 0"), Row(0), Row(8, "AutoSelectFurniture many"));

        Assert.Equal(5, _game.Errors.Count(line => line.Contains("is skipped")));
        Assert.Equal([6, 7, 8], Guides.GuideDataMap.OfType<NylGuideMgr.GuideData>().Select(guide => guide.GuideId));
        Assert.Equal((State.Start, State.Start, State.Complete), (StateOf(6), StateOf(7), StateOf(8)));
        // The skipped row 2 would have opened 3031. Had it left its lock behind, the player could
        // not open that view.
        Assert.False(Guides.IsUnlockView(Settings));
        // The errors were expected; left in the log they would make Dispose fail the test.
        _game.Lines.Clear();
    }

    [Fact]
    public void A_mask_lets_only_its_target_be_touched_and_follows_the_window()
    {
        var target = Node("Settings");
        _guided.Begin(Row(1, "SelectView 1031 Settings", change: row => (row.Delay, row.PosType) = (1, ZqGuidePosType.Down)));
        _guided.Run(0.5f);
        // This tap comes half a second into a Delay of one second, so it must not count, although
        // it hits the target.
        _guided.Tap(ClientFixture.PixelOf(target));
        _guided.Run(1);
        _guided.Tap(ClientFixture.PixelOf(Node("Player")));
        Assert.True(Guides.ViewData!.MaskView.Enabled);
        // Pressed beside the target and released on it: this is no click, so the guide goes on and
        // no view opens.
        _guided.Point(_beside, true);
        _guided.Point(ClientFixture.PixelOf(target), false);
        Assert.Equal((State.Execute, false, false), (StateOf(1), Views.GetViewActive(Settings), Views.GetViewActive(Profile)));

        ((EmptyDrawingDevice)_game.World.Drawing.Device).Size = new Vector2(2560, 1080);
        // The lobby lays itself out again for the new size. The target must follow to the right
        // edge, and the arrow must stay within 20 pixels of it.
        _guided.Run(0.1f);
        var pixel = ClientFixture.PixelOf(target);
        Assert.InRange(pixel.X, 2440, 2520);
        Assert.InRange(Views.ViewCamera!.WorldToPixels(Guides.TipsData!.Arrow.Position).X, pixel.X - 20, pixel.X + 20);

        _guided.Tap(pixel);
        _game.Await(Settings);
        AssertNothingIsLeft("touched");
        // The very same node has to come back, not a copy, and the next check wants it at the same
        // pixel.
        Assert.Same(target, Node("Settings"));
        _guided.Run(1);
        Assert.Equal(pixel.X, ClientFixture.PixelOf(target).X, 0.1f);
    }

    /// <summary>
    /// While masked, the target is moved out of its row into the mask's vessel. Each way breaks in
    /// at another moment: at 0.5 seconds the Delay of 1 is still running, at 1.5 it is over.
    /// Afterwards the node must have its old path and its old sibling index, or the buttons of the
    /// row would change places.
    /// </summary>
    [Fact]
    public void However_a_masked_guide_ends_its_target_goes_back()
    {
        var target = Node("Bottom/Mail");
        int place = target.SiblingIndex;
        var pixel = ClientFixture.PixelOf(target);
        (string Way, float After, Action End, State State)[] ways =
        [
            ("script, while typing", 0.5f, () => NylLuaUtils.OnGotoCompleteGuide(1), State.Complete),
            ("script", 1.5f, () => Guides.OnImmediatelyComplete(1), State.Complete),
            ("Escape", 0.5f, () => _game.Input.Press(ControlKeys.Escape), State.Complete),
            ("skip", 0.5f, () => _guided.Tap(ClientFixture.PixelOf(Guides.TipsData!.Back.Find("skip")!)), State.Complete),
            ("next", 2.5f, () => _guided.Tap(ClientFixture.PixelOf(Guides.ViewData!.BtnNextGuid.Transform)), State.Complete),
            ("skip after half a click", 1.5f, () => { _guided.Point(pixel, true); _guided.Point(_beside, false); Guides.OnFinishFlow([9]); }, State.Complete),
            ("its row is hidden", 0.5f, () => Node("Bottom").Object.IsActive = false, State.Start),
            ("its view is hidden", 1.5f, () => Views.Hide(Lobby), State.Start),
            ("another role", 1.5f, Guides.Destroy, State.Start),
        ];
        foreach (var (way, after, end, state) in ways)
        {
            _guided.Begin(Row(1, "SelectView 1031 Bottom/Mail", change: row => (row.Delay, row.StartGuide) = (1, 9)));
            _guided.Run(after);
            Assert.True(IsMasked && target.Parent == Guides.ViewData!.ViewVessel, way);
            end();
            // Three seconds and a stray tap give late timers and half-finished clicks the time to
            // do harm before the check.
            _guided.Run(3);
            _guided.Tap(_beside);
            AssertNothingIsLeft(way);
            Assert.Equal((way, state, target, place), (way, StateOf(1), Node("Bottom/Mail"), target.SiblingIndex));
            // Brings back whatever the case has hidden. A guide left in Start by hiding must then
            // mask again, whereas a completed one and one ended by Destroy must not.
            Node("Bottom").Object.IsActive = true;
            Views.Show(Lobby);
            _game.RunFrame();
            Assert.True(IsMasked == way.Contains("hidden"), $"{way}: it comes again only with its target");
        }
    }

    [Fact]
    public void A_masked_guide_comes_again_after_a_change_of_scene()
    {
        // The guide is never touched before the journey, so it is still open and must find its
        // target anew in the lobby.
        _guided.Begin(Row(1, "SelectView 1031 Settings"));
        Travel(2001, 5001028);
        AssertNothingIsLeft("at the table");
        Travel(Stage.Lobby, 0);
        _guided.Run(0.5f);
        Assert.True(IsMasked);
        _guided.Tap(ClientFixture.PixelOf(Node("Settings")));
        _game.Await(Settings);
        Assert.NotNull(Node("Settings").Object.GetComponent<Button>());

        void Travel(int scene, int copy)
        {
            _game.OnServer((world, role) => world.Rooms.Travel(role.Player!, scene, copy));
            _game.RunUntil(() => Stage.IsIn(scene));
        }
    }

    /// <summary>
    /// The table gives the tip's expected local position for each side of the same card. Rows 2 to
    /// 4 keep other guides waiting, so the measured updates have pending work to look through.
    /// </summary>
    [Fact]
    public void A_tip_stands_on_its_side_hides_under_a_dialog_and_waits_without_garbage()
    {
        var card = Node("Rooms/Room2");
        (ZqGuidePosType Side, float X, float Y)[] sides =
        [
            (ZqGuidePosType.Top, 0, 482), (ZqGuidePosType.Down, 0, -502), (ZqGuidePosType.Left, -267.6f, 20), (ZqGuidePosType.Right, 267.6f, 20),
            (ZqGuidePosType.Centre, 0, 20),
        ];
        foreach (var (side, x, y) in sides)
        {
            _guided.Begin(
                Row(1, "SelectView 1031 Rooms/Room2", change: row => (row.GuideType, row.PosType) = (ZqGuideType.CanWaive, side)),
                Row(2, condition: "ViewNodeOn 1031 Nothing"), Row(3, "AddPrefab 1031 1 Nothing"), Row(4, "OpenViewTips 1 1 0", "WaitTrigger 4"));
            Assert.True(Vector3.Distance(new Vector3(x, y, 1), Guides.TipsData!.TipsView.LocalPosition) < 0.1f, $"{side}: {Guides.TipsData.TipsView.LocalPosition}");
        }
        // The hand is loaded in the background; measuring before it is there would count the
        // loading as garbage.
        _game.RunUntil(() => Guides.GetGuideData(1)!.Gestures != null);
        long before = GC.GetAllocatedBytesForCurrentThread();
        // Called directly instead of through frames, so that the allocations of the rest of the
        // game stay out of the count.
        for (int i = 0; i < 100; i++)
            Guides.OnLateUpdate();
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);

        _guided.Open(Settings);
        // With the dialog open, the tap must not end the guide, and both tip and hand are hidden
        // until the dialog goes.
        _guided.Tap(ClientFixture.PixelOf(card) + new Vector2(0, 250));
        Assert.Equal((State.Execute, 0, false), (StateOf(1), Guides.TipsData!.ViewGroup.Alpha, Guides.GetGuideData(1)!.Gestures!.Object.IsActive));
        Views.Hide(Settings);
        _game.RunFrame();
        Assert.Equal(1, Guides.TipsData.ViewGroup.Alpha);
        _guided.Tap(ClientFixture.PixelOf(card));
        AssertNothingIsLeft("touched");
    }

    public void Dispose()
    {
        // The errors are read while the game still exists, and asserted last so that a failure
        // cannot skip the cleaning up, which the next test relies on.
        var errors = _game.Errors;
        _game.Dispose();
        _guided.Dispose();
        Stage.AssertNone(errors);
    }
}

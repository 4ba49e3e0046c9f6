/*
 * Plays homes and custom scenes through the real windows of a client that talks to a test server,
 * with clicks, keys and pointer moves for input. The constructor logs in, opens the home window
 * and buys a home, and the tests go on from there. A click merely sets things going, so a step is
 * followed by RunUntil or Await on the model, the yard or a text before the next one relies on it.
 * The helpers at the end join such steps: Travel changes the scene, Point works on the ground, and
 * Choose, Drag and Place handle pieces in the yard.
 */
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Server;
using Xunit;
using ZqNetWork;
using static Oxnyl.Tests.ClientFixture;
using static Q7GameMessage.MsgId;

namespace Oxnyl.Tests.Homes;

/// <summary>Homes and custom scenes as a player goes through them.</summary>
public sealed class HomeScreenTests : IDisposable
{
    const int Window = 360031, Plot = 361031, Door = 362031, Plants = 363031;

    /// <summary>
    /// The tests buy a home, a house, a scene and draws of units on their way, and start with this
    /// much gold.
    /// </summary>
    readonly ClientFixture _game = new(server: new() { FirstGold = 100_000 });

    public HomeScreenTests()
    {
        _game.EnterLobby();
        _game.Open("Bottom/Home", Window);
        // The same button later leads to the plot. As long as there is no home, it opens the
        // prompt to buy one.
        Buy("Panel/MyHome/Picture/Enter");
        // The purchase is done when the server's answer has reached the model, not when the button
        // is pressed.
        _game.RunUntil(() => Gate.m_SelfHome!.m_IsAvailable);
    }

    /// <summary>
    /// Property and type share a name. C# reads Gate.Instance as the static member and
    /// Gate.m_SelfHome as a member of the instance. Yard below works the same way.
    /// </summary>
    static Gate Gate => Gate.Instance;

    static HomeInfo Own => Gate.m_SelfHome!;

    /// <summary>
    /// A new list on each call, empty while no land is known, so a caller can compare an old count
    /// with a later one.
    /// </summary>
    static List<FurnitureInfo> Furniture => [.. Gate.m_HomeLandInfo?.m_Furnitures.Select(piece => piece.Value) ?? []];

    /// <summary>
    /// Looked up anew each time and usable just while the plot's view exists.
    /// </summary>
    static Yard Yard => Views.GetViewTransform(Plot)!.Find("Ground")!.Object.GetComponent<Yard>()!;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_keys_end_a_walk_and_lead_no_further_than_the_plot()
    {
        Travel(() => _game.Click(Window, "Panel/MyHome/Picture/Enter"));
        var captain = NylGameCore.Instance!.SceneMgr.currentScene!.Master!;
        // A tap on the ground sends the captain walking towards X 7.
        Point(new(7, 0, -3), false, true, false);
        // The walk must be under way before the keys interrupt it.
        _game.RunUntil(() => captain.NetPosition.X > 1);

        _game.Input.Hold(-Vector2.UnitX);
        // The constant Plot hides the type of that name, hence Client.Plot.
        _game.RunUntil(() => captain.NetPosition.X <= -Client.Plot.HalfWidth);
        // The key stays down at the border, so a missing limit would carry him beyond it.
        _game.RunFrames(30);
        _game.Input.Hold(Vector2.Zero);
        // With the key released, the walk to X 7 must not resume.
        _game.RunFrames(30);

        // Exact equality holds because the position is cut off at the border. It fails both if he
        // went further and if he turned back.
        Assert.Equal(-Client.Plot.HalfWidth, captain.NetPosition.X);
        Assert.Empty(_game.Errors);
    }

    [Fact]
    public void Escape_leaves_the_plot_unless_it_was_meant_for_a_window_that_has_just_closed()
    {
        Travel(() => _game.Click(Window, "Panel/MyHome/Picture/Enter"));
        _game.Click(Plot, "Home");
        _game.Await(Window);
        _game.RunFrames(30);
        Views.Hide(Window);
        // The window closed just a few frames ago, so a player pressing Escape may still have
        // meant the window.
        _game.RunFrames(5);
        _game.Input.Press(ControlKeys.Escape);
        // Long enough for a departure to show, had the key started one.
        _game.RunFrames(120);
        Assert.True(Views.GetViewActive(Plot));

        // By now the window is long gone, and the same key leads to the lobby.
        _game.Input.Press(ControlKeys.Escape);
        _game.RunUntil(() => Views.GetViewActive(Lobby));
    }

    [Fact]
    public void A_narrow_window_goes_with_the_captain_and_with_what_he_carries()
    {
        ((EmptyDrawingDevice)_game.World.Drawing.Device).Size = new Vector2(800, 1000);
        Travel(() => _game.Click(Window, "Panel/MyHome/Picture/Enter"));
        var captain = NylGameCore.Instance!.SceneMgr.currentScene!.Master!;
        // Both borders are tried. The loop ends with the captain at the right one, which the last
        // step makes use of.
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            _game.Input.Hold(side * Vector2.UnitX);
            _game.RunUntil(() => captain.NetPosition.X == side * Client.Plot.HalfWidth);
            // Gives the camera time to catch up after he has stopped at the border.
            _game.RunFrames(60);
            // He must appear between a fifth and four fifths of the width, which is from 160 to
            // 640 of the 800 pixels.
            Assert.InRange(NylCamController.Instance!.mCam.WorldToViewport(captain.NetPosition).X, 0.2f, 0.8f);
        }
        _game.Input.Hold(Vector2.Zero);

        _game.Click(Plot, "Actions/Action1");
        _game.Click(Plot, "Coral Tree");
        // A point near the left edge of the screen, without a press.
        _game.Input.Point(new Vector2(30, 450), false);
        // The captain still stands at the right border, so the piece can come within 1 of the left
        // one just if the view follows what he carries.
        _game.RunUntil(() => Yard.Carried!.Transform.Position.X < 1 - Client.Plot.HalfWidth);
        Assert.Empty(_game.Errors);
    }

    [Fact]
    public void Furniture_is_arranged_with_the_pointer_and_a_visitor_sees_it()
    {
        Travel(() => _game.Click(Window, "Panel/MyHome/Picture/Enter"));
        // A second client on the same server, there to receive the pushes that a visitor gets.
        using var guest = new Resident(_game.Server, "guest");
        guest.Visit(Gate.PlayerEntityID);
        _game.Click(Plot, "Actions/Action1");
        long bench = Place("Driftwood Bench", -4, 0), planter = Place("Planter", 4, -2), stool = Place("Sponge Stool", 4, 1);
        // The guest must hear of the three pieces in the order in which they were placed.
        Assert.Equal([bench, planter, stool],
            guest.Client.Settle().All<Q7GameMessage.BC_HomeLandFurnitureSync>(CbHomeLandFurnitureSync).Select(push => push.Furnitures[0].Guid));

        // A new piece and a moved one that find no room are taken back.
        foreach (bool isDown in (ReadOnlySpan<bool>)[false, true])
        {
            // Pressing on the card without letting go picks up a new tree, which is then carried
            // with the pointer down.
            _game.Input.Point(PixelOf(Find(Plot, "Coral Tree")!.Transform), isDown);
            _game.RunFrames(2);
        }
        // The bench already stands at this spot.
        Point(new(-4, 0, 0), true);
        // Kept now, because after the release Carried no longer leads to this piece.
        var refused = Yard.Carried!;
        Point(new(-4, 0, 0), false);
        _game.RunUntil(() => !refused.Exists());
        Drag(stool, new(-4, 0, 0));
        // The server has not moved the stool, so it must return to where it was placed.
        _game.RunUntil(() => Yard.Find(stool)!.Transform.Position == new Vector3(4, 0, 1));

        Drag(stool, new(1, 0, -2));
        _game.RunUntil(() => Gate.m_HomeLandInfo!.m_Furnitures[stool].m_Postion is { X: 1, Z: -2 });
        _game.Click(Plot, "TURN");
        // Pressed again with a pause of 0, so that the second turn follows the first closely. The
        // angle must end at 270.
        _game.Click(Find(Plot, "TURN")!, pause: 0);
        _game.RunUntil(() => Gate.m_HomeLandInfo!.m_Furnitures[stool].m_Angle == 270);
        _game.Click(Plot, "SWAP");
        _game.Click(Plot, "Helm Table");
        // Swapping changes what the piece is but keeps its guid, so stool remains its key.
        _game.RunUntil(() => Gate.m_HomeLandInfo!.m_Furnitures[stool].m_FurnitureId == Resident.Table);
        _game.Click(Plot, "STORE");
        _game.RunUntil(() => Yard.Find(stool) == null && Own.Warehouse.m_WarehouseData[Resident.Stool].FurnitureCount == 2);
        // Ends arranging, so that a tap on a piece uses it from here on.
        _game.Click(Plot, "Actions/Action1");

        Choose(planter);
        _game.Click(Plot, "PLANT");
        _game.Click(Plants, "Panel/Plants/Detail/Third/Button");
        _game.Click(Plot, "FEED");
        _game.Click(Plot, "PICK");
        _game.Await(Rewards);
        // The rewards would otherwise cover the plot for the steps that follow.
        Views.Hide(Rewards);

        Choose(bench);
        _game.Click(Plot, "SIT");
        _game.RunUntil(() => Gate.m_HomeLandInfo!.m_Furnitures[bench].m_UsingGuids.Count == 1);
        Choose(1);
        _game.Click(Plot, "FLOAT");
        // Getting on the float, target 1, must also free the seat on the bench, as a player uses
        // one piece at a time.
        _game.RunUntil(() =>
            Gate.PlayerAvatar!.InteractData!.RoomInteractData[1].Count == 1 && Gate.m_HomeLandInfo!.m_Furnitures[bench].m_UsingGuids.Count == 0);

        var at = Bearing.Find(Gate.PlayerEntityID)!.Transform.Position;
        // Brings the guest within 1 of the captain before he asks for the dance.
        guest.WalkTo(at.X, at.Z - 1);
        AskForDance();
        _game.Click(Notice, "DANCE");
        _game.RunUntil(() => _game.TextOf(Plot, "Actions/Action2/Label") == "Stop");
        _game.Click(Plot, "Actions/Action2");
        _game.RunUntil(() => _game.TextOf(Plot, "Actions/Action2/Label") == "Dance");

        // Who asks on is declined without a question, and a question leaves the way out free.
        AskForDance();
        _game.Await(Notice);
        // The plot's Leave button must stay within reach while the question is open.
        Assert.True(Sight.CanReach(Part(Plot, "Leave").Object));
        _game.Click(Notice, "NOT NOW");
        _game.RunUntil(() => !Views.GetViewActive(Notice));
        AskForDance();
        // He hears of it, and the server of his answer.
        _game.AwaitAnswers();
        _game.AwaitAnswers();
        Assert.False(Views.GetViewActive(Notice));
        // The declined guest is told that the interaction has ended.
        Assert.Equal([Q7GameMessage.PlayerInteractState.InteractStateEnd],
            guest.Client.Settle().All<Q7GameMessage.CC_PlayerInteractStateSync>(CcPlayerInteractStateSync).Select(push => push.State));

        // Now the player visits, and the other one edits.
        guest.MoveIn();
        // A tag, a format placeholder and Chinese letters in one text: it must appear letter by
        // letter, neither formatted nor taken as markup.
        guest.Ask(CbHomeChangeDescription, new Q7GameMessage.CB_HomeChangeDescriptionReq { Description = "<size=90>{0} 你好" });
        _game.Click(Plot, "Actions/Action3");
        Tab("Neighbours");
        // The guest is listed here because he came to the plot earlier.
        _game.Click(Window, "Panel/Neighbours/Kinds/Visitors");
        _game.Click(Window, "KNOCK");
        _game.RunUntil(() => _game.TextOf(Door, "Panel/Description") == "<size=90>{0} 你好");
        Assert.False(Views.GetViewTransform(Door)!.Find("Panel/Description")!.Object.GetComponent<Text>()!.IsRich);
        _game.Click(Door, "Panel/Follow");
        _game.Click(Door, "Panel/Present");
        _game.Click(AskAmount, "GIVE");
        // Following shows in the own home's list, while the present raises the charm of the
        // visited home.
        _game.RunUntil(() => Own.AttentList.Count == 1 && Gate.m_VisitHome!.m_Charm == 1);
        _game.RunUntil(() => _game.TextOf(Door, "Panel/Book/Words").EndsWith("flowers from you: 1"));
        Travel(() => _game.Click(Door, "Panel/Visit"));
        // The model now holds the land of the other player, so his edits can be seen in it.
        _game.RunUntil(() => Gate.m_HomeLandInfo!.m_OwnGuid == guest.Guid);
        long lamp = guest.Place(Resident.Lamp, 2, 2);
        _game.RunUntil(() => Yard.Find(lamp)?.Transform.Position == new Vector3(2, 0, 2));
        // The charm shown is the 1 from the present plus the prosperity of the lamp just placed.
        _game.RunUntil(() => _game.TextOf(Plot, "Title/Facts").EndsWith($"charm {1 + Config_Furniture.GetData(Resident.Lamp)!.Prosperity}"));
        Assert.Empty(_game.Errors);

        void AskForDance() =>
            guest.Ask(CcPlayerAskInteract, new Q7GameMessage.CC_PlayerAskInteractReq { Targetguid = Gate.PlayerEntityID, Interactid = 1 });
    }

    [Fact]
    public void The_window_reaches_workshop_level_relics_and_town()
    {
        // The unclosed tag must come back as it was typed.
        Say("Panel/MyHome/Own/Description/Change", "<b>Mine");
        Say("Panel/MyHome/Own/Address/Change", "Here");
        _game.RunUntil(() => (Own.Description, _game.TextOf(Window, "Panel/MyHome/Own/Address/Words")) == ("<b>Mine", "Here"));

        // Handed to the client directly, so the server knows nothing of the 77. It tests that an
        // open window follows such a push.
        Gate.Receive(CbSendHomeBaseInfoChange, new Q7GameMessage.CB_HomeBaseInfoChangeSync { Type = Q7GameMessage.ZqHomeBaseInfoType.Charm, Value = 77 });
        _game.RunUntil(() => _game.TextOf(Window, "Panel/MyHome/Own/Figures/Figure3/Value") == "77");

        Tab("Furniture");
        Then("Panel/Furniture/Detail/First/Button", () => Own.m_Prosperity == 100);
        _game.Click(Window, "Panel/Furniture/Cards/Card2");
        Then("Panel/Furniture/Detail/Second/Button", () => Own.m_Prosperity == 120);
        Then("Panel/Furniture/Detail/Third/Button", () => Own.Warehouse.m_WarehouseData[Resident.Bench].FurnitureCount == 3);
        Tab("MyHome");
        // One press must bring both the home's next uid and a second relic.
        Then("Panel/MyHome/Own/Level/Raise", () => (Own.m_HomeUid, Own.Warehouse.m_HalidomData.Count) == (2, 2));

        Tab("Relics");
        // The charm is 10 and not 87, since what comes from the server replaces the 77 set above.
        Then("Panel/Relics/Detail/Third/Button", () => Own.m_Charm == 10);
        Then("Panel/Relics/Detail/Second/Button", () => Own.m_Charm == 20);
        Then("Panel/Relics/Detail/First/Button", () => Own.Warehouse.m_HalidomData.Any(halidom => halidom.Value.SkillList.Count == 1));
        // The third button works both ways: it brought the charm to 10, the second raised it to
        // 20, and pressing the third again takes it all back.
        Then("Panel/Relics/Detail/Third/Button", () => Own.m_Charm == 0);

        Tab("Town");
        Then("Panel/Town/Streets/Street1/Houses/House2", () => _game.TextOf(Window, "Panel/Town/Detail/Title") == "Finn (bot)");
        _game.Click(Window, "Panel/Town/Streets/Street2/Houses/House4");
        Buy("Panel/Town/Detail/Offer/Button");
        // House4 of Street2 becomes street 2 and index 3: streets count from one, houses from
        // zero.
        _game.RunUntil(() => (Own.m_CommunityNumber, Own.m_StreetNumber, Own.m_HouseIndex) == (1, 2, 3));
        // Who already has a house gets an explanation instead of an offer.
        _game.Click(Window, "Panel/Town/Streets/Street2/Houses/House5");
        _game.Await(Window, "To move here, first give up your house");
        Tab("MyHome");
        _game.Click(Window, "Panel/MyHome/Own/House/Change");
        _game.Click(Prompt, "Panel/Buttons/Confirm");
        // Community 0 means that the home has no house in the town.
        _game.RunUntil(() => Own.m_CommunityNumber == 0);
        Assert.Empty(_game.Errors);
    }

    [Fact]
    public void A_house_in_the_town_is_offered_only_to_who_has_a_home()
    {
        // The same device comes back as another role.
        _game.OnServer((_, role) => role.Account.LastRole = null);
        // The home that the constructor bought belongs to the former role, so the new one has
        // none.
        NylLuaUtils.OnLoginOut();
        _game.EnterLobby();
        _game.Open("Bottom/Home", Window);
        Tab("Town");
        _game.Click(Window, "Panel/Town/Streets/Street2/Houses/House4");
        _game.Await(Window, "To move here, first buy a home");
        Assert.Null(Find(Window, "BUY"));
    }

    [Fact]
    public void A_scene_is_built_published_found_and_played()
    {
        var data = Gate.CustomSceneData;
        var own = data.SelfCustomData;
        Tab("Units");
        Then("Panel/Units/Detail/Third/Button", () => own.CustomItems[1].ChipCount == 10);
        Then("Panel/Units/Detail/Second/Button", () => own.CustomItems[1].Qlty == 2);
        Buy("Panel/Units/Draw/Ten/Button");
        // A draw of ten must list ten names, parted by commas.
        _game.RunUntil(() => _game.TextOf(Window, "Panel/Units/Draw/Drawn").Split(',').Length == 10);

        Tab("MyScenes");
        Buy("BUY");
        Travel(() => _game.Click(Window, "BUILD"));
        Put("Amphora", 5, 0, 1);
        // The unit just placed is still the chosen one, so it needs no tap before it is stored or
        // swapped.
        _game.Click(Plot, "STORE");
        _game.RunUntil(() => data.CustomUnits.Count == 0);
        Put("Octopus", -3, -1, 1);
        Put("Amphora", 2, 0, 2);
        _game.Click(Plot, "SWAP");
        _game.Click(Plot, "Clownfish");
        // The total is reached with the octopus and the clownfish that took the amphora's place.
        _game.RunUntil(() => data.TotalScore == 100);
        long fish = data.CustomUnits.Single(unit => unit.Value.UnitId == 1).Key;
        Drag(fish, new(3, 0, -2));
        _game.RunUntil(() => data.CustomUnits[fish].Postion.X == 3);

        _game.Click(Plot, "Actions/Action1");
        _game.Click(Window, "MODE");
        _game.RunUntil(() => own.CustomScenes.Single().Value.SceneMode == CustomScene.Race);
        _game.Click(Window, "PUBLISH");
        _game.RunUntil(() => own.PublishSceneId != 0);
        Tab("Hunts");
        // The new scene must come first in the list that other players search.
        _game.RunUntil(() => data.PublishCustomSceneList.FirstOrDefault()?.OwnerGuid == Gate.PlayerEntityID);
        Tab("MyScenes");
        Travel(() => _game.Click(Window, "TRY"));
        // Leaving during a hunt asks first, and cancelling must let the hunt go on.
        _game.Click(Plot, "Leave");
        _game.Await(Prompt, "This hunt ends then");
        _game.Click(Prompt, "Panel/Buttons/Cancel");
        // In a hunt, tapping a unit scores: unit 2 gives 20 points, and unit 1 brings the total to
        // the full 100.
        Choose(2);
        _game.RunUntil(() => _game.TextOf(Plot, "Title/Facts").StartsWith("20 / 100 points"));
        Choose(1);
        _game.RunUntil(() => _game.TextOf(Prompt, "Panel/Message") == "You have made 100 points.");
        _game.Click(Prompt, "Panel/Buttons/Cancel");

        _game.Click(Plot, "Actions/Action1");
        Tab("MyScenes");
        _game.Click(Window, "WITHDRAW");
        // Reset follows the withdrawal and empties the scene, so its used space falls to 0.
        _game.Click(Window, "RESET");
        _game.Click(Prompt, "Panel/Buttons/Confirm");
        _game.RunUntil(() => own.CustomScenes.Single().Value.Space == 0);
        // The race is over, whatever time the servers name after further presses.
        Assert.Equal("100 / 100 points", _game.TextOf(Plot, "Title/Facts"));
        Assert.Empty(_game.Errors);

        void Put(string name, float x, float z, int count)
        {
            _game.Click(Plot, name);
            Point(new(x, 0, z), false, true, false);
            // The count is the number of units in the whole scene after this one, not the number
            // placed by the call.
            _game.RunUntil(() => data.CustomUnits.Count == count);
        }
    }

    [Fact]
    public void A_full_last_page_of_hunts_leads_no_further()
    {
        Tab("Hunts");
        _game.RunUntil(() => Gate.CustomSceneData.PublishCustomSceneList.Count == 5);

        Assert.Equal("1 / 1", _game.TextOf(Window, "Panel/Hunts/Pager/Label"));
        // The button may be hidden or disabled; either way it must not offer a second page.
        Assert.False(Part(Window, "Panel/Hunts/Pager/Next").Object.GetComponent<Button>() is { IsActive: true, Interactable: true });
    }

    void Tab(string name) => _game.Click(Window, "Panel/Tabs/" + name);

    void Buy(string part)
    {
        _game.Click(Window, part);
        _game.Click(Prompt, "BUY");
    }

    /// <summary>
    /// Clicks and waits for the effect. The condition should be false beforehand, or it proves
    /// nothing about the click.
    /// </summary>
    void Then(string path, Func<bool> result)
    {
        _game.Click(Window, path);
        _game.RunUntil(result, what: $"what {path} does");
    }

    void Say(string path, string words)
    {
        _game.Click(Window, path);
        _game.Answer(words);
    }

    void Travel(Action setOff)
    {
        var scenes = NylGameCore.Instance!.SceneMgr;
        // Noted before setting off, since the wait below needs it to tell the new scene from the
        // old.
        var left = scenes.currentScene;
        setOff();
        // Arrival takes more than a new scene: the plot must be open, the captain at rest and the
        // loading panel out of the way, or it would catch the next click.
        _game.RunUntil(() => scenes.currentScene != left && Views.GetViewActive(Plot)
            && scenes.currentScene?.Master is { isRest: true }
            && scenes.Transform.Find("Canvas/Loading/EnterLoadingPanel")!.Object.GetComponent<Group>() is { IsTouchable: false });
    }

    /// <summary>
    /// One state of the button after another: false, true, false is a move, a press and a release,
    /// which makes a tap.
    /// </summary>
    void Point(Vector3 point, params bool[] areDown)
    {
        foreach (bool isDown in areDown)
        {
            // Computed anew for each state, because the camera may have moved in the frames
            // between.
            _game.Input.Point(NylCamController.Instance!.mCam.WorldToPixels(point), isDown);
            _game.RunFrames(2);
        }
    }

    void Choose(long key)
    {
        _game.RunUntil(() => Yard.Find(key) != null);
        var piece = Yard.Find(key)!;
        // Clears an earlier choice, so that the tap chooses the piece from a known state.
        Yard.Chosen = null;
        // Aims at half the piece's height, since its position lies at the foot.
        Point(piece.Transform.Position + Vector3.UnitY * (piece.Height / 2), false, true, false);
    }

    void Drag(long key, Vector3 to)
    {
        // Both ends of the drag use the same grip, so the foot of the piece lands exactly on the
        // target.
        var (piece, grip) = (Yard.Find(key)!, Vector3.UnitY * (Yard.Find(key)!.Height / 2));
        Yard.Chosen = null;
        Point(piece.Transform.Position + grip, false, true);
        Point(to + grip, true);
        // Checked before the release, because a piece dropped where there is no room goes back.
        Assert.Equal(to, piece.Transform.Position);
        Point(to + grip, false);
    }

    long Place(string name, float x, float z)
    {
        int count = Furniture.Count;
        _game.Click(Plot, name);
        Point(new(x, 0, z), false, true, false);
        _game.RunUntil(() => Furniture.Count > count);
        // Coordinates are compared exactly, so a caller needs a free spot that placing does not
        // round.
        return Furniture.Single(piece => piece.m_Postion!.X == x && piece.m_Postion.Z == z).m_Guid;
    }
}

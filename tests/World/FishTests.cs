/*
 * Plays the server's messages to a running client and checks what becomes of its fish: where they
 * are, how they look, what they say and what they leave behind. The tests put fish into the stage,
 * send messages through its room or raise events directly, let game time run, and then read the
 * unit, its body or its plates. The stage is one object shared by the tests of the class, so
 * Dispose has to bring it back to a world with nobody but Master after each test. Places are
 * mostly compared on the ground, as x and depth, and expected values follow from two units a
 * second times the time run.
 */
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Engine;
using Q7GameMessage;
using Xunit;
using ZqNetWork;
using static Oxnyl.Tests.GameWorld.Stage;
using Vector3 = System.Numerics.Vector3;

namespace Oxnyl.Tests.GameWorld;

/// <summary>A fish's life, as the server tells it. Fish swim two units a second.</summary>
public sealed class FishTests(Stage stage) : IClassFixture<Stage>, IDisposable
{
    /// <summary>
    /// xUnit calls this after each test. The stage is cleared before the first assertion, so that a
    /// failing test does not hand its fish to the next. What must be left is one unit, Master, with
    /// one agent, no monsters and no plates; anything more was leaked by the test or by the
    /// clearing.
    /// </summary>
    public void Dispose()
    {
        var errors = stage.Errors;
        stage.Clear();
        AssertNone(errors);
        Assert.Equal([Master], NylFactoryMgr.AllUnits);
        Assert.Equal((1, 0), (NylFactoryMgr.UnitAgentMap.Count, NylFactoryMgr.monsterComponents.Count));
        Assert.Empty(Plates());
    }

    /// <summary>
    /// Follows one object through a whole life and into its next one. The steps build on each
    /// other: the hit needs the grown body, and the death needs the swim to have ended near x 3.
    /// </summary>
    [Fact]
    public void A_fish_appears_swims_is_hit_dies_and_leaves_its_object_to_the_next()
    {
        long guid = stage.Add(Record(Small, 1, 10));
        var fish = Unit(guid)!;
        // The record gives the ground place (1, 10). The unit hangs at height 2 and is drawn back
        // by 0.839 for each unit of height, so its z is 10 - 1.678 = 8.322.
        AssertNear(new Vector3(1, 2, 10 - 2 * 0.839f), fish.NetPosition);
        Assert.Equal((Vector3.Zero, ZqLayerMask.MiniMapLayer), (fish.Transform.LocalScale, fish.Object.Layer));
        Assert.Equal(guid, Assert.Single(stage.Sent<CC_ClientEntityReadyReq>()).Guid);
        // The fish starts at scale zero, so both must be awaited: isRest and the growing to full
        // size. The body and animator fetched next depend on it.
        stage.Client.RunUntil(() => fish.isRest && fish.Transform.LocalScale == Vector3.One);
        var (body, animator) = (fish.Object.GetComponentBelow<ModelVisual>()!, fish.GetCustomComponent<NylAnimatorMgr>()!);
        Assert.Equal((ZqLayerMask.MonsterLayer, true), (body.Object.Layer, animator.IsName("Swim", 0)));

        // One second from (1, 10) along x at two units a second ends at (3, 10).
        stage.Swim(guid, 1, 10, 1, 0);
        stage.Run(1);
        AssertNear(new Vector2(3, 10), Ground(fish));

        var life = fish.GetCustomComponent<NylLifeMgr>()!;
        // Two hurts but a single request: the one dealt by the fish itself is not sent to the
        // server, the one by Master is. Its Damage is 0, so the client claims no amount.
        life.DoHurt(fish, 7);
        life.DoHurt(Master, 1001);
        var hit = Assert.Single(stage.Sent<MakeDamageReq>());
        Assert.Equal((Master.NetId, guid, 1001, 0), (hit.Attacker, hit.Receiver, hit.SkillId, hit.Damage));
        // The flash is short: strong and reddish after 0.06 seconds, and its alpha back to exactly
        // 0 after 0.1.
        stage.Run(0.06f);
        Assert.True(body.FlashColor is { R: 1, G: < 0.6f, A: > 0.5f });
        stage.Run(0.04f);
        Assert.Equal(0, body.FlashColor.A);

        // Has to listen before the kill is sent, or the event would be missed.
        using var gone = new Raised(EventTriggerType.NetDestructionAgent);
        stage.Say(room => Kill(room, guid, At(3.5f, 10)));
        // After half a second the id no longer finds the fish, while its object is still active
        // and plays its death. At 1.1 seconds the object is inactive and can serve again.
        stage.Run(0.5f);
        Assert.Equal((null, true, true), (Unit(guid), fish.CheckActive, animator.IsName("Dead", 0)));
        Assert.Same(fish, Assert.Single(gone)[0]);
        stage.Run(0.6f);
        Assert.False(fish.CheckActive);

        // The pool hands out the oldest first, and other tests have filled it.
        while (Unit(stage.Add(Record(Small))) != fish)
            Assert.InRange(NylFactoryMgr.AllUnits.Count, 1, 300);
        // A reused object must carry nothing over from its death: the body is fully there again,
        // the unit is alive and the animator is back from Dead to Swim.
        Assert.Equal((true, true, 0f), (fish.isRest, fish.IsAlive, body.Gone));
        Assert.True(fish.GetCustomComponent<NylAnimatorMgr>()!.IsName("Swim", 0));
    }

    /// <summary>
    /// Position and looks are separate. The ground place has x 0 and z 12 at the end, so the path
    /// has no curve, while the body needs several frames to turn from 90 degrees (along x) to 0
    /// (along z).
    /// </summary>
    [Fact]
    public void A_fish_takes_a_new_course_at_once_and_its_body_swings_after_it()
    {
        var fish = stage.AddGrown();
        stage.Swim(fish.NetId, 0, 10, 0, 1);
        float shown = 90;
        for (int i = 0; i < 50; i++)
        {
            stage.Run(Frame);
            float next = Geometry.GetDirFromVector(fish.RendererTransform!.Forward.X, fish.RendererTransform.Forward.Z);
            // Checks the turn of a single frame: at most 13 degrees, and not backwards beyond
            // rounding. A body that snapped round would give 90 here.
            Assert.InRange(shown - next, -0.01f, 13);
            shown = next;
        }
        Assert.InRange(shown, -0.01f, 1);
        AssertNear(new Vector2(0, 12), Ground(fish));
    }

    /// <summary>
    /// Reports start at x 3 while the fish is near 0, and then advance one unit each half second,
    /// which is just its normal speed. Without extra speed it would stay three units behind;
    /// instead it must be at 20, half a second after the last report of 19.
    /// </summary>
    [Fact]
    public void A_fish_that_has_fallen_behind_catches_up()
    {
        var fish = stage.AddGrown();
        for (float x = 3; x < 20; x++)
        {
            stage.Swim(fish.NetId, x, 10, 1, 0);
            stage.Run(0.5f);
        }
        Assert.InRange(Ground(fish).X, 19.8f, 20.2f);

        // Also when no further report comes.
        stage.Swim(fish.NetId, 23, 10, 1, 0);
        // The fish is near 20 when told 23. Four seconds of swimming from the reported place give
        // 23 + 8 = 31, so the gap is closed without another message.
        stage.Run(4);
        Assert.InRange(Ground(fish).X, 30.8f, 31.2f);
    }

    /// <summary>
    /// The course must be reckoned from the time of the message and not from the arrival of the
    /// model. The swim starts at x 4 and two seconds pass in total, which makes x 8.
    /// </summary>
    [Fact]
    public void A_fish_has_swum_on_while_its_model_was_on_the_way()
    {
        Put(Change(Config_MonsterBasis.ClonedData(Small)!, row => row.UID = 383027));
        // These loads are queued ahead of the fish's own model, so that it is still missing after
        // half a second, as the isRest check confirms.
        for (int i = 0; i < 30; i++)
            Game.ExplorerMgr.OnAsyncCreate("Fish/Nothing", null);
        long guid = stage.Add(Record(383027));
        stage.Swim(guid, 4, 10, 1, 0);
        stage.Run(0.5f);
        Assert.False(Unit(guid)!.isRest);
        stage.Run(1.5f);
        Assert.InRange(Ground(Unit(guid)!).X, 7.9f, 8.1f);
    }

    /// <summary>
    /// Two ways to end a swim. A reported place wins over the running course, which would have
    /// carried the fish six units in the three seconds. A swim message with run false names the end
    /// point: the fish is near z 11 when told to stop at 12, covers the rest, stays there and takes
    /// the given facing, -x.
    /// </summary>
    [Fact]
    public void A_reported_place_ends_a_swim_and_so_does_a_stop()
    {
        var fish = stage.AddGrown();
        stage.Swim(fish.NetId, 5, 10, 1, 0);
        stage.Tell(fish.NetId, MsgId.CcPshOnUpdatePosDir, new CC_UpdatePostionSync { Postion = At(-2, 10), Dir = 90 });
        stage.Run(3);
        AssertNear(new Vector2(-2, 10), Ground(fish), 0.11f);

        stage.Swim(fish.NetId, -2, 10, 0, 1);
        stage.Run(0.5f);
        stage.Swim(fish.NetId, -2, 12, -1, 0, run: false);
        stage.Run(3);
        AssertNear(new Vector2(-2, 12), Ground(fish), 0.11f);
        AssertNear(-Vector3.UnitX, fish.Transform.Forward);
    }

    /// <summary>
    /// BanValue acts as a number of causes, here 1, 2, 1, 0. Going from 2 to 1 must not thaw the
    /// fish; 0 must.
    /// </summary>
    [Fact]
    public void A_frozen_fish_stands_still_until_the_last_cause_is_gone()
    {
        var fish = stage.AddGrown();
        var (body, animator) = (fish.Object.GetComponentBelow<ModelVisual>()!, fish.GetCustomComponent<NylAnimatorMgr>()!.Animator!);
        stage.Swim(fish.NetId, 0, 10, 1, 0);
        foreach (int causes in new[] { 1, 2, 1, 0 })
        {
            stage.Tell(fish.NetId, MsgId.CcBanOperateDataSync,
                new CC_BanOperateDataSync { BanOperateData = { new PbBanOpearteUnitInfo { BanType = (int)ZqEBanType.All, BanValue = causes } } });
            stage.Run(0.2f);
            Assert.Equal((causes > 0, causes > 0 ? 0 : 1), (body.FlashColor.A > 0, animator.Speed));
            Assert.Equal(causes > 0, body.SwimSpeed == 0);
            // Holds in the last round too: after the thaw the fish stays at (0, 10) for 0.2
            // seconds instead of going on with the swim it was given before the freeze.
            AssertNear(new Vector2(0, 10), Ground(fish));
        }
    }

    /// <summary>
    /// Goes through the plates of a Rich fish: worth, speech and death. The second fish is there to
    /// show that not every kind gets a plate, since the count stays at one.
    /// </summary>
    [Fact]
    public void A_rich_fish_shows_its_worth_speaks_and_dies_slowly()
    {
        Game.NormelConsume = 10;
        var fish = stage.AddGrown(Rich);
        stage.AddGrown();
        Assert.Equal(["1,000~3,000"], Plates());
        // A new multiple counts when it comes for Master. The one for id 77 changes nothing. The
        // worth is 100 to 300 times the multiple, so 10 gives 1,000~3,000, and 50,000,000 gives
        // 5,000,000,000~15,000,000,000, which no longer fits into 32 bits.
        NylEventTrigger.Diepatch(EventTriggerType.UpdateMultiple, 77L, 20);
        Assert.Equal(["1,000~3,000"], Plates());
        NylEventTrigger.Diepatch(EventTriggerType.UpdateMultiple, Master.NetId, 50_000_000);
        Assert.Equal(["5,000,000,000~15,000,000,000"], Plates());

        stage.Swim(fish.NetId, 0, 10, 1, 0);
        stage.Run(1);
        var plate = NylUiMgr.Instance.GetViewRoot(ZqUILayer.Follow)!.Object.GetComponentBelow<NylFollowTarget>()!;
        // Plate and fish are seen by different cameras, so they can be compared only in pixels.
        // After a second of swimming the plate must still be centred on the fish within a pixel,
        // at a distance of 30 to 200 pixels in y.
        var onScreen = NylUiMgr.Instance.ViewCamera!.WorldToPixels(plate.Transform.Position) - NylCamController.Instance!.mCam.WorldToPixels(fish.NetPosition);
        Assert.True(Math.Abs(onScreen.X) < 1 && onScreen.Y is > 30 and < 200, $"{onScreen}");

        var chat = fish.GetCustomComponent<NylAutoChatMgr>()!;
        // The first plate is the worth and the second the bubble. A later line takes the place of
        // the earlier one, so after three calls there is still a single bubble, with the line for
        // death.
        chat.OnPlayNormal();
        chat.OnPlayBeHit();
        Assert.Contains(Plates()[1], LinesOf(1069));
        chat.OnPlayDeath();
        Assert.Contains(Assert.Single(Plates().Skip(1)), LinesOf(3069));

        var body = fish.Object.GetComponentBelow<ModelVisual>()!;
        stage.Say(room => Kill(room, fish.NetId, At(2, 10)));
        // The plates go soon after the death, while the body is only partly faded.
        stage.Run(0.3f);
        Assert.Empty(Plates());
        Assert.InRange(body.Gone, 0.3f, 0.5f);

        // The plates of the dead one go to the next, which keeps them when the dead one ends.
        var next = Unit(stage.Add(Record(Rich)))!;
        stage.Run(0.3f);
        next.GetCustomComponent<NylAutoChatMgr>()!.OnPlayNormal();
        // Brings the time since the death to 1.7 seconds. The object is still active though shrunk
        // to nothing, whereas the small fish was already inactive after 1.1. At 2.2 seconds it is
        // inactive and has its scale and fading reset for reuse. The two plates then counted
        // belong to the next fish.
        stage.Run(1.1f);
        Assert.Equal((true, Vector3.Zero), (fish.CheckActive, fish.Transform.LocalScale));
        stage.Run(0.5f);
        Assert.Equal((false, Vector3.One, 0f, 2), (fish.CheckActive, fish.Transform.LocalScale, body.Gone, Plates().Count));

        static IEnumerable<string> LinesOf(int id) => Config_NpcTalk.GetData(id)!.TalkInfo.NpcTalkInfo.Select(line => line.TalkDetails);
    }

    /// <summary>
    /// The cases put the head at the left edge and in the top right corner. The bubble must move
    /// away from its fish to stay visible, and return to its usual offset once there is room.
    /// </summary>
    [Theory]
    [InlineData(0.002f, 0.5f)]
    [InlineData(0.998f, 0.998f)]
    public void A_bubble_at_the_edge_of_the_window_is_seen_whole_and_goes_back_over_its_fish(float x, float y)
    {
        var fish = stage.AddGrown();
        fish.GetCustomComponent<NylAutoChatMgr>()!.OnPlayNormal();
        var plate = NylUiMgr.Instance.GetViewRoot(ZqUILayer.Follow)!.Object.GetComponentBelow<NylFollowTarget>()!;
        var (bubble, camera) = ((RectTransform)plate.Transform.Find("bg")!, NylCamController.Instance!.mCam);
        var home = bubble.AnchoredPosition;

        PutHeadAt(x, y);
        // Two opposite corners suffice for the whole rectangle. The limits are narrower than the
        // window because its borders are covered by other controls.
        foreach (var corner in new[] { bubble.Rect.Min, bubble.Rect.Max })
        {
            var seen = NylUiMgr.Instance.ViewCamera!.WorldToViewport(bubble.ToWorld(new Vector3(corner, 0)));
            Assert.True(seen is { X: > 0.11f and < 0.93f, Y: > 0.1f and < 0.92f }, $"{seen} lies under a button or a plate");
        }
        PutHeadAt(0.5f, 0.5f);
        Assert.Equal(0, Vector2.Distance(home, bubble.AnchoredPosition), 0.01f);

        // Shifts the fish by the gap between the plate's present pivot and the world point wanted
        // in the window, at the pivot's own depth so that the size on screen stays. The frame run
        // beforehand brings the pivot up to date, the two afterwards let the plate follow.
        void PutHeadAt(float across, float up)
        {
            stage.Run(Frame);
            fish.RestNetPosition(fish.NetPosition + camera.ViewportToWorld(new Vector3(across, up, camera.WorldToViewport(plate.pivot).Z)) - plate.pivot);
            stage.Run(2 * Frame);
        }
    }

    /// <summary>
    /// With no copy set, the entry 4001028 is used. For 7 there are two entries and the last one
    /// wins. For 8 there is none, and no picture is shown. The same choice has to work for three
    /// kinds of visual.
    /// </summary>
    [Theory]
    [InlineData("Seabed", null, "usual")]
    [InlineData("Seabed", 7, "later")]
    [InlineData("Seabed", 8, null)]
    [InlineData("Image", 7, "later")]
    [InlineData("ModelVisual model=rock", 7, "later")]
    public void A_level_takes_the_look_of_its_room(string visual, int? copy, string? look)
    {
        var tree = TreeText.Parse($"+ Ground\n  Rect\n  {visual}\n  NylSwitchSceneTexture textureDataList=[(4001028, usual), (7, earlier), (7, later)]");
        // The reader asks for assets by name. Each answer carries that name, so the name found
        // later tells which entry was chosen.
        var ground = new TemplateReader((name, type) =>
            type == typeof(Model) ? new Model(name, "ball #ffffff #ffffff 1"u8.ToArray()) : new Sprite(name, new Texture(name, 1, 1, [0u]))).Read(tree[0]).Copy();
        if (copy is { } id)
            NylDataMgr.Instance.SetData((int)DataID.BattleCopy, id);
        else
            NylDataMgr.Instance.ResetData();
        NylEventTrigger.Diepatch(EventTriggerType.EnterWorldScene);
        // One of the three components is present in each case, and the others give null. For a
        // model the look is its cover.
        var shown = ground.GetComponent<Seabed>()?.Picture?.Texture ?? ground.GetComponent<Image>()?.Sprite?.Texture ?? ground.GetComponent<ModelVisual>()?.Model!.Cover;
        // Tidies up before the assertion, so that a failing case leaves neither the object nor its
        // room number to later tests.
        ground.Destroy();
        NylDataMgr.Instance.SetData((int)DataID.BattleCopy, 0);
        Assert.Equal(look, shown?.Name);
    }

    /// <summary>
    /// Messages can still arrive for a fish that has just died, or for an id that was not
    /// announced. The kill goes first in the same batch, so the rest meets a fish in the midst of
    /// dying. That no error was logged is checked in Dispose.
    /// </summary>
    [Fact]
    public void What_concerns_unknown_and_dead_entities_is_passed_over()
    {
        long dead = stage.AddGrown().NetId;
        stage.Say(room =>
        {
            Kill(room, dead, At(0, 10));
            foreach (long guid in new[] { dead, 987654 })
            {
                room.PushTo(guid, MsgId.CcCharacterRun, new CharacterRunResp { Run = true, Postion = At(1, 1), Direction = At(1, 0) });
                room.PushTo(guid, MsgId.CcAddBuffSync, new CC_AddBuffSync { BuffList = { new PbBuffInfo { BuffGuid = 1, BuffId = 1026 } } });
                room.PushTo(guid, MsgId.CcCharacterCastSkill, new CastSkillResp { SkillId = 1001 });
                room.Push(MsgId.CcPshOnPlayerLeaveWorld, new CharacterLeave { Guid = guid });
                Kill(room, guid, At(0, 0));
            }
        });
        stage.Run(1.2f);
        Assert.Equal([Master], NylFactoryMgr.AllUnits);
    }

    /// <summary>
    /// The last argument is the number of errors expected. A Bodiless fish is passed over silently,
    /// while kind 999027 is reported once. Swimming and leaving must work without a body in either
    /// case.
    /// </summary>
    [Theory]
    [InlineData(Bodiless, true, 0)]
    [InlineData(Bodiless, false, 0)]
    [InlineData(999027, true, 1)]
    public void A_fish_that_cannot_be_shown_leaves_nothing_behind(int kind, bool dies, int lines)
    {
        long guid = stage.Add(Record(kind));
        stage.Run(0.5f);
        stage.Swim(guid, 5, 10, 1, 0);
        stage.Say(room =>
        {
            if (dies)
                Kill(room, guid, At(8, 10));
            else
                room.Remove(room.Monsters[guid]);
        });
        stage.Run(1.2f);
        Assert.Equal([Master], NylFactoryMgr.AllUnits);
        Assert.Equal(lines, stage.Errors.Count);
        // Dispose accepts no errors, so the expected one is removed here.
        stage.Client.Lines.Clear();
    }

    /// <summary>
    /// The first fish leaves while its model is still loading, and the object goes to the second
    /// fish of that kind. Two loads may then end at one object, and it must keep just one model,
    /// hence the single animator.
    /// </summary>
    [Fact]
    public void An_object_that_serves_two_fish_before_its_model_comes_gets_one()
    {
        Put(Change(Config_MonsterBasis.ClonedData(Small)!, row => row.UID = 384027));
        var first = Unit(stage.Add(Record(384027)))!;
        stage.Say(room => room.Remove(room.Monsters[first.NetId]));
        Assert.Same(first, Unit(stage.Add(Record(384027))));
        stage.Run(1);
        Assert.True(first.isRest);
        Assert.Single(first.Object.GetComponentsBelow<Animator>());
    }

    /// <summary>
    /// The old fish goes and the same id enters again in one batch. If it merely left and the kind
    /// is the same, its object lives on without a break. With another kind, or after a death, a
    /// different life has to begin, and the dying one must not take the newcomer with it.
    /// </summary>
    [Theory]
    [InlineData(false, Small, true)]
    [InlineData(false, Rich, false)]
    [InlineData(true, Small, false)]
    public void An_id_that_comes_back_has_a_living_fish(bool died, int kind, bool isSame)
    {
        var old = stage.AddGrown();
        // Noted before the change, because the object may later stand for another fish. The life
        // is what tells a continued fish from one that reuses the object.
        var (guid, life) = (old.NetId, old.Life);
        stage.Swim(guid, 0, 10, 1, 0);
        stage.Run(1);
        stage.Say(room =>
        {
            if (died)
                Kill(room, guid, At(5, 10));
            else
                room.Remove(room.Monsters[guid]);
            room.Push(MsgId.CcPshOnNpcEnterWorld, new NpcEnter { NpcInfo = Change(Record(kind, -1, 10), record => record.Guid = guid) });
        });
        // Long enough for a death to end. The newcomer stands at x -1, so neither the old swim nor
        // the place of the kill has reached it.
        stage.Run(4);
        var fish = Assert.Single(NylFactoryMgr.monsterComponents);
        Assert.Equal((fish, true, kind, isSame), (Unit(guid), fish.IsAlive, fish.UnitId, old.Lasts(life)));
        AssertNear(new Vector2(-1, 10), Ground(fish), 0.11f);
        // This fish entered by a bare Push and not through room.Add, so the test ends it itself.
        stage.Say(room => Kill(room, guid, At(-1, 10)));
    }

    /// <summary>
    /// The fish taken along must stay visible until the show is over, whether or not the server
    /// removes it meanwhile. The list also names the dead fish itself and an unknown id; both must
    /// be passed over.
    /// </summary>
    [Theory]
    [InlineData(DeadKind.Lightning, false)]
    [InlineData(DeadKind.Lightning, true)]
    [InlineData(DeadKind.BlackHole, false)]
    [InlineData(DeadKind.BlackHole, true)]
    public void A_special_death_takes_others_along_when_its_show_is_over(DeadKind kind, bool serverRemovesThem)
    {
        var (dead, struck, spared) = (stage.AddGrown(), stage.AddGrown(Small, 2), stage.AddGrown(Small, 4));
        long guid = struck.NetId;
        EntityEventDispatcher.Instance.Dispatch(EntityEventType.MonsterDeadAffect, Master.NetId, dead.NetId, (int)kind, new CC_MonsterDeadAffectSync
        {
            AffectedMonsters = { new[] { dead.NetId, guid, 987654 }.Select(id => new MonsterDeadAffectItem { AffectedGuid = id, AffectedGold = 5 }) },
        }.AffectedMonsters);
        if (serverRemovesThem)
            stage.Say(room => Kill(room, guid, At(2, 10)));
        stage.Run(0.3f);
        Assert.Equal((true, struck, true, true), (struck.IsInterim, Unit(guid), dead.IsAlive, spared.IsAlive));
        if (kind == DeadKind.BlackHole)
        {
            // The struck fish is lifted to height 5 and circles the dead one at the distance it
            // had, 2. To show that it really moves, it must be more than one unit from its old
            // place (2, 10).
            Assert.Equal((5, 2), (struck.NetPosition.Y, MathF.Round(Vector2.Distance(Ground(struck), Ground(dead)), 2)));
            Assert.True(Vector2.Distance(Ground(struck), new Vector2(2, 10)) > 1);
        }
        stage.Run(2);
        Assert.Equal((null, false), (Unit(guid), struck.CheckActive));
    }

    /// <summary>
    /// The fish starts on the +x side of the centre, at 90 degrees. After 0.3 seconds it must be at
    /// 170 to 180 with 30 frames a second as well as with 144, so the turning has to depend on time
    /// and not on frames.
    /// </summary>
    [Theory]
    [InlineData(30)]
    [InlineData(144)]
    public void A_whirlpool_turns_as_fast_however_many_frames_a_second_has(int rate)
    {
        var fish = stage.AddGrown();
        fish.IsInterim = true;
        var center = NylEngineCommon.AtDepth(fish.NetPosition with { Y = fish.Depth }, 5) - new Vector3(2, 0, 0);
        NylSingle.GetSingle<NylNetEventCall>()!.OnSpiralRotate(Game.SceneMgr.PositionOffset, fish, center, () => { });
        stage.Client.World.Run(0.3f, 1f / rate);
        var way = fish.NetPosition - center;
        Assert.InRange(Math.Abs(Geometry.GetDirFromVector(way.X, way.Z)), 170, 180);
    }

    /// <summary>
    /// The callback must come even if the distance is useless. At 1e30 small steps vanish in float
    /// rounding, and with NaN each comparison for being close enough is false, so reaching the
    /// centre cannot be the sole way to end.
    /// </summary>
    [Theory]
    [InlineData(1e30f)]
    [InlineData(float.NaN)]
    public void A_whirlpool_also_draws_in_a_fish_that_is_nowhere_near(float x)
    {
        var fish = stage.AddGrown();
        bool isDone = false;
        fish.RestNetPosition(fish.NetPosition with { X = x });
        NylSingle.GetSingle<NylNetEventCall>()!.OnSpiralRotate(Game.SceneMgr.PositionOffset, fish, Vector3.Zero, () => isDone = true);
        stage.Run(16);
        Assert.True(isDone);
    }

    /// <summary>
    /// A second warning waits until the first has had its time: after 1.9 seconds there is one,
    /// after 2.2 there are two. The third waits likewise.
    /// </summary>
    [Fact]
    public void Bosses_are_announced_one_after_the_other()
    {
        using var warnings = new Raised(EventTriggerType.BossIncoming);
        Announce(1500);
        Announce(500);
        stage.Run(1.9f);
        Assert.Single(warnings);
        stage.Run(0.3f);
        Announce(2500);
        Assert.Equal(2, warnings.Count);
        stage.Run(5);
        // The delays become whole seconds: 1.5 gives 2, 0.5 gives 0 and 2.5 gives 2, as rounding
        // halves to the even number does. The time spent waiting is not taken off.
        Assert.Equal([2, 0, 2], warnings.Select(args => (int)args[1]!));

        void Announce(int delay) => stage.Say(room =>
            room.Push(MsgId.CcWillCreateMonsterNotify, new CC_WillCreateMonsterNotify { MonsterUid = 8027, MsAfter = delay, Position = At(1, 2) }));
    }

    /// <summary>
    /// The seeker stands at x 0 and faces +x, with others at 5, 3 and -2. While they share its camp
    /// it finds nobody. Afterwards the nearest is taken, fish in the interim state are skipped, and
    /// the range limits the choice: nothing lies within 2 once the one behind is out.
    /// </summary>
    [Fact]
    public void Searches_find_the_living_by_place_and_camp()
    {
        var (seeker, far, near, behind) = (stage.AddGrown(Rich), stage.AddGrown(Rich, 5), stage.AddGrown(Rich, 3), stage.AddGrown(Rich, -2));
        Assert.Null(seeker.SearchAttackTarget(6));
        seeker.Camp = ZqCamp.Friend;
        Assert.Same(behind, seeker.SearchAttackTarget(6));
        behind.IsInterim = true;
        Assert.Equal((near, null), (seeker.SearchAttackTarget(6), seeker.SearchAttackTarget(2)));
        behind.IsInterim = false;
        // The fan of 90 degrees looks ahead and leaves out the fish behind; the line along -x
        // finds just that one.
        Assert.Equal([near, far], Found(seeker.SearchFanRange(6, 90, seeker.EnemyFilter)));
        Assert.Equal([behind], Found(NylUnit.SearchLineForward(seeker.NetPosition, -Vector3.UnitX, 1, 1, 4, seeker.EnemyFilter)));
        Assert.Equal(3, seeker.SearchAttackTarget(6, ZqTargetType.Enemy, ZqRelationType.Npc)[ZqSpeciesType.Monster].Count);
        Assert.Empty(seeker.SearchAttackTarget(6, ZqTargetType.Enemy, ZqRelationType.Player));
        far.Hp = 5;
        // Health outweighs distance here: the far fish with 5 Hp is chosen over nearer ones. The
        // result is delivered in seeker.nearestEnemy rather than returned.
        seeker.SearchCircleRange(6, seeker.LowestHealthFilter(seeker.EnemyFilter, seeker.nearestEnemy, ZqTargetType.Enemy, ZqRelationType.AllTarget));
        Assert.Same(far, seeker.nearestEnemy.content);

        // Result arrays may have empty places and no promised order, so nulls are dropped and the
        // rest sorted by x.
        static IEnumerable<NylUnit> Found(NylUnit?[] units) => units.OfType<NylUnit>().OrderBy(unit => unit.NetPosition.X);
    }

    /// <summary>
    /// The box is one unit high around the origin, so its top is at 0.5, and there the fish must go
    /// instead of at height 2. The greatest and least heights come from the vertices of the mesh.
    /// </summary>
    [Fact]
    public void Where_a_level_has_ground_monsters_walk_on_it()
    {
        var ground = new SceneObject("ground");
        ground.AddComponent<BoxShape>().Size = new Vector3(100, 1, 100);
        ground.AddComponent<NavigationMesh>().Vertices = [new(0, 0.5f, 0), new(9, 0.25f, 9)];
        Game.SceneMgr.MeasureGround();
        Assert.Equal((0.5f, 0.25f), (Game.SceneMgr.MaxHight, Game.SceneMgr.MinHight));
        var fish = stage.AddGrown();
        stage.Swim(fish.NetId, 1, 10, 1, 0, run: false);
        stage.Run(1);
        Assert.Equal(0.5f, fish.NetPosition.Y, 0.01f);
        // The ground has to be gone at once, since measuring again while it exists would leave
        // later tests with a floor.
        ground.DestroyNow();
        Game.SceneMgr.MeasureGround();
    }

    /// <summary>
    /// Sixty fish, three of them Rich, stand in six rows of ten. Each round redirects and flashes
    /// them all, then runs 0.2 seconds of frames.
    /// </summary>
    [Fact]
    public void A_frame_with_swimming_fish_makes_no_garbage()
    {
        var records = Enumerable.Range(0, 60).Select(i => Record(i < 3 ? Rich : Small, i % 10 - 5, 7 + i / 10)).ToList();
        stage.Say(room => records.ForEach(record => room.Add(new Puppet(record))));
        stage.Run(4);
        long least = long.MaxValue;
        // The least of some rounds: the connection's own ticks and probes fall into others.
        for (int round = 0; round < 8; round++)
        {
            var direction = At(round % 2 * 2 - 1, 0);
            // Made before the first reading of the counter, so that the lists and messages of the
            // test itself do not count. Each fish is sent on from where it is.
            var places = records.ConvertAll(record => Ground(Unit(record.Guid)!)).ConvertAll(place => At(place.X, place.Y));
            long before = GC.GetAllocatedBytesForCurrentThread();
            for (int i = 0; i < records.Count; i++)
            {
                EntityEventDispatcher.Instance.Dispatch(EntityEventType.AvatarMove, (Avatar)Gate.Instance.FindEntity(records[i].Guid)!, direction, places[i], false);
                Unit(records[i].Guid)!.GetCustomComponent<NylLifeMgr>()!.OnFlashWhite();
            }
            stage.Run(0.2f);
            // Garbage made regularly by the fish would show in all eight rounds and keep the least
            // above zero. One round without any is therefore enough.
            least = Math.Min(least, GC.GetAllocatedBytesForCurrentThread() - before);
        }
        Assert.Equal(0, least);
    }

    /// <summary>
    /// Changes the given object in place and returns it, for use within an expression. It suits
    /// classes only: of a struct the action would get a copy, and the change would be lost.
    /// </summary>
    static T Change<T>(T record, Action<T> change)
    {
        change(record);
        return record;
    }

    static void AssertNear(Vector2 expected, Vector2 actual, float within = 0.01f) => AssertNear(new Vector3(expected, 0), new Vector3(actual, 0), within);

    /// <summary>
    /// A NaN in either place fails too, since the comparison is then false.
    /// </summary>
    static void AssertNear(Vector3 expected, Vector3 actual, float within = 0.01f) =>
        Assert.True(Vector3.Distance(expected, actual) < within, $"{actual} is not at {expected}");
}

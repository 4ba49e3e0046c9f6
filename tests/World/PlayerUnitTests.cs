/*
 * Drives the player's own unit, another player's unit and fish on a stage that the tests of the
 * class share, and compares the messages sent and the places reached with worked numbers. A test
 * puts rows for skills, buffs and effects, feeds in server messages through Tell, Say or Swim,
 * lets time pass with Run and reads the client's messages with Sent, which hands each one out only
 * once. Because the stage is shared, the constructor resets life, place and money before a test,
 * and Dispose takes back skills, bans, the lock target and the mode without servers.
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

/// <summary>Moves, skills and buffs of the player's own unit and of another player's.</summary>
public sealed class PlayerUnitTests : IClassFixture<Stage>, IDisposable
{
    /// <summary>
    /// Leave the number after First and Second free: AddSkill puts the level row under the id and
    /// the skill row under id + 1, so First takes 380001 and 380002.
    /// </summary>
    const int First = 380001, Second = 381001, Buff = 380026, OtherBuff = 381026;
    const long Other = 10_000_380_001;

    readonly Stage _stage;

    public PlayerUnitTests(Stage stage)
    {
        _stage = stage;
        // An earlier test may have left the unit busy, so its life and place are set only once it
        // rests.
        stage.Client.RunUntil(() => Master.isRest);
        stage.Tell(Master.NetId, MsgId.CcCharacterAttrSync, new CC_CharacterAttrSync { AttrInfo = Attributes(1000), AttrBaseInfo = Attributes(1000) });
        Master.RestNetPosition(default);
        (Game.NormelConsume, Gate.Instance.PlayerAvatar!.GambleGold, Gate.Instance.PlayerAvatar.GambleGem) = (10, 100, 5);
        // Comes last so that nothing sent during the reset turns up in a test's first Sent.
        stage.Clear();
    }

    static NylSkillMgr Skills => Master.GetCustomComponent<NylSkillMgr>()!;

    static NylMoveMgr Mover => Master.GetCustomComponent<NylMoveMgr>()!;

    public void Dispose()
    {
        // Some tests switch the servers off; the next one needs them again.
        Game.NetMgr.StandAlone(false);
        Skills.ClearSkill();
        (Master.IsForbidAttack, Master.CurrentLockTarget) = (false, null);
        Master.CleanBanType();
        // Checked after the resets, so an error logged during them fails the test as well.
        AssertNone(_stage.Errors);
    }

    [Fact]
    public void After_the_entry_the_servers_hear_of_the_players_place_and_his_life_comes_back()
    {
        Master.SetNetPosition(new Vector3(3, 0, 4));
        Assert.Equal(4, Assert.Single(_stage.Sent<CC_UpdatePostionSync>()).Postion.Z);
        // Life comes back by HpReply a second: 500 + 3 * 10 = 530.
        var hurt = new PbAttrInfo { MaxHp = 1000, Hp = 500, HpReply = 10 };
        _stage.Tell(Master.NetId, MsgId.CcCharacterAttrSync, new CC_CharacterAttrSync { AttrInfo = hurt, AttrBaseInfo = hurt });
        _stage.Run(3);
        Assert.Equal(530, Master.Hp);
    }

    [Fact]
    public void The_stick_steers_and_only_real_turns_are_reported()
    {
        // A push of 0.09 is too weak to move or to be reported. The full push at 0 degrees starts
        // the run, 2 degrees is no real turn, and 4 is reported although it lies only 2 beyond the
        // push before, so turns are measured from the last reported direction.
        foreach (var (degrees, push) in new[] { (0, 0.09f), (0, 1), (2, 1), (4, 1) })
        {
            var (sin, cos) = MathF.SinCos(degrees * Angles.ToRadians);
            Mover.OperationMove(new Vector2(sin, cos) * push);
            _stage.Run(Frame);
        }
        Mover.StopMove();
        // The second stop must add no report.
        Mover.StopMove();
        Assert.Equal([(true, 0), (true, 4), (false, 4)],
            _stage.Sent<CharacterRunReq>().Select(run => (run.Run, (int)MathF.Round(Geometry.GetDirFromVector(run.Direction)))));
        // Three of the four frames move the unit, at 2 units a second.
        Assert.Equal(3 * 2 * Frame, Master.NetPosition.Z, 0.001f);
    }

    [Theory]
    [InlineData(4.9f, true, false, 0)]
    [InlineData(5, true, false, 5)]
    [InlineData(1, true, true, 1)]
    [InlineData(1, false, false, 1)]
    public void The_servers_place_counts_unless_the_player_runs_near_it_or_steers(float away, bool run, bool force, float reached)
    {
        Mover.StopMove();
        // While running and without force, a place 4.9 away is ignored and one 5 away is taken.
        // With force, or when not running, even 1 away is taken.
        Mover.SyncPosition(new Vector3(away, 0, 0), 0, 0, run, force);
        Assert.Equal(reached, Master.NetPosition.X);
        // After a call with run set, this far place is not jumped to at once, even with force;
        // after one without run it is.
        Mover.SyncPosition(new Vector3(20, 0, 0), 0, 0, false, true);
        Assert.Equal(run ? reached : 20, Master.NetPosition.X);
        Mover.StopMove();
    }

    [Fact]
    public void A_path_ends_on_its_target_and_says_so_once()
    {
        var path = Master.GetCustomComponent<NylAStar>()!;
        int ends = 0;
        // A target only 0.05 away ends the search inside the call, without moving the unit and
        // without a run report.
        path.SearchPoint(new Vector3(0.05f, 0, 0), 0.02f, null, () => ends++);
        Assert.Equal((1, false), (ends, path.StartSearchPath));
        path.SearchPoint(new Vector3(3, 0, 0), 0, null, () => ends++);
        // At 2 units a second the first second reaches 2 and the next one ends exactly on 3, where
        // the callback comes a single time.
        _stage.Run(1);
        Assert.Equal((1, 2), (ends, MathF.Round(Master.NetPosition.X, 2)));
        _stage.Run(1);
        Assert.Equal((2, new Vector3(3, 0, 0)), (ends, Master.NetPosition));

        _stage.Tell(Master.NetId, MsgId.CcNavAgent, new Character_NavAgentResp { DestPos = At(3, 9), State = true });
        _stage.Run(1);
        // An answer with State unset stops the walk, so the second after it adds nothing to the 2
        // units already covered.
        _stage.Tell(Master.NetId, MsgId.CcNavAgent, new Character_NavAgentResp());
        _stage.Run(1);
        Assert.Equal(2, Master.NetPosition.Z, 0.01f);
        // The two pairs are the search to 3 and the walk ordered by the servers.
        Assert.Equal([true, false, true, false], _stage.Sent<CharacterRunReq>().Select(run => run.Run));
    }

    [Fact]
    public void Each_way_of_the_player_is_one_run_to_the_others()
    {
        Mover.StopMove();
        // Reads and drops the reports so far, so that each check below sees a single way.
        _stage.Sent<CharacterRunReq>();
        // Without run, the servers' place makes the unit walk there by itself: 3 units take 1.5 of
        // the 3 seconds.
        _stage.Swim(Master.NetId, 3, 0, 1, 0, run: false);
        _stage.Run(3);
        AssertOneRun();
        // A script steers step by step.
        for (int i = 0; i < 5; i++)
        {
            Mover.Move(Vector2.UnitX);
            _stage.Run(Frame);
        }
        Mover.StopMove();
        AssertOneRun();
        // His legs still move when he sets out anew.
        Master.GetCustomComponent<NylAStar>()!.SearchPoint(Master.NetPosition + new Vector3(0.4f, 0, 0), 0, null, null);
        // The 0.4 units take 0.2 seconds, so the run has ended well within this second.
        _stage.Run(1);
        AssertOneRun();

        void AssertOneRun() => Assert.Equal([true, false], _stage.Sent<CharacterRunReq>().Select(run => run.Run));
    }

    [Fact]
    public void The_others_hear_that_he_runs_on_from_where_the_servers_have_stopped_him_for_them()
    {
        Mover.StopMove();
        _stage.Sent<CharacterRunReq>();
        for (int i = 0; i < 3; i++)
        {
            Mover.OperationMove(Vector2.UnitX);
            _stage.Run(Frame);
            // Comes after the second of three equal pushes. The direction does not change, yet the
            // third push must report the run anew, because the servers' message has ended it for
            // the others.
            if (i == 1)
                _stage.Tell(Master.NetId, MsgId.CcPshOnUpdatePosDir, new CC_UpdatePostionSync { Postion = At(3, 0), Dir = 90 });
        }
        Mover.StopMove();
        Assert.Equal([true, true, false], _stage.Sent<CharacterRunReq>().Select(run => run.Run));
    }

    [Fact]
    public void Another_player_does_all_in_the_order_of_the_reports()
    {
        // The delay of 500 ms puts the cast's event clearly after its start, so the order of walk,
        // cast and run can be seen.
        AddSkill(First, (_, skill) => skill.BeforeDelay = 500);
        var other = AddOther();
        using var casts = new Raised(EventTriggerType.FishingSkill);
        // Three reports arrive at once: a walk to (3, 0), a cast and a run along Z. They must be
        // worked off in this order, not the latest first.
        _stage.Swim(Other, 3, 0, 1, 0, run: false);
        ((NylBattleScene)Game.SceneMgr.currentScene!).OnCastSkill(First, other, null, Vector3.One);
        _stage.Swim(Other, 3, 0, 0, 1);
        _stage.Run(0.8f);
        Assert.Empty(casts);
        // After 1.2 seconds he already stands at 3, though that way takes 1.5 seconds at 2 units a
        // second: he hurries when reports are waiting.
        _stage.Run(0.4f);
        Assert.Equal(First, ((NylSkillEmpty)Assert.Single(casts)[1]!).id);
        Assert.True(Vector3.Distance(new Vector3(3, 0, 0), other.NetPosition) < 0.1f, $"{other.NetPosition}");
        // Four seconds have passed since the reports, and 4 * 2 = 8, as if he had been running
        // along Z from the start.
        _stage.Run(2.8f);
        // He has not lost the time that he ran on the servers.
        Assert.Equal(8, other.NetPosition.Z, 0.1f);
        _stage.Tell(Other, MsgId.CcPshOnUpdatePosDir, new CC_UpdatePostionSync { Postion = At(3, 5) });
        // He has to come back about 3 units, to within 0.11 of the named place.
        _stage.Run(3);
        Assert.Equal(5, other.NetPosition.Z, 0.11f);
        // It ends no run that begins after it.
        _stage.Swim(Other, 3, 5, 0, 1);
        _stage.Tell(Other, MsgId.CcPshOnUpdatePosDir, new CC_UpdatePostionSync { Postion = At(3, 5) });
        _stage.Swim(Other, 3, 5, 0, 1);
        // The place came between two reports of a run, and the later run wins: 5 + 1 * 2 = 7.
        _stage.Run(1);
        Assert.Equal(7, other.NetPosition.Z, 0.1f);
        // But whoever has fallen on his run stands up where he is put.
        foreach (int life in (int[])[0, 1000])
        {
            // The place goes out before the life in both rounds, with life 0 and then 1000. Had
            // his run gone on, he would be at 11 after these two seconds, not at 5.
            _stage.Tell(Other, MsgId.CcPshOnUpdatePosDir, new CC_UpdatePostionSync { Postion = At(3, 5) });
            _stage.Tell(Other, MsgId.CcCharacterAttrSync, new CC_CharacterAttrSync { AttrInfo = Attributes(life), AttrBaseInfo = Attributes(life) });
            _stage.Run(1);
        }
        Assert.Equal(5, other.NetPosition.Z, 0.11f);

        // Hurting and buffing another player's unit here must not make this client send requests
        // for it.
        other.GetCustomComponent<NylLifeMgr>()!.DoHurt(Master, First);
        other.GetCustomComponent<NylBuffMgr>()!.AddBuff(1026, Master);
        // Read as object, so that several message types can be looked for in one go.
        Assert.DoesNotContain(_stage.Sent<object>(), sent => sent is MakeDamageReq or CC_AddBuffReq or CastSkillReq);
        _stage.Say(room => room.Push(MsgId.CcPshOnPlayerLeaveWorld, new CharacterLeave { Guid = Other }));
        _stage.Run(Frame);
        Assert.False(other.Exists());
    }

    /// <summary>
    /// He runs in a circle. A report takes half of the round trip and up to so much more, in milliseconds; one comes with every so many frames, and most
    /// may tell only his place.
    /// </summary>
    [Theory]
    [InlineData(60, 20, 1, false)]
    [InlineData(150, 50, 5, false)]
    [InlineData(400, 100, 5, false)]
    [InlineData(60, 20, 1, true)]
    [InlineData(150, 50, 5, true)]
    [InlineData(400, 100, 17, true)]
    public void Another_player_runs_smoothly_however_late_and_unevenly_his_reports_come(int roundTrip, int jitter, int pause, bool arePlaces)
    {
        const float speed = 2;
        float radius = arePlaces ? 8 : 4;
        var other = AddOther();
        var avatar = (Avatar)Gate.Instance.FindEntity(Other)!;
        // Reports on their way, with the time at which each arrives, in the order in which they
        // were sent.
        var underWay = new Queue<(float Due, Action Arrive)>();
        // The fixed seed gives the same delays in every run.
        var chance = new Random(3);
        float due = 0;
        for (int frame = 0; frame < 400; frame++)
        {
            float time = frame * Frame;
            // The place a quarter circle later, divided by the radius, is the unit vector of the
            // present way: at time 0 the place is (radius, 0) and the way (0, 1).
            var (at, ahead) = (PlaceAt(time), PlaceAt(time + MathF.PI / 2 * radius / speed) / radius);
            var (place, way) = (At(at.X, at.Z), At(ahead.X, ahead.Z));
            // Half the round trip plus a random part: 150 and 50 give 75 to 125 ms. The maximum
            // with the previous time keeps a report from overtaking the one before it.
            due = Math.Max(due, time + (roundTrip / 2 + chance.Next(jitter + 1)) / 1000f);
            // With arePlaces only every 25th frame, beginning with frame 0, reports the way too.
            // The other reports, one every pause frames, carry the bare place with direction 0.
            if (frame % (arePlaces ? 25 : pause) == 0)
                underWay.Enqueue((due, () => EntityEventDispatcher.Instance.Dispatch(EntityEventType.AvatarMove, avatar, way, place, false)));
            else if (frame % pause == 0)
                underWay.Enqueue((due, () => Gate.Instance.OnUpdatePosDir(Other, place, 0)));
            // Everything due is delivered before the frame runs; after a long delay several
            // reports may arrive in the same frame.
            while (underWay.TryPeek(out var report) && report.Due <= time)
                underWay.Dequeue().Arrive();
            var before = other.NetPosition;
            _stage.Run(Frame);
            // The first two seconds, in which he sets out and finds his pace, are not measured.
            if (time < 2)
                continue;
            // The step of each single frame, as a speed, must stay between 1.4 and 2.6, so neither
            // a halt nor a jump passes.
            Assert.InRange(Vector3.Distance(before, other.NetPosition) / Frame, speed * 0.7f, speed * 1.3f);
            // He is expected where the circle was half of round trip plus jitter ago, the middle
            // of the possible delays. For 400 and 100 that is 250 ms, or half a unit behind.
            Assert.InRange(Vector3.Distance(PlaceAt(time - (roundTrip + jitter) / 2000f), other.NetPosition), 0, 0.15f);
        }
        // The stage is shared, so he must be gone before the next case adds him again.
        _stage.Say(room => room.Push(MsgId.CcPshOnPlayerLeaveWorld, new CharacterLeave { Guid = Other }));

        Vector3 PlaceAt(float time)
        {
            var (sin, cos) = MathF.SinCos(time * speed / radius);
            return new Vector3(cos, 0, sin) * radius;
        }
    }

    [Fact]
    public void The_answer_to_a_stop_does_not_call_a_player_back_who_has_gone_on()
    {
        Mover.StopMove();
        Master.SetNetPosition(new Vector3(1, 0, 0));
        Mover.OperationMove(Vector2.UnitX);
        Mover.StopMove();
        // Two stops are made, near 1 and near 3, before either is answered.
        var first = Master.NetPosition;
        Master.SetNetPosition(new Vector3(3, 0, 0));
        Mover.OperationMove(Vector2.UnitX);
        Mover.StopMove();
        var second = Master.NetPosition;
        // The answers come late and in order. The first names a place he has already left, and it
        // must not pull him from 3 back to 1.
        foreach (var stop in new[] { first, second })
        {
            _stage.Swim(Master.NetId, stop.X, stop.Z, 1, 0, run: false);
            _stage.Run(0.2f);
            Assert.Equal(second, Master.NetPosition);
        }
        // A place where he has not stopped is a real call: 3 units take 1.5 of the 2 seconds.
        _stage.Swim(Master.NetId, 6, 0, 1, 0, run: false);
        _stage.Run(2);
        Assert.Equal(6, Master.NetPosition.X, 0.11f);

        // Servers need not answer. Then the same place, named much later, is a call back.
        Mover.StopMove();
        Master.SetNetPosition(new Vector3(9, 0, 0));
        // The stop near 6 is still waiting for its answer. After 20 seconds it no longer counts,
        // so 6 does call him back from 9.
        _stage.Run(20);
        _stage.Swim(Master.NetId, 6, 0, 1, 0, run: false);
        _stage.Run(2);
        Assert.Equal(6, Master.NetPosition.X, 0.11f);
    }

    [Fact]
    public void A_skill_is_locked_then_breakable_then_ready_again()
    {
        AddBuff(Buff, _ => { });
        // Cooldown and delay are in milliseconds: other skills are locked for half a second, and
        // this one cools for two.
        var first = AddSkill(First, (level, skill) => (level.SkillCd, level.Buff, skill.BeforeDelay) = (2000, [Buff], 500));
        AddSkill(Second, (_, skill) => skill.SlotType = ZqSkillSlotType.SkillTwo);
        var fish = Master.CurrentLockTarget = _stage.AddGrown(Small, 4);
        Assert.True(Skills.CastSkill(ZqSkillSlotType.SkillOne));
        var cast = Assert.Single(_stage.Sent<CastSkillReq>());
        // The direction is the whole way to the target, 4 units long, not a unit vector.
        Assert.Equal((First, fish.NetId, 4), (cast.SkillId, cast.TargetId, cast.Direction.X));
        Assert.Equal(Buff, Assert.Single(_stage.Sent<CC_AddBuffReq>()).BuffId);
        Assert.False(Skills.CastSkill(ZqSkillSlotType.SkillTwo));
        _stage.Run(0.6f);
        // The tuple is evaluated from left to right: First is still going after 0.6 seconds, the
        // second cast succeeds, and that very cast stops First.
        Assert.Equal((false, true, true), (first.IsStop, Skills.CastSkill(ZqSkillSlotType.SkillTwo), first.IsStop));
        Assert.Equal((true, false), (Skills.IsCooling(ZqSkillSlotType.SkillOne), Skills.CastSkill(ZqSkillSlotType.SkillOne)));
        // 0.6 + 1.5 = 2.1 seconds, just past the cooldown of 2.
        _stage.Run(1.5f);
        Assert.True(Skills.CastSkill(ZqSkillSlotType.SkillOne));
        // No skill has been added for this slot.
        Assert.False(Skills.CastSkill(ZqSkillSlotType.Ultimate));
    }

    [Theory]
    [InlineData("nothing", true, null)]
    [InlineData("bet", false, NylShoppingType.GoldShop)]
    [InlineData("price", false, NylShoppingType.GoldShop)]
    [InlineData("item", false, NylShoppingType.GemShop)]
    [InlineData("cheap item", true, null)]
    [InlineData("target", false, null)]
    [InlineData("forbidden", false, null)]
    [InlineData("ban", false, null)]
    [InlineData("ban, purifying", true, null)]
    public void A_cast_is_refused_for_what_is_missing(string obstacle, bool can, NylShoppingType? shop)
    {
        using var hints = new Raised(EventTriggerType.GuideRecharge);
        // The player owns 100 gold and 5 gems from the constructor. The bet and the attack ban are
        // tried on a Normel attack, and only a Purify skill gets past the ban on skills.
        var skill = AddSkill(First, (level, row) =>
        {
            row.AttackType = obstacle switch { "bet" or "forbidden" => ZqSkillAttackType.Normel, "ban, purifying" => ZqSkillAttackType.Purify, _ => row.AttackType };
            row.IsTarget = obstacle == "target";
            // The other cases cost exactly the 100 he owns, so having just enough must do. The
            // same goes for the missing item at 5 gems, while 6 are too many.
            level.SkillConsume = obstacle == "price" ? 101 : 100;
            level.ItemConsume = obstacle.EndsWith("item") ? new() { ItemId = 389001, ItemCount = 1, GemConsume = obstacle == "item" ? 6 : 5 } : null!;
        });
        Game.NormelConsume = obstacle == "bet" ? 101 : 100;
        Master.IsForbidAttack = obstacle == "forbidden";
        if (obstacle.StartsWith("ban"))
            Master.AddBanType(ZqEBanType.Skill);
        // No hint gives null, which stands for a refusal or a success without a shop. More than
        // one hint makes SingleOrDefault throw.
        Assert.Equal((can, shop), (Skills.IsCastSkill(skill), (NylShoppingType?)hints.SingleOrDefault()?[0]));
    }

    [Theory]
    [InlineData(ZqSkillSlotType.SkillOne)]
    [InlineData(ZqSkillSlotType.NormalTwo)]
    public void A_slot_casts_the_following_skill_for_a_while(ZqSkillSlotType home)
    {
        AddSkill(Second, (_, skill) => (skill.OutTime, skill.SlotType) = (1000, home));
        // Only the rows of Second stay. The slot has to find the skill through NextSkill of First,
        // whatever slot its own row names.
        Skills.DeleteSkill(Second);
        AddSkill(First, (_, skill) => skill.NextSkill = Second);
        Skills.CastSkill(ZqSkillSlotType.SkillOne);
        Skills.CastSkill(ZqSkillSlotType.SkillOne);
        // Longer than the OutTime of 1000, so the third cast starts the chain again with First.
        _stage.Run(1.1f);
        Skills.CastSkill(ZqSkillSlotType.SkillOne);
        Assert.Equal([First, Second, First], _stage.Sent<CastSkillReq>().Select(cast => cast.SkillId));
    }

    [Fact]
    public void A_monster_casts_the_skill_that_has_heated_up_most_and_leaves_no_timer_to_the_next()
    {
        AddSkill(First, (level, _) => level.SkillCd = 3000);
        AddSkill(Second, (_, skill) => skill.SlotType = ZqSkillSlotType.SkillTwo);
        // A clone under a new UID leaves the row of the ordinary fish as it is. First begins at 10
        // and has no gain of its own, while Second gains 3 at a time and needs four gains to pass
        // it.
        var row = Config_MonsterBasis.ClonedData(Small)!;
        (row.UID, row.Skills) = (385027, new() { SkillBoil = [new() { SkillId = First, InitialBoil = 10 }, new() { SkillId = Second, BoilAdd = 3 }] });
        Put(row);
        var fish = _stage.AddGrown(row.UID);
        var skills = fish.GetCustomComponent<NylSkillMgr>()!;
        skills.UpBoilValue();
        Assert.Equal(First, skills.GetSkill());
        _stage.Run(1);
        Assert.Equal(Second, skills.GetSkill());
        skills.ResetBoilValue();
        Assert.True(skills.CastSkill());
        // This is First, the only one of the two with a cooldown of 3000.
        var used = skills.CurrentSkill!;

        // The fish goes after two of the three seconds of cooldown, with one still to run.
        _stage.Run(2);
        _stage.Say(room => room.Remove(room.Monsters[fish.NetId]));
        skills = Unit(_stage.Add(Record(row.UID)))!.GetCustomComponent<NylSkillMgr>()!;
        Assert.True(skills.CastSkill());
        _stage.Run(2);
        // The second fish has been given the same skill object. A timer left by the first fish
        // would have run out during these two seconds and changed the cooldown, which must still
        // be the full 3000.
        Assert.Equal((used, 3000), (skills.CurrentSkill, used.cd));
    }

    [Fact]
    public void A_refused_cast_points_to_the_shop()
    {
        using var hints = new Raised(EventTriggerType.GuideRecharge);
        // An answer whose Ret is left at 0 is no refusal and gives no hint; only the one with Ret
        // 5 does.
        _stage.Tell(Master.NetId, MsgId.CcCharacterCastSkill, new CastSkillResp());
        _stage.Tell(Master.NetId, MsgId.CcCharacterCastSkill, new CastSkillResp { Ret = 5 });
        Assert.Equal(NylShoppingType.GoldShop, Assert.Single(hints)[0]);
    }

    [Fact]
    public void A_buff_of_the_servers_acts_once_and_is_given_up_by_its_rules()
    {
        AddBuff(Buff, row => row.RemoveRules = new() { UseSkill = true });
        AddSkill(First, (_, _) => { });
        Put(new Config_Magic
        {
            UID = 380025,
            Interval = -1,
            MagicState = ZqMagicState.Function,
            Attribute = new() { AttributeType = ZqMagicAttributeType.Violent, AttributeValue = 50 },
        });
        using var added = new Raised(EventTriggerType.BuffAdd);
        var push = new CC_AddBuffSync { BuffList = { new PbBuffInfo { BuffGuid = 7, BuffId = Buff, MagicList = { new PbBuffMagicInfo { MagicId = 380025 } } } } };
        _stage.Tell(Master.NetId, MsgId.CcAddBuffSync, push);
        // The same BuffGuid comes twice and must count once, both in the events and in the speed:
        // half of the usual speed is added, not the whole.
        _stage.Tell(Master.NetId, MsgId.CcAddBuffSync, push);
        int usual = NylSkillMgr.BaseSpeed;
        Assert.Equal((1, usual + Math.Abs(usual) / 2), (added.Count, Skills.NormalSpeed));

        Skills.CastSkill(ZqSkillSlotType.SkillOne);
        // The cast only asks the servers to remove the buff. It stays in the list, and its effect
        // with it, until their message comes.
        Assert.Equal(7, Assert.Single(_stage.Sent<CC_RemoveBuffReq>()).BuffGuid);
        var buffs = Master.GetCustomComponent<NylBuffMgr>()!;
        Assert.Single(buffs.BuffList);
        // The unknown guid 6 is passed over and must not keep 7 from being removed.
        _stage.Tell(Master.NetId, MsgId.CcRemoveBuffSync, new CC_RemoveBuffSync { BuffGuidList = { 6, 7 } });
        Assert.Equal((0, usual), (buffs.BuffList.Count, Skills.NormalSpeed));
    }

    [Fact]
    public void The_servers_are_asked_to_end_the_buffs_that_somebody_has_brought()
    {
        AddBuff(Buff, _ => { });
        var fish = _stage.AddGrown();
        // Two buffs share an id and differ in guid and in who brought them. The two calls below
        // must together ask for 8 and then 9, once each.
        _stage.Tell(Master.NetId, MsgId.CcAddBuffSync, new CC_AddBuffSync
        {
            BuffList = { new PbBuffInfo { BuffGuid = 8, BuffId = Buff, AddGuid = Master.NetId }, new PbBuffInfo { BuffGuid = 9, BuffId = Buff, AddGuid = fish.NetId } },
        });
        var buffs = Master.GetCustomComponent<NylBuffMgr>()!;
        buffs.RemoveBuff(Buff, null);
        buffs.RemoveBuff(Buff, fish);
        Assert.Equal([8, 9], _stage.Sent<CC_RemoveBuffReq>().Select(sent => sent.BuffGuid));
        // Asking has removed nothing yet, so the list is emptied by hand for the next test.
        buffs.ClearBuff();
    }

    [Fact]
    public void Magic_without_an_end_goes_on_when_its_buff_is_renewed()
    {
        AddBuff(Buff, _ => { });
        Put(new Config_Magic
        {
            UID = 381025,
            Interval = 100,
            Duration = 500,
            MagicState = ZqMagicState.Function,
            Attribute = new() { AttributeType = ZqMagicAttributeType.Violent, AttributeValue = 100 },
        });
        for (int i = 0; i < 2; i++)
        {
            _stage.Tell(Master.NetId, MsgId.CcAddBuffSync,
                new CC_AddBuffSync { BuffList = { new PbBuffInfo { BuffGuid = 7, BuffId = Buff, MagicList = { new PbBuffMagicInfo { MagicId = 381025 } } } } });
        }
        _stage.Run(1);
        int speed = Skills.NormalSpeed;
        // The speed must still grow in the second second, long after the Duration of 500 and
        // although the same buff was sent twice.
        _stage.Run(1);
        Assert.True(Skills.NormalSpeed > speed);
        Master.GetCustomComponent<NylBuffMgr>()!.ClearBuff();
    }

    [Fact]
    public void A_buff_acts_as_often_as_its_row_says()
    {
        AddBuff(Buff, row => row.Probability = 1);
        var (fish, buff) = (_stage.AddGrown(), new NylBuffEmpty());
        int acts = 0;
        // Two rolls in a hundred are expected to act, about 400 of 20,000. The spread is near 20,
        // so the bounds of 300 and 500 leave five times that on either side.
        for (int i = 0; i < 20_000; i++)
        {
            buff.OnInt(Buff, fish, null, fish.GetCustomComponent<NylBuffMgr>()!);
            buff.AddBuff(null);
            acts += buff.Acitve > 0 ? 1 : 0;
        }
        // On the rolls 0 and 1 of 100.
        Assert.InRange(acts, 300, 500);
    }

    [Fact]
    public void A_fish_comes_with_its_buffs_whose_effects_show_once_and_end_with_them()
    {
        // Borrows the model of an existing fish, so that the effect has something to load.
        Put(new Config_Effect { UID = 380016, Path = Config_MonsterBasis.GetData(Small)!.MonsterModle });
        Put(new Config_Expression { UID = 380014, Expression = new() { Effect = new() { PathId = [380016], Slot = ["topSlot"] } } });
        AddBuff(Buff, row => row.Expression = 380014);
        var record = Record(Small);
        record.BuffData.AddRange([new() { BuffGuid = 1, BuffId = Buff }, new() { BuffGuid = 2, BuffId = Buff }]);
        var fish = Unit(_stage.Add(record))!;
        _stage.Run(1);
        // Two buffs share one expression, and the slot must still hold a single copy of its
        // effect.
        Assert.Equal(1, fish.Transform.Find("topSlot")!.ChildCount);
        _stage.Tell(fish.NetId, MsgId.CcRemoveBuffSync, new CC_RemoveBuffSync { BuffGuidList = { 1, 2 } });
        Assert.Equal(0, fish.Transform.Find("topSlot")!.ChildCount);
    }

    [Fact]
    public void A_unit_shows_so_many_covering_expressions_and_shakes_only_its_catchers_picture()
    {
        var row = Config_Expression.ClonedData(1014)!;
        (row.UID, row.Shake, row.Vibrate) = (382014, new() { X = 1 }, new() { VibrateTime = 1 });
        row.Expression = new() { Effect = new() { PathId = [382016], Slot = ["hitslot"] }, Sound = new() { SoundSeting = [new() { PathId = 8004017 }] } };
        Put(row);
        Put(new Config_Effect { UID = 382016, Path = Config_MonsterBasis.GetData(Small)!.MonsterModle });
        var fish = _stage.AddGrown();
        // The count of vibrations belongs to the application, which outlives a test, so only the
        // difference is compared.
        int most = (int)NylGameCommon.GetConstantConfValue(ZqConstantType.ExpressionQueueCapacity), shaken = World.Current.Application.Vibrations;
        // No row has been put for 389014, and Load answers -1.
        Assert.Equal(-1, fish.Expression.Load(389014, default, false, ZqExpressionQueueType.Buff));
        // Loads two more than fit. Only in the last round is the player the catcher, so one
        // vibration is added although the expression is loaded each time.
        for (int i = 0; i < most + 2; i++)
        {
            fish.BeKillTarget = i == most + 1 ? Master : null;
            fish.Expression.Load(row.UID, default, false, ZqExpressionQueueType.Buff);
            _stage.Run(0.1f);
        }
        var slot = fish.Transform.Find("hitslot")!;
        Assert.Equal((most, shaken + 1), (slot.ChildCount, World.Current.Application.Vibrations));
        // The last load was 0.1 seconds ago, so the picture is still pushed aside.
        Assert.NotEqual(0, NylCamController.Instance!.mCam.Viewport.Min.X);

        fish.Expression.UnLoad();
        Assert.Equal(0, slot.ChildCount);
        // Unloading takes the effects away at once but leaves the sounds to play out; two seconds
        // later they are gone too.
        Assert.NotEmpty(fish.Object.GetComponentsBelow<SoundSource>());
        _stage.Run(2);
        Assert.Empty(fish.Object.GetComponentsBelow<SoundSource>());
    }

    /// <summary>A buff of two seconds is added, and again after one.</summary>
    [Theory]
    [InlineData(ZqBuffType.Replace, 0, "1 1 0 0")]
    [InlineData(ZqBuffType.Superposition, 0, "1 1 1 0")]
    [InlineData(ZqBuffType.None, 0, "2 1 0 0")]
    [InlineData(ZqBuffType.None, 1, "1 0 0 0")]
    [InlineData(ZqBuffType.NoBuff, 0, "1 0 0 0")]
    [InlineData(ZqBuffType.RefreshSuperposition, 0, "2 2 0 0")]
    public void Without_servers_buffs_pile_up_by_their_kind(ZqBuffType kind, int most, string countsBySecond)
    {
        var buffs = _stage.AddGrown().GetCustomComponent<NylBuffMgr>()!;
        // Without servers a buff acts at once instead of being asked for; Dispose switches this
        // back.
        Game.NetMgr.StandAlone(true);
        AddBuff(Buff, row => (row.BuffType, row.Duration, row.SuperpositionCount) = (kind, 2000, most));
        buffs.AddBuff(Buff, null);
        Assert.True(Assert.Single(buffs.BuffList).Acitve > 0);
        _stage.Run(1);
        // The first buff has one second left. Replace starts anew and ends at 3 seconds,
        // Superposition adds the times and ends at 4, None keeps two that end at 2 and 3, and
        // RefreshSuperposition lets both end at 3. NoBuff, or None with room for one, refuses the
        // second, and the first ends at 2.
        buffs.AddBuff(Buff, null);
        _stage.Run(0.5f);
        // Each count is read before its second runs, so the four are taken at 1.5, 2.5, 3.5 and
        // 4.5 seconds.
        Assert.Equal(countsBySecond, string.Join(' ', Enumerable.Range(0, 4).Select(_ =>
        {
            int count = buffs.BuffList.Count;
            _stage.Run(1);
            return count;
        })));
    }

    [Fact]
    public void Without_servers_a_full_pile_brings_another_buff_and_a_run_ends_only_the_runners()
    {
        var (fish, other) = (_stage.AddGrown(), _stage.AddGrown());
        Game.NetMgr.StandAlone(true);
        AddBuff(Buff, row => (row.BuffType, row.SuperpositionCount, row.SuperpositionTrigger) = (ZqBuffType.None, 2, OtherBuff));
        AddBuff(OtherBuff, row => row.RemoveRules = new() { Move = true });
        // Two fill the pile, and the third brings OtherBuff in its place.
        foreach (var unit in new[] { fish, other })
            unit.GetCustomComponent<NylBuffMgr>()!.AddBuff([Buff, Buff, Buff], null);
        // Only the fish that swims loses OtherBuff, whose row ends it on a move; the same buff on
        // the other fish stays.
        _stage.Swim(fish.NetId, 0, 10, 1, 0);
        _stage.Run(Frame);
        Assert.Equal([Buff, Buff], fish.GetCustomComponent<NylBuffMgr>()!.BuffList.Select(buff => buff.Id));
        Assert.Equal([Buff, Buff, OtherBuff], other.GetCustomComponent<NylBuffMgr>()!.BuffList.Select(buff => buff.Id));
    }

    [Fact]
    public void A_chain_of_skills_that_leads_back_is_loaded_once()
    {
        // The two skills name each other, so preloading must notice a skill it has already met or
        // it would never end.
        AddSkill(First, (_, skill) => skill.NextSkill = Second);
        AddSkill(Second, (_, skill) => (skill.NextSkill, skill.Expression) = (First, 381014));
        Put(new Config_Expression { UID = 381014, Expression = new() { Effect = new() { PathId = [381016] } } });
        Put(new Config_Effect { UID = 381016, Path = Config_MonsterBasis.GetData(Small)!.MonsterModle });
        Master.GetCustomComponent<NylPreLoadMgr>()!.PreLoadSkill(First);
        _stage.Run(0.5f);
        // The preloaded effect is kept under the scene's root and named after its id. Loading it
        // twice would give two.
        Assert.Single(Game.SceneMgr.SceneRoot!.GetComponentsBelow<Transform>(), kept => kept.Name == "381016");
    }

    NylUnit AddOther()
    {
        // The unit is looked up right after this, so it must exist when Say returns. It may come
        // to rest only later, and tests should not move it before then.
        _stage.Say(room => room.Push(MsgId.CcPshOnPlayerEnterWorld,
            new PlayerEnter { PlayerInfo = new() { Guid = Other, RoleType = 1011, Positon = At(0, 0), AttrInfo = Attributes(1000) } }));
        var other = Unit(Other)!;
        _stage.Client.RunUntil(() => other.isRest);
        return other;
    }

    /// <summary>
    /// Puts both rows and gives the skill to the player's own unit. The change is applied before
    /// the rows are put and the skill is added last, as it is found by its id. Tests about monsters
    /// need only the rows.
    /// </summary>
    static NylSkillEmpty AddSkill(int id, Action<Config_UnitsSkillBasis, Config_UnitsSkill> change)
    {
        var level = new Config_UnitsSkillBasis { UID = id, SkillId = id + 1 };
        var skill = new Config_UnitsSkill { UID = id + 1, SlotType = ZqSkillSlotType.SkillOne, AttackType = ZqSkillAttackType.Single };
        change(level, skill);
        Put(level);
        Put(skill);
        return Skills.AddSkill(id, null)!;
    }

    /// <summary>
    /// Puts the row only; no unit gets the buff by this.
    /// </summary>
    static void AddBuff(int id, Action<Config_Buff> change)
    {
        var row = new Config_Buff { UID = id };
        change(row);
        Put(row);
    }
}

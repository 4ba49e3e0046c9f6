/*
 * Exercises the server's rules of battle by playing captains through raw packets and reading both
 * the answers and the state of the world. A test enters one or more clients, sets the scene
 * through the shared fixture, sends casts, hits, steps or trigger reports, and calls Settle to
 * collect what came back. The clock stands still, so cooling, walking, waves and dice move on only
 * when a test calls Wait. State carries over from one step to the next within a test, which makes
 * the order of the rows in the tables part of what they check.
 */
using Oxnyl.Server;
using Q7GameMessage;
using Xunit;
using static Oxnyl.Tests.Adventure.BattleFixture;

namespace Oxnyl.Tests.Adventure;

public sealed class AdventureRuleTests : IAsyncLifetime
{
    /// <summary>
    /// xUnit builds a new instance of the class for each test case, so each case gets its own
    /// fixture and no wound, wave or purse leaks into the next.
    /// </summary>
    readonly BattleFixture _sea = new();

    public Task InitializeAsync() => Task.CompletedTask;

    public async Task DisposeAsync() => await _sea.DisposeAsync();

    /// <summary>
    /// The rows build on each other. A cast of 0 sends none, so the hit leans on an earlier one:
    /// the Thrust cast for "out of reach" also serves the friend, the hit in reach and the second
    /// enemy. That shows that a refused hit does not use up the cast, while one that counts does.
    /// Whirlpool may strike several enemies, but each of them once.
    /// </summary>
    [Fact]
    public void A_hit_counts_once_for_a_cast_that_is_known_ready_recent_and_in_reach()
    {
        var (client, friend) = (_sea.Enter(Cove), _sea.Enter(Cove));
        var (near, beside, far) = (_sea.AddCrab(client, 1), _sea.AddCrab(client, 2), _sea.AddCrab(client, 12));
        // Life far above any expected blow keeps the crabs standing through the table, so the loss
        // can be read exactly.
        foreach (var crab in (Foe[])[near, beside, far])
            crab.Attributes.Hp = crab.Attributes.MaxHp = 100_000;
        (string What, int Cast, ICombatant Target, int Skill, bool Counts)[] cases =
        [
            ("without a cast", 0, near, Thrust, false),
            ("a follower without the blow before it", 282001, near, 282001, false),
            ("a level that he has not learned", 220401, near, 220401, false),
            ("out of reach", Thrust, far, Thrust, false),
            ("a friend", 0, _sea.HeroOf(friend), Thrust, false),
            ("in reach", 0, near, Thrust, true),
            ("a second enemy with the same thrust", 0, beside, Thrust, false),
            ("while it cools", Thrust, beside, Thrust, false),
            ("its follower at once", 281001, beside, 281001, false),
            ("an area", Whirlpool, near, Whirlpool, true),
            ("the next in that area", 0, beside, Whirlpool, true),
            ("the same again", 0, beside, Whirlpool, false),
            ("with a cure", Balm, near, Balm, false),
        ];
        foreach (var (what, cast, target, skill, counts) in cases)
        {
            int before = target.Attributes.Hp;
            if (cast > 0)
                Cast(client, cast);
            Hit(client, target, skill);
            int told = client.Settle().All<MakeDamageResp>(MsgId.CcRecvDamage).Sum(blow => blow.Damage);
            // The life lost must equal the damage told. The packet claims 1,000,000, yet the blow
            // must land between 30 and 200, so the server has to reckon it for itself.
            Assert.True(before - target.Attributes.Hp == told && (counts ? told is > 30 and < 200 : told == 0), $"{what}: {told}");
        }

        // A cast goes stale: the crab stands in reach, but the hit comes two seconds after the
        // cast and must cost it nothing.
        Cast(client, Harpoon);
        client.Settle();
        _sea.Wait(2);
        int life = near.Attributes.Hp;
        Hit(client, near, Harpoon);
        client.Settle();
        Assert.Equal(life, near.Attributes.Hp);
    }

    /// <summary>
    /// Here x and z are the way from the captain to the crab, and heading 0 looks along z, 90 along
    /// x. For Breaker, (1.5, 4) lies about 69 degrees off heading 90 and is hit, while (-1, 4) lies
    /// about 104 degrees off and is not. Heading 350 with (0.5, 4) checks the turn past 360, as the
    /// two are only some 17 degrees apart. Lance reaches 7 ahead and 2 aside, but not 4 aside.
    /// Whirlpool hits behind him too.
    /// </summary>
    [Theory]
    [InlineData(Breaker, 90, 4, 0, true)]
    [InlineData(Breaker, 90, 1.5f, 4, true)]
    [InlineData(Breaker, 90, -1, 4, false)]
    [InlineData(Breaker, 90, -4, 0, false)]
    [InlineData(Breaker, 350, 0.5f, 4, true)]
    [InlineData(Lance, 90, 7, 2, true)]
    [InlineData(Lance, 90, 5, 4, false)]
    [InlineData(Lance, 270, 5, 0, false)]
    [InlineData(Whirlpool, 90, -4, 0, true)]
    public void A_fan_or_a_line_hits_only_where_the_captain_looked(int skill, float heading, float x, float z, bool counts)
    {
        var client = _sea.Enter(Cove);
        var hero = _sea.HeroOf(client);
        hero.Learn(Lance, Oxnyl.Client.ZqSkillBtnType.ArenaA);
        // The crab stays at z 0 and the captain is moved by -z instead, which gives the same
        // offset.
        _sea.Put(client, 20, -z);
        var crab = _sea.AddCrab(client, 20 + x);

        Look(heading);
        Cast(client, skill);
        // He turns his back between cast and hit, so the rows hold only if the heading at the
        // moment of the cast decides.
        Look(heading + 180);
        Hit(client, crab, skill);
        client.Settle();
        Assert.Equal(counts, crab.Attributes.Hp < crab.Attributes.MaxHp);

        void Look(float to) => client.Call(MsgId.CcUpdateVolatileData, new CC_UpdatePostionSync { Postion = new Vector3(20, 0, -z), Dir = to });
    }

    [Fact]
    public void A_player_is_told_once_that_his_strength_has_changed()
    {
        var client = _sea.Enter(Cove);
        // The level is set behind the server's back and no packet follows, so the push can only
        // come from the passing of time. The expected message compares by value: level 3 gives
        // 300.
        _sea.HeroOf(client).Role.Level = 3;
        _sea.Wait(1);
        Assert.Equal(new() { Value = 300, LevelValue = 300, ShowChange = true }, client.Settle().One<CC_PlayerFightValueSync>(MsgId.CcPlayerFightValue));
    }

    /// <summary>
    /// The casts fall at 0, 0.1, 0.2, 0.5, 1.5, 1.5, 2.0 and 2.5 seconds. The third blow is refused
    /// 0.1 seconds after the second but taken 0.4 after it. The second is refused at 1.5 because no
    /// Thrust precedes it, and at 2.5 because it cannot follow itself.
    /// </summary>
    [Fact]
    public void A_combo_keeps_its_order_and_its_pace_however_it_comes_in()
    {
        const int second = 281001, third = 282001;
        var client = _sea.Enter(Cove);
        (double After, int Skill, bool Counts)[] casts =
        [
            (0, Thrust, true), (0.1, second, true), (0.1, third, false), (0.3, third, true), (1, second, false), (0, Thrust, true), (0.5, second, true),
            (0.5, second, false),
        ];
        // Assert.All goes on after a failing row, so one wrong answer can drag later rows along;
        // look at the first failure.
        Assert.All(casts, cast =>
        {
            _sea.Wait(cast.After);
            // A direction that is not a number must not be passed on: the cast is still answered,
            // but with no direction in it.
            client.Call(MsgId.CcCharacterCastSkill, new CastSkillReq { SkillId = cast.Skill, Direction = new Vector3(float.NaN, 0, 0) });
            var told = client.Settle().All<CastSkillResp>(MsgId.CcCharacterCastSkill);
            Assert.Equal(cast.Counts ? 1 : 0, told.Count);
            Assert.All(told, shown => Assert.Null(shown.Direction));
        });
    }

    [Fact]
    public void A_captain_gets_nowhere_faster_than_he_walks_and_his_report_of_a_trigger_waits_for_him()
    {
        var client = _sea.Enter(Cove);
        var hero = _sea.HeroOf(client);
        // The report is sent once, before he sets out, and never again. The foes at the end can
        // therefore only come from this report, kept until he arrives.
        client.Ask(MsgId.CcTriggerOff, new CellTriggerOffReq { TriggerId = 280101 });
        client.Settle();
        _sea.Wait(10);
        Assert.Empty(hero.Battle.Foes);
        for (int i = 0; i < 5; i++)
            Walk(client, 30);
        client.Settle();
        // Five reports of x 30 with no time between them gain him one short stretch, not five and
        // not the whole way. The rest is walked as the clock moves.
        Assert.InRange(hero.Place.X, 5, 7);
        _sea.Wait(2);
        Assert.InRange(hero.Place.X, 15, 20);
        _sea.Wait(3);
        Assert.Equal((30, 4), (hero.Place.X, hero.Battle.Foes.Count));
    }

    [Fact]
    public void A_wave_comes_and_ends_without_a_monster_that_has_no_row()
    {
        // Row 77 does not exist. The wave of this trigger otherwise brings four monsters, so three
        // must come, and felling those three must be enough to move the wave index on to 1.
        _sea.World.Tables.TriggerActions.OfType<Oxnyl.Client.ZqCreateMonsterTrigger>().First(spawn => spawn.DataIndex == 280101).MonsterId = 77;
        var client = _sea.Enter(Cove);
        var hero = _sea.HeroOf(client);
        _sea.Put(client, 10);
        client.Ask(MsgId.CcTriggerOff, new CellTriggerOffReq { TriggerId = 280101 });
        client.Settle();
        _sea.Wait(1);
        Assert.Equal(3, hero.Battle.Foes.Count);
        _sea.Fell(hero, hero.Battle, hero.Battle.Foes);
        client.Ask(MsgId.CcBattleWaveSync, new NoneReq());
        Assert.Equal(1, client.Settle().One<CC_BattleWaveSync>(MsgId.CcBattleWaveSync).WaveIndex);
    }

    /// <summary>
    /// Each cure gives 400, whatever the packet claims. The first round uses up the one item and
    /// leaves the 3 gems, the second costs 2 gems, and the third finds only 1 and changes nothing.
    /// </summary>
    [Fact]
    public void Balm_takes_an_item_before_gems_and_cures_once()
    {
        var client = _sea.Enter(Cove);
        var hero = _sea.HeroOf(client);
        (hero.Attributes.Hp, hero.Role.Gems) = (10, 3);
        _sea.World.Belongings.Give(hero.Role, new Goods(280001, 1));
        foreach (var (life, gems, errors) in (List<(int, long, int[])>)[(410, 3, []), (810, 1, []), (810, 1, [(int)GameError.NotEnoughGems])])
        {
            // One cast is followed by two reports of treatment, and only one may cure. In the last
            // round the refused cast must bring a single error, so the two reports after it add
            // none.
            Cast(client, Balm);
            for (int i = 0; i < 2; i++)
                client.Call(MsgId.CcMakeTreatment, new CC_MakeTreatmentReq { Receiver = client.RoleGuid, SkillId = Balm, TreatValue = 5000 });
            Assert.Equal(errors, client.Settle().Errors);
            Assert.Equal((life, gems), (hero.Attributes.Hp, hero.Role.Gems));
            _sea.Wait(10);
        }
    }

    [Fact]
    public void A_monster_hunts_a_captain_down_and_he_gets_up_at_the_price_of_his_choice()
    {
        var client = _sea.Enter(Cove);
        var hero = _sea.HeroOf(client);
        Assert.Equal((int)BattleError.NotFallen, Revive(2));
        _sea.Put(client, 20);
        var crab = _sea.AddCrab(client, 30);
        client.Settle();
        // With one point of life left, a single blow fells him and the order of behaviours stays
        // short: find, approach, stop, strike, look again, go home.
        hero.Attributes.Hp = 1;
        _sea.Wait(10);
        Assert.Equal(
            [BhvID.BhvFindEnemy, BhvID.BhvGoToEnemy, BhvID.BhvStop, BhvID.BhvUseSkillWait, BhvID.BhvFindEnemy, BhvID.BhvGoBornLocation, BhvID.BhvStop],
            client.Settle().All<MonsterAIBehavior>(MsgId.CcMonsterAibehavior).Select(step => (BhvID)step.BehaviorId));
        Assert.InRange(crab.Place.X, 29, 31);

        Walk(client, 40);
        hero.Role.Gems = 4;
        // The step to x 40 was sent while he lay fallen and must be ignored, as the rise at x 20
        // shows below. Way 77 is unknown, and way 1 costs 5 gems, one more than he has.
        Assert.Equal([(int)GameError.NotAllowed, (int)GameError.NotEnoughGems], [Revive(77), Revive(1)]);
        hero.Role.Gems = 5;
        // Tuple members are evaluated from left to right, so Revive runs before life, gems and
        // place are read. Way 1 raises him where he fell, with 1000 life.
        Assert.Equal((0, 1000, 0L, 20f), (Revive(1), hero.Attributes.Hp, hero.Role.Gems, hero.Place.X));
        _sea.Fell(crab, hero.Battle, hero);
        // Way 2 asks for no gems, of which he has none left, but gives only 500 life and sends him
        // back to x 0.
        Assert.Equal((0, 500, 0f), (Revive(2), hero.Attributes.Hp, hero.Place.X));
        // Life in battle is kept apart from that of the role, which stays whole.
        Assert.Equal(1000, hero.Role.Attributes.Hp);

        int Revive(int way)
        {
            client.Call(MsgId.CcReliveReq, new CC_ClientReliveReq { ReliveId = way });
            return client.Settle().One<NoneResp>(MsgId.CcReliveReq).Ret;
        }
    }

    [Fact]
    public void Waves_come_in_their_order_and_the_last_ends_with_dice_reward_and_record()
    {
        var (client, friend) = (_sea.Enter(Cove), _sea.Enter(Cove));
        var (hero, other) = (_sea.HeroOf(client), _sea.HeroOf(friend));
        List<Deed> deeds = [];
        // Only the deeds of the first captain are gathered, and the handler must be in place
        // before the first wave to count each kill.
        _sea.World.Done += (role, deed) => deeds.AddRange(role == hero.Role ? [deed] : []);
        // The second wave will not come before the first, the first comes once, and the second
        // still waits while the first is standing.
        Assert.Equal([0, 4, 0, 0], [Fire(280102, 60), Fire(280101, 10), Fire(280101, 10), Fire(280102, 60)]);
        _sea.Fell(hero, hero.Battle, hero.Battle.Foes);
        Assert.Equal(4, Fire(280102, 30));
        _sea.Fell(hero, hero.Battle, hero.Battle.Foes);

        // The friend struck nobody and yet is told of drops. He is too far away at first; once he
        // stands on the drop, two requests give him the item once.
        var drop = friend.Settle().All<CC_DropItemSync>(MsgId.CcDropItemSync).Last().DropItem;
        friend.Call(MsgId.CcPickDropItem, new CC_PickDropItemReq { ItemGuid = drop.Guid });
        Assert.Equal([(int)BattleError.TooFar], friend.Settle().Errors);
        _sea.Put(friend, drop.FinalPos.X, drop.FinalPos.Z);
        for (int i = 0; i < 2; i++)
            friend.Call(MsgId.CcPickDropItem, new CC_PickDropItemReq { ItemGuid = drop.Guid });
        friend.Settle();
        Assert.Equal([new Goods(drop.ItemId, drop.ItemCount)], other.Won);

        Assert.Equal(3, Fire(280103, 52));
        _sea.Fell(hero, hero.Battle, hero.Battle.Foes);
        // A drop that both may pick is the one to be diced for. The second throw must go
        // unanswered, and ten seconds later the battle must still be open for the friend's.
        var treasure = client.Settle().All<CC_DropItemSync>(MsgId.CcDropItemSync).Single(push => push.DropItem.CanPickGuids.Count == 2).DropItem;
        for (int i = 0; i < 2; i++)
            client.Call(MsgId.CcDiceForDropItem, new CC_DiceForDropItemReq { ItemGuid = treasure.Guid });
        var thrown = client.Settle().One<CC_DiceForDropItemSync>(MsgId.CcDiceForDropItemSync);
        Assert.NotEqual(hero.Battle, _sea.HeroOf(_sea.Enter(Cove)).Battle);
        _sea.Wait(10);
        Assert.Empty(client.Settle().All<CB_RoomBattleEndResultSync>(MsgId.CbRoomBattleEndResultSync));

        // The one who does not throw has it done for him.
        _sea.Wait(10);
        client.Ask(MsgId.CbGetBattleCompletdRecord, new NoneReq());
        var heard = client.Settle();
        // The treasure must be in the income of whoever threw higher.
        var best = new[] { thrown, heard.One<CC_DiceForDropItemSync>(MsgId.CcDiceForDropItemSync) }.MaxBy(dice => dice.DiceNum)!;
        var mates = heard.One<CB_RoomBattleEndResultSync>(MsgId.CbRoomBattleEndResultSync).TeamMates;
        Assert.Equal(best.RoleGuid, mates.Single(mate => mate.ItemIncome.Any(item => item.ItemId == treasure.ItemId)).Guid);
        Assert.All(mates, mate => Assert.Equal(_sea.World.Options.FirstGold + mate.GoldIncome, _sea.World.Roles.Find(mate.Guid)!.Gold));
        Assert.All(mates, mate => Assert.True(mate.GoldIncome >= 800));
        Assert.Equal(2, heard.One<BC_BattleCompleteRecordSync>(MsgId.CbGetBattleCompletdRecord).FastestFinishData.Single().Members.Count);
        // The three waves brought 4, 4 and 3 monsters, which makes 11.
        Assert.Equal(11, deeds.Count(deed => deed.Kind == DeedKind.Kill));
        Assert.Single(deeds, new Deed(DeedKind.Finish, 1, Cove));

        // Returns how many foes the report added. The wait gives the wave time to appear, and the
        // Settle before it leaves later pushes for the caller to read.
        int Fire(int trigger, float x)
        {
            int before = hero.Battle.Foes.Count;
            _sea.Put(client, x);
            client.Ask(MsgId.CcTriggerOff, new CellTriggerOffReq { TriggerId = trigger });
            client.Settle();
            _sea.Wait(2);
            return hero.Battle.Foes.Count - before;
        }
    }
}

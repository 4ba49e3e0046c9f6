/*
 * Measures what shots bring back and checks how catches are told to the players. The tests sit
 * clients at a table of a FishingFixture, add fish at known places, and compare the packets heard
 * after a catch with the role's state on the server. Long measurements call the shooting directly,
 * without packets. Other tests work out from the tables what bets are worth on average, or move
 * the clock by days to see daily limits begin anew.
 */
using Oxnyl.Client;
using Oxnyl.Server;
using Oxnyl.Tests.Server;
using Q7GameMessage;
using Xunit;
using Xunit.Abstractions;
using static Oxnyl.Tests.Fishing.FishingFixture;

namespace Oxnyl.Tests.Fishing;

/// <summary>What the tables pay, and in which order they tell it.</summary>
public sealed class FishingRewardTests(ITestOutputHelper output)
{
    const int Eel = 397027, Jelly = 398027, Koi = 399027, Leviathan = 8027;

    /// <summary>At the best exchange.</summary>
    const int EnvelopeGold = 120;

    /// <summary>Nobody listens at this table, or a hundred thousand shots would take minutes to tell.</summary>
    [Theory]
    [InlineData(1010, 1, 0)]
    [InlineData(2010, 3, 0)]
    [InlineData(3010, 4, 0)]
    [InlineData(4010, 8, 0)]
    [InlineData(5010, 6, 0)]
    [InlineData(1010, 1, Jelly)]
    [InlineData(1010, 1, Koi)]
    public async Task Every_gun_brings_back_the_same_share(int gun, int mostHits, int onlyAt)
    {
        const int Shots = 100_000;
        await using var sea = new FishingFixture();
        // Seeded with the gun, so that a case aims the same way in each run.
        var (world, client, aim) = (sea.World, sea.Enter(), new Random(gun));
        var (shooting, rooms) = (world.Feature<Shooting>(), world.Feature<FishingRooms>());
        // The table opens for a player who never arrives.
        client.Call(MsgId.CbChangeScene, new CB_ClientChangeSceneReq { SceneId = Reef });
        client.Settle();
        long won = 0, envelopes = 0;
        // Each koi counts as one envelope here, since envelopes are not part of the gold that a
        // catch reports.
        shooting.Caught += caught => (won, envelopes) = (won + caught.Gold, envelopes + (caught.Fish.Species.Row.UID == Koi ? 1 : 0));
        lock (world.Sync)
        {
            // Seats the player directly, as he never reports that he has loaded. The lock is held
            // for the whole run because the features are called without packets.
            var table = rooms.All.Single();
            var seat = rooms.Sit(world.Roles.Inhabitants[0], table, 0);
            (seat.Role.Gold, seat.Angler.Gun) = (10L * Shots, world.Tables.Row<Config_FishGun>(gun));
            for (int shot = 0; shot < Shots; shot++)
            {
                // Five shots to a second of the world's time, so that the pond moves on and
                // refills between them.
                if (shot % 5 == 0)
                    world.Hurry(TimeSpan.FromSeconds(1), step: TimeSpan.FromSeconds(1));
                Assert.True(shooting.Fire(seat, new CastSkillReq()));
                // A shot hits once up to mostHits times: with 3, Next gives 0 to 2 and the loop
                // runs 1 to 3 times.
                for (int hits = aim.Next(mostHits) + 1; hits > 0; hits--)
                    shooting.Hit(seat, Target(table));
            }
            // The gold at the start, 10 for each of 100,000 shots, is used up to the last coin.
            // What the role holds now can only be winnings, and must agree with what Caught
            // reported.
            Assert.Equal(won, seat.Role.Gold);
        }
        double share = (won + envelopes * EnvelopeGold) / (10.0 * Shots);
        output.WriteLine($"gun {gun}{(onlyAt > 0 ? $", at {onlyAt} only" : "")}: {share:F3} over {Shots} shots");
        // Four times the spread of chance, which grows with the worth of what is shot at.
        double spread = onlyAt > 0 ? 0.08 : 0.04;
        // Accepts 0.91 to 0.99 for the whole pond, and 0.87 to 1.03 when a single kind is shot at.
        Assert.InRange(share, 0.95 - spread, 0.95 + spread);

        Fish Target(FishingTable table) => onlyAt == 0
            ? table.Pond.Fish[aim.Next(table.Pond.Fish.Count)]
            : table.Pond.Fish.FirstOrDefault(fish => fish.Species.Row.UID == onlyAt && Pond.Shows(fish.Place))
                ?? table.Pond.Add(Species.Of(onlyAt, 0, world.Tables), new Course(Pond.Middle, 90), 0.2f);
    }

    [Theory]
    [InlineData(Eel, 2)]
    [InlineData(Jelly, 3)]
    public async Task A_chain_is_told_while_its_fish_are_still_there(int kind, int deadKind)
    {
        await using var sea = new FishingFixture();
        var client = sea.Sit();
        // Two fish test the limits of the chain: the large one lies as near as the one that is
        // taken but is of another kind, and the far one is of the same kind but 8 away.
        var (master, near, large, far) = (sea.Add(client, kind), sea.Add(client, x: 0.1f), sea.Add(client, 7027, 0.1f), sea.Add(client, x: 8));
        // Catch gives the role a million before it shoots, and its bullets cost nothing, so this
        // is the gold just before the winnings.
        long gold = sea.RoleOf(client).Gold + 1_000_000;
        client.Settle();
        var heard = sea.Catch(client, master);

        var chain = heard.One<CC_MonsterDeadAffectSync>(MsgId.CcMonsterDeadAffectSync);
        var taken = chain.AffectedMonsters.ToDictionary(item => item.AffectedGuid, item => item.AffectedGold);
        Assert.Equal((deadKind, master.Guid, client.RoleGuid, 20), (chain.DeadKind, chain.MasterGuid, chain.KillerGuid, taken[near.Guid]));
        Assert.False(taken.ContainsKey(large.Guid) || taken.ContainsKey(far.Guid));
        // The master fish itself pays 100, and each fish of the chain adds its own gold.
        Assert.Equal(gold + 100 + taken.Values.Sum(), sea.RoleOf(client).Gold);
        // The chain must be told before the master's death, while clients still know the fish.
        // Attribute messages are kept only if they are the master's, since other entities may send
        // them too.
        Assert.Equal([MsgId.CcGambleDataSync, MsgId.CcMonsterDeadAffectSync, MsgId.CcCharacterAttrSync, MsgId.CcMonsterDeadSync], heard
            .Where(message => message.Id is MsgId.CcGambleDataSync or MsgId.CcMonsterDeadAffectSync or MsgId.CcMonsterDeadSync
                || message.EntityId == master.Guid)
            .Select(message => message.Id));
        sea.Wait(5);
        // The fish of the chain leave later than the master, in the order in which the chain named
        // them. Any other leave in these five seconds would fail the test.
        Assert.Equal(taken.Keys, client.Settle().All<CharacterLeave>(MsgId.CcPshOnPlayerLeaveWorld).Select(leave => leave.Guid));
    }

    [Fact]
    public async Task A_boss_pays_by_its_room_shares_out_the_pool_and_leaves_goods()
    {
        await using var sea = new FishingFixture();
        var (client, other) = (sea.Sit(Canyon), sea.Sit(Canyon));
        client.Call(MsgId.CcGambleSetMultiple, new CC_GambleSetMultipleReq { Mutiple = 500 });
        Shoot(client);
        client.Call(MsgId.CcQueryGoldPoolInfo, new CC_QueryGoldPoolInfoReq { PoolId = 1 });
        // The one shot with a bet of 500 shows in the pool as the 5 above 50,000.
        Assert.Equal(50_005, client.Settle().One<CC_QueryGoldPoolInfoResp>(MsgId.CcQueryGoldPoolInfo).BonusPoolData.Single().PoolValue);

        var (role, boss) = (sea.RoleOf(client), sea.Add(client, Leviathan));
        var (gold, gems) = (role.Gold + 1_000_000, role.Gems);
        var heard = sea.Catch(client, boss);
        var state = heard.One<CC_GambleDataSync>(MsgId.CcGambleDataSync);
        Assert.Equal((150, 500), (boss.Species.Least, boss.Species.Most));
        // A tenth of 50,005 is 5,000.5, paid out as 5,000, which leaves 45,005. The bullets that
        // Catch loads add nothing to the pool, or this number would be higher.
        Assert.Equal(new BonusPoolDataItem { PoolId = 1, PoolValue = 45_005, DivideValue = 5_000, DivideSumToday = 5_000 }, state.BonusPooData.Single());
        // Two checks in one: the share of the pool comes on top of WinGold, and the gold told to
        // the client is the gold that the role has.
        Assert.Equal((gold + state.WinGold + 5_000, role.Gold), (role.Gold, state.GambleGold));
        var drops = heard.All<CC_DropItemSync>(MsgId.CcDropItemSync).ConvertAll(sync => sync.DropItem);
        Assert.All(drops, drop => Assert.Equal(boss.Guid, drop.SrcGuid));
        Assert.Equal(role.Gems - gems, drops.Single(drop => drop.ItemId == 2001).ItemCount);

        // Type 1 lists the asker's own shares and type 0 those of others too, so the second player
        // finds the record only with type 0.
        foreach (var (asker, type, count) in new[] { (client, 1, 1), (other, 1, 0), (other, 0, 1) })
        {
            asker.Call(MsgId.CcFetchPoolDivideUpRecords, new CC_FetchPoolDivideUpRecordsReq { Type = type, Count = 20 });
            var records = asker.Settle().One<CC_FetchPoolDivideUpRecordsResp>(MsgId.CcFetchPoolDivideUpRecords).Records;
            Assert.Equal(Enumerable.Repeat((role.Name, 5_000L, "10%"), count),
                records.Select(record => (record.NickName, record.DivideValue, record.DivideRate)));
        }
    }

    [Fact]
    public async Task A_mission_and_a_koi_bring_envelopes()
    {
        await using var sea = new FishingFixture();
        // The ids are gathered into a list first, because Set writes to the table that the query
        // walks.
        foreach (int id in sea.World.Tables.Rows<Config_CouponObtainMission>().Select(row => row.UID).ToList())
            sea.World.Tables.Set(new Config_CouponObtainMission { UID = id, MissionType = CouponObtainMissionType.Kill, MissionGoal = 2, Weight = 1 });
        var client = sea.Sit();
        // The query is lazy: each fish is added and caught when the assert reaches it. Walking it
        // a second time would catch three more.
        var states = new[] { Clownfish, Clownfish, Koi }
            .Select(kind => sea.Catch(client, sea.Add(client, kind)).One<CC_GambleDataSync>(MsgId.CcGambleDataSync));
        // The second kill reaches the goal of 2, so progress returns to 0 and three envelopes
        // come. The koi is the first kill of the next mission and brings one envelope itself.
        Assert.Equal([(1, 0), (0, 3), (1, 4)], states.Select(state => (state.CouponMissionProgress, state.Coupon)));
    }

    [Fact]
    public async Task Missions_and_drops_run_out_until_the_next_day()
    {
        await using var sea = new FishingFixture();
        foreach (int id in sea.World.Tables.Rows<Config_CouponObtainMission>().Select(row => row.UID).ToList())
            sea.World.Tables.Set(new Config_CouponObtainMission { UID = id, MissionType = CouponObtainMissionType.Kill, MissionGoal = 1, Weight = 1 });
        var client = sea.Sit();
        int gems = sea.World.Tables.Row<Config_DropUnit>(3)!.PersonalDropMax;
        foreach (int day in (int[])[1, 2])
        {
            Shoot(client);
            // Two catches more than the limit show that the gems really stop. CountBy counts the
            // messages for an item, not how many pieces each holds.
            var drops = Enumerable.Range(0, gems + 2).SelectMany(_ => CatchBoss().All<CC_DropItemSync>(MsgId.CcDropItemSync)).CountBy(drop => drop.DropItem.ItemId)
                .ToDictionary();
            Assert.Equal((gems, Spoils.MissionsADay), (drops[2001], drops[3001]));
            sea.World.Hurry(TimeSpan.FromDays(1), step: TimeSpan.FromDays(1));
        }

        Heard CatchBoss() => sea.Catch(client, sea.Add(client, Leviathan, pays: 1));
    }

    /// <summary>What grows with the bets has no daily end. Prizes count as the gold for which they, or the charms that their gems buy, can be sold.</summary>
    [Fact]
    public async Task All_that_bets_bring_back_is_less_than_they_cost()
    {
        await using var sea = new FishingFixture();
        var tables = sea.World.Tables;
        // Envelopes for one unit of energy, at the best row. Lots of weight 1 with 2 pieces and
        // weight 3 with 6 give (2 + 18) / 4 = 5 on average; at a consumption of 1,000 that is
        // 0.005.
        double energy = tables.Rows<Config_ObtainEnvelope>()
            .Max(row => row.DropItemList.DropItem.Sum(lot => lot.Weight * lot.Count) / (double)row.DropItemList.DropItem.Sum(lot => lot.Weight) / row.Consumption);
        // A gem is worth the best sale price that it can buy.
        double gem = tables.Rows<Config_Store>().Where(offer => offer.PrimeCashType == ZqCfgCashType.GambleGem)
            .Max(offer => Sale(offer.UIDProp) / offer.PrimePrice);

        Assert.Equal(EnvelopeGold, sea.World.Feature<Spoils>().EnvelopeWorth);
        // Energy can be added to shares of the bet because a bet of 10 gives 10 energy.
        Assert.InRange(Shooting.Payback + (double)BonusPools.SavedOfBet + energy * EnvelopeGold, 0.95, 0.985);
        // The average prize must not be worth more than the discounted price. With 1,000 gold, 2
        // envelopes and a DiscountValue of 80, the bound is 1,240 * 0.8 = 992.
        Assert.All(tables.Rows<Config_DrawReward>().Where(dip => dip.DiscountValue > 0), dip => Assert.InRange(
            dip.Member.Unit.Sum(prize => prize.Weight * prize.ItemNum * Worth(prize.ItemId)) / dip.Member.Unit.Sum(prize => prize.Weight),
            0, (dip.SingleGoldPrice + dip.SingleEnvelopePrice * EnvelopeGold) * dip.DiscountValue / 100.0));

        // An item that is missing from the table or cannot be recycled counts as worthless.
        double Sale(int item) => tables.Row<Config_Props>(item) is { CanBeRecycle: true } row ? row.SalePrice : 0;

        double Worth(int item) => item switch { 1001 => 1, 2001 => gem, 3001 => EnvelopeGold, _ => Sale(item) };
    }

    [Fact]
    public async Task Energy_and_free_automatic_fire_begin_anew_each_day()
    {
        await using var sea = new FishingFixture();
        var client = sea.Sit();
        Shoot(client);
        client.Call(MsgId.CcSwitchFreeAutoAttack, new CC_SwitchFreeAutoAttackReq { OnOff = 1 });
        client.Settle();
        // The day has 1,800 free seconds, of which 10 minutes use 600. Another 21 minutes use up
        // the rest, which also switches the fire off. The next day brings the seconds back but
        // leaves it off, and the energy is gone.
        Assert.Equal((true, 1200, 10), After(TimeSpan.FromMinutes(10)));
        Assert.Equal((false, 0, 10), After(TimeSpan.FromMinutes(21)));
        Assert.Equal((false, 1800, 0), After(TimeSpan.FromDays(1)));

        (bool, int, long) After(TimeSpan time)
        {
            sea.World.Hurry(time, step: time);
            client.Call(MsgId.CcQueryFreeAutoAttack, new CC_QueryFreeAutoAttackReq());
            var reply = client.Settle().All<CC_QueryFreeAutoAttackResp>(MsgId.CcQueryFreeAutoAttack)[^1];
            return (reply.FreeInUse, reply.LeftFreeTime, sea.SeatOf(client).Angler.Energy);
        }
    }

    /// <summary>
    /// Asking for more than the bag holds sells nothing at all, not the part that is there. A
    /// negative count and an item that is no arrow target are turned down in the same way.
    /// </summary>
    [Theory]
    [InlineData(204001, 2, 2)]
    [InlineData(204001, 99, 0)]
    [InlineData(204001, -1, 0)]
    [InlineData(202001, 1, 0)]
    public async Task Arrows_pay_for_the_items_that_are_shot(int item, int count, int shot)
    {
        await using var sea = new FishingFixture();
        var client = sea.Enter();
        var (role, bag) = (sea.RoleOf(client), sea.World.Feature<BagFeature>());
        sea.World.Belongings.Give(role, new Goods(204001, 3));
        // Gold and gems are added up, so the check holds whichever of the two the item pays in.
        var (items, money) = (bag.CountOf(role, item), role.Gold + role.Gems);
        client.Call(MsgId.CcPlayerShootArrow, new CC_PlayerShootArrowReq { ItemId = item, ItemCount = count });
        var reply = client.Settle().One<CC_PlayerShootArrowResp>(MsgId.CcPlayerShootArrow);
        Assert.Equal((shot, shot > 0), (reply.ItemCount, reply.CurrencyValue > 0));
        Assert.Equal((items - shot, money + reply.CurrencyValue), (bag.CountOf(role, item), role.Gold + role.Gems));
    }
}

/*
 * Checks the server's rules for bets, shots and hits by sending it raw messages, with no game
 * client in between. A test makes a FishingFixture, seats clients with Sit, sends with Call, Shoot
 * and Hit, and lets time pass with Wait. Settle hands over what a client has heard, which is
 * compared with the gold, gems and events on the server's side. Time has to pass between shots,
 * since the server limits how fast a gun fires. A hit catches only by chance, so tests repeat it
 * and check bounds, or a price that holds for each catch.
 */
using Oxnyl.Server;
using Oxnyl.Tests.Server;
using Q7GameMessage;
using Xunit;
using static Oxnyl.Tests.Fishing.FishingFixture;

namespace Oxnyl.Tests.Fishing;

/// <summary>Bets, shots and hits, honest ones and others.</summary>
public sealed class FishingShotTests
{
    /// <summary>
    /// Lock and Frenzy are given to Shoot in place of the ordinary shot; FrenzyShell is the bag
    /// item that a frenzy uses up.
    /// </summary>
    const int Lock = 2001, Frenzy = 3001, FrenzyShell = 202001;

    [Fact]
    public async Task Gold_is_start_less_bets_plus_wins_and_all_at_the_table_see_it()
    {
        await using var sea = new FishingFixture();
        var (shooter, other) = (sea.Sit(), sea.Sit());
        var role = sea.RoleOf(shooter);
        List<Deed> deeds = [];
        sea.World.Done += (_, deed) => deeds.Add(deed);
        // A bet of 50, doubled, makes each shot cost 100, so the thirty shots below cost 3000.
        shooter.Call(MsgId.CcGambleSetMultiple, new CC_GambleSetMultipleReq { Mutiple = 50 });
        shooter.Call(MsgId.CcPlayerSwitchDoubleMode, new CC_PlayerSwitchDoubleModeReq { DoubleOn = true });
        long start = role.Gold;
        Heard own = [];
        for (int i = 0; i < 30; i++)
        {
            sea.Wait(0.2);
            Shoot(shooter);
            Hit(shooter, sea.Add(shooter));
            own.AddRange(shooter.Settle());
        }
        // The other client settles only here, so this holds the whole run as seen by someone who
        // did not shoot.
        var seen = other.Settle();
        var wins = seen.All<CC_GambleDataSync>(MsgId.CcGambleDataSync).FindAll(state => state.WinGold > 0);
        // About half of thirty hits catch, so 15 are expected; the wide bounds leave room for
        // chance.
        Assert.InRange(wins.Count, 6, 24);
        Assert.All(wins, win => Assert.Equal((200, 50, 100), (win.WinGold, win.Multiple, win.Cannon)));
        // With 15 wins the player would end where he began: 3000 paid, 15 × 200 won.
        Assert.Equal(start - 3000 + 200 * wins.Count, role.Gold);
        Assert.Equal(role.Gold, own.All<CC_SyncCurrency>(MsgId.CcCurrencySync).Last(sync => sync.CurrencyType == (int)ZqCurrencyType.GambleGold).CurrencyValue);
        var last = seen.All<CC_GambleDataSync>(MsgId.CcGambleDataSync)[^1];
        Assert.Equal((role.Gold, 3000), (last.GambleGold, last.GoldConsume));
        Assert.Equal(30, seen.All<CastSkillResp>(MsgId.CcCharacterCastSkill).Count(shot => (shot.EntityId, shot.Direction.X) == (role.Guid, 0.6f)));
        Assert.Equal(Enumerable.Repeat(new Deed(DeedKind.Shot, 100, 1010), 30), deeds.Where(deed => deed.Kind == DeedKind.Shot));
        Assert.Equal(Enumerable.Repeat(new Deed(DeedKind.Catch, 200, Clownfish), wins.Count), deeds.Where(deed => deed.Kind == DeedKind.Catch));
        Assert.Equal(2 * wins.Count, role[ZqCurrencyType.Exp]);
    }

    /// <summary>An honest hit catches one clownfish in two, so thirty tries would show a lie that works.</summary>
    [Theory]
    [InlineData("no shot")]
    [InlineData("the other's shot in his name")]
    [InlineData("the own shot in the other's name")]
    [InlineData("a shot that fell long ago")]
    [InlineData("a shot that was not paid")]
    [InlineData("a fish of another table")]
    public async Task A_hit_gains_nothing_with(string lie)
    {
        await using var sea = new FishingFixture();
        // The words at the start and end of the case steer the test, so a reworded case can lose
        // its lie. Two cases end with "name", and both send the hit under the other's guid.
        var (liar, other) = (sea.Sit(), sea.Sit(lie.EndsWith("table") ? Canyon : Reef));
        if (lie.EndsWith("paid"))
            sea.RoleOf(liar).Gold = 9;
        int catches = 0;
        sea.World.Feature<Shooting>().Caught += _ => catches++;
        for (int i = 0; i < 30; i++)
        {
            var shooter = lie.StartsWith("the other's") ? other : liar;
            if (lie != "no shot")
                Shoot(shooter);
            var heard = shooter.Settle();
            if (lie.EndsWith("paid"))
                Assert.Equal((int)GameError.NotEnoughGold, heard.One<CastSkillResp>(MsgId.CcCharacterCastSkill).Ret);
            // After 3.1 s a shot no longer counts, while 0.2 s leaves it fresh, so that the other
            // cases fail by their own lie alone.
            sea.Wait(lie.EndsWith("ago") ? 3.1 : 0.2);
            // The fish is put at the other's table, which is also the liar's except in the last
            // case.
            Hit(liar, sea.Add(other), lie.EndsWith("name") ? other.RoleGuid : null);
            liar.Settle();
        }
        Assert.Equal(0, catches);
    }

    [Fact]
    public async Task A_bullet_claims_once_and_at_the_bet_that_paid_for_it()
    {
        await using var sea = new FishingFixture();
        var client = sea.Sit();
        List<Catch> catches = [];
        sea.World.Feature<Shooting>().Caught += catches.Add;
        for (int i = 0; i < 20; i++)
        {
            int before = catches.Count;
            client.Call(MsgId.CcGambleSetMultiple, new CC_GambleSetMultipleReq { Mutiple = 10 });
            Shoot(client);
            // The bet rises while the bullet is in the air. A catch must still pay 2 × 10 = 20,
            // not 2 × 100.
            client.Call(MsgId.CcGambleSetMultiple, new CC_GambleSetMultipleReq { Mutiple = 100 });
            for (int hit = 0; hit < 6; hit++)
                Hit(client, sea.Add(client));
            client.Settle();
            Assert.InRange(catches.Count - before, 0, 1);
            sea.Wait(0.2);
        }
        // Needs at least one catch in the twenty rounds, as an empty list would not equal [20].
        Assert.Equal([20], catches.Select(caught => caught.Gold).Distinct());
    }

    [Fact]
    public async Task Of_two_who_hit_at_once_one_is_paid()
    {
        await using var sea = new FishingFixture();
        RawClient[] both = [sea.Sit(), sea.Sit()];
        for (int round = 0; round < 8; round++)
        {
            sea.Wait(1);
            var fish = sea.Add(both[0]);
            Parallel.ForEach(both, client =>
            {
                for (int i = 0; i < 5; i++)
                {
                    Shoot(client);
                    Hit(client, fish);
                }
            });
            // The first client settles again after the second, or it could miss a win that the
            // second's last hits brought.
            var heard = both[0].Settle();
            both[1].Settle();
            heard.AddRange(both[0].Settle());
            Assert.Single(heard.All<CC_GambleDataSync>(MsgId.CcGambleDataSync), state => state.MonsterGuid == fish.Guid);
        }
    }

    [Fact]
    public async Task No_gun_fires_faster_than_it_can_and_a_frenzy_lasts_its_time()
    {
        await using var sea = new FishingFixture();
        var client = sea.Sit();
        var (role, bag) = (sea.RoleOf(client), sea.World.Feature<BagFeature>());
        long shells = bag.CountOf(role, FrenzyShell);
        Assert.InRange(ShotsInSixSeconds(), 30, 36);

        // The second call comes while the first frenzy runs: it is refused and takes no shell.
        Shoot(client, Frenzy);
        Shoot(client, Frenzy);
        var heard = client.Settle();
        var buff = heard.One<CC_AddBuffSync>(MsgId.CcAddBuffSync).BuffList.Single();
        Assert.Equal((2026, 2025), (buff.BuffId, buff.MagicList.Single().MagicId));
        Assert.Equal([(int)GameError.TooSoon], heard.Errors);
        Assert.Equal(shells - 1, bag.CountOf(role, FrenzyShell));
        Assert.True(ShotsInSixSeconds() >= 40);

        // Six seconds of the buff went by in the count above, so only the rest is waited for: of
        // 20,000 ms it would be 14 s.
        sea.Wait(buff.DurTime / 1000.0 - 6);
        Assert.Equal([buff.BuffGuid], client.Settle().One<CC_RemoveBuffSync>(MsgId.CcRemoveBuffSync).BuffGuidList);
        Shoot(client, Frenzy);
        Assert.Equal([(int)GameError.TooSoon], client.Settle().Errors);
        Assert.InRange(ShotsInSixSeconds(), 30, 36);

        // Asks for 120 shots in 12 half seconds and counts those that were paid, at 10 gold each.
        // No hits are sent, so no win blurs the sum. The replies are checked to carry no error,
        // even though more is asked for than the gun can fire.
        long ShotsInSixSeconds()
        {
            long gold = role.Gold;
            for (int i = 0; i < 12; i++)
            {
                sea.Wait(0.5);
                for (int shot = 0; shot < 10; shot++)
                    Shoot(client);
                Assert.All(client.Settle().All<CastSkillResp>(MsgId.CcCharacterCastSkill), reply => Assert.Equal(0, reply.Ret));
            }
            return (gold - role.Gold) / 10;
        }
    }

    [Fact]
    public async Task A_charm_costs_gems_without_its_item_is_not_had_for_asking_and_ends_at_the_door()
    {
        await using var sea = new FishingFixture();
        var client = sea.Sit();
        var role = sea.RoleOf(client);
        // The test changes belongings from its own thread, so it holds the world's lock meanwhile.
        lock (sea.World.Sync)
            sea.World.Belongings.Take(role, new Goods(201001, sea.World.Feature<BagFeature>().CountOf(role, 201001)));
        // One short of the price: the 6 gems given below leave 1, so the charm costs 5.
        role.Gems = 4;
        Shoot(client, Lock);
        // Asks for the buff itself, past the charm. The single error below belongs to the shot,
        // and no buff may come of this.
        client.Call(MsgId.CcAddBuff, new CC_AddBuffReq { AddGuid = role.Guid, BuffId = 1026 });
        var heard = client.Settle();
        Assert.Equal([(int)GameError.NotEnoughGems], heard.Errors);
        Assert.Empty(heard.All<CC_AddBuffSync>(MsgId.CcAddBuffSync));

        role.Gems = 6;
        Shoot(client, Lock);
        client.Call(MsgId.CbChangeScene, new CB_ClientChangeSceneReq { SceneId = 1001 });
        heard = client.Settle();
        Assert.Equal(1, role.Gems);
        Assert.Equal(heard.One<CC_AddBuffSync>(MsgId.CcAddBuffSync).BuffList[0].BuffGuid, heard.One<CC_RemoveBuffSync>(MsgId.CcRemoveBuffSync).BuffGuidList[0]);
    }

    /// <summary>
    /// ret and kept are the expected error and the bet that stands afterwards. 150 lies between two
    /// steps of the Canyon, and -10 would turn a shot into a gain. The shot after the request costs
    /// the kept bet, so the gold proves which one is in force.
    /// </summary>
    [Theory]
    [InlineData(Canyon, 500, 0, 500)]
    [InlineData(Canyon, 50, (int)FishingError.BetOutOfRange, 100)]
    [InlineData(Canyon, 2000, (int)FishingError.BetOutOfRange, 100)]
    [InlineData(Canyon, 150, (int)FishingError.BetOutOfRange, 100)]
    [InlineData(Reef, -10, (int)FishingError.BetOutOfRange, 10)]
    public async Task A_bet_is_one_of_the_steps_of_the_room(int scene, int bet, int ret, int kept)
    {
        await using var sea = new FishingFixture();
        var client = sea.Sit(scene);
        long gold = sea.RoleOf(client).Gold;
        client.Call(MsgId.CcGambleSetMultiple, new CC_GambleSetMultipleReq { Mutiple = bet, Cannon = 1 });
        Shoot(client);
        var reply = client.Settle().One<CC_GambleSetMultipleResp>(MsgId.CcGambleSetMultiple);
        Assert.Equal((ret, kept, gold - kept), (reply.Ret, reply.Mutiple, sea.RoleOf(client).Gold));
    }

    [Fact]
    public async Task A_gun_is_paid_once_and_stays()
    {
        await using var sea = new FishingFixture();
        var client = sea.Sit();
        var role = sea.RoleOf(client);
        int price = sea.World.Tables.Row<Oxnyl.Client.Config_FishGun>(2010)!.NeedProp.Prop[0].PropCount;
        role.Gems = price - 1;
        Assert.Equal(((int)GameError.NotEnoughGems, 1010), Change(2010));
        Assert.Equal(((int)FishingError.NoSuchGun, 1010), Change(77));
        role.Gems = price;
        // The three changes run in order as the comparison reads them. The gems are gone after the
        // first, so the last one shows that a bought gun costs nothing again.
        Assert.Equal([(0, 2010), (0, 1010), (0, 2010)], new[] { 2010, 1010, 2010 }.Select(Change));
        Assert.Equal(0, role.Gems);
        client.Travel(Canyon);
        Assert.Equal(2010, client.Settle().One<CC_GambleDataSync>(MsgId.CcGambleDataSync).GunId);

        (int, int) Change(int gun)
        {
            client.Call(MsgId.CcPlayerChangeGun, new CC_PlayerChangeGunReq { GunId = gun });
            var reply = client.Settle().One<CC_PlayerChangeGunResp>(MsgId.CcPlayerChangeGun);
            return (reply.Ret, reply.GunId);
        }
    }
}

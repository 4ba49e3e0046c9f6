/*
 * Follows gold, goods and news from the server to the player's screen, and checks amounts, order
 * and timing of what is shown. Wins come about in three ways: by shooting fish whose prize the
 * test has set, by Tell, which sends a changed state of the seat, or by calling NylDropMgr
 * directly. The first goes through the whole game, the other two reach rare prizes and effects
 * without luck. What appears is read back through Texts, Shown and the text of single views.
 * Server and frames run side by side, so a test waits for a text or effect before it checks the
 * next thing.
 */
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Desktop;
using Oxnyl.Engine;
using Oxnyl.Server;
using Oxnyl.Tests.Ui;
using Q7GameMessage;
using Xunit;
using static Oxnyl.Tests.ClientFixture;
using static Oxnyl.Tests.Fishing.TableFixture;
using Vector3 = System.Numerics.Vector3;

namespace Oxnyl.Tests.Fishing;

/// <summary>What the player pays and wins, and how the table shows it.</summary>
public sealed class RewardTests
{
    /// <summary>
    /// The view with the pool, the envelopes and the mission, and the effect of coins that fly
    /// after a catch.
    /// </summary>
    const int Jackpot = NylFishingScene.JackpotView, Coin = 8005016;

    /// <summary>The pictures stay, to be looked at.</summary>
    [ScreenFact]
    public void From_the_lobby_to_a_catch_and_back()
    {
        using var table = new TableFixture(isLively: true, window: new Settings { Width = 1024, Height = 600 });
        // pays sets the prize in bets, so that the amount of a catch is known beforehand: 2 at a
        // bet of 10 is 20 gold.
        var fish = table.AddFish(Snapper, -2.5f, -2.5f, pays: 2);
        ClientFixture.KeepPicture("table-arrival");

        table.Game.Input.Point(PixelOf(fish), true);
        table.RunUntil(() => Shown().Contains(Coin));
        table.Run(0.4f);
        ClientFixture.KeepPicture("table-catch");
        table.Game.Input.Point(PixelOf(fish), false);
        table.Settle();
        // Compared only after settling, since coins in the air and bets on their way could leave
        // screen and server apart.
        string gold = Money.Text(table.OnServer((_, seat) => seat.Role.Gold));
        Assert.Equal(gold, GoldText);

        table.Leave();
        Assert.Equal(gold, table.Game.TextOf(Lobby, "Gold/Amount"));
    }

    [Fact]
    public void The_gold_on_the_screen_is_the_start_less_the_bets_plus_the_wins()
    {
        using var table = new TableFixture();
        long start = Me.GambleGold, bets = 0, wins = 0, shown = 0;
        table.OnServer((world, _) =>
        {
            world.Feature<Shooting>().Fired += seat => bets += seat.Stake;
            world.Feature<Shooting>().Caught += caught => wins += caught.Gold;
        });
        // Sums the gold that the client says it has won. Goods other than gold come by the same
        // event and count as nothing.
        EventTriggerBackCall count = args => shown += args[2] is Config_Props { ItemSmall: ZqMaterialSubType.GambleGold } ? (long)args[3]! : 0;
        NylEventTrigger.AddListener(EventTriggerType.FishingSuccessful, count);
        // Five fish in a column right above the gun, so automatic fire meets them without aiming.
        for (int i = 0; i < 5; i++)
            table.AddFish(Clownfish, -3.9f, i - 2, pays: 2);

        table.Game.Click(TableView, "Own/More");
        table.Game.Click(TableView, "Actions/Double");
        // The bet of 10 is raised to 20 and then doubled.
        table.RunUntil(() => table.Game.TextOf(TableView, "Seats/Seat1/Taken/Bet/Amount") == "40");
        table.Game.Click(TableView, "Actions/Auto");
        // Three catches at 2 × 40 gold.
        table.RunUntil(() => shown >= 3 * 80);
        table.Game.Click(TableView, "Actions/Auto");
        table.Settle();
        // The event is static, so a listener left behind would go on counting in later tests.
        NylEventTrigger.RemoveEvent(EventTriggerType.FishingSuccessful, count);

        // Each shot costs 40, so a remainder would mean a bet at another price. The wins told on
        // the screen must add up to those of the server.
        Assert.Equal((0, wins), (bets % 40, shown));
        Assert.Equal(Money.Text(start - bets + wins), GoldText);

        var fish = table.AddFish(Manta, 3, 0);
        // More than an int can hold, so a cut anywhere on the way to the screen would show.
        Tell(table, state => (state.MonsterGuid, state.WinGold) = (fish.NetId, 5_000_000_001));
        table.RunUntil(() => Texts().Contains("+5,000,000,001"));
        table.RunUntil(() => Texts().Contains("5,000,000,001"));
    }

    [Theory]
    [InlineData(397027)]
    [InlineData(398027)]
    public void Each_fish_that_lightning_or_a_whirlpool_takes_along_shows_its_gold(int kind)
    {
        using var table = new TableFixture();
        var fish = table.AddFish(kind, -3.9f, 0, pays: 1);
        table.AddFish(Clownfish, -1, 1, pays: 2);
        table.AddFish(Clownfish, -6.5f, 1, pays: 3);
        var amounts = new Dictionary<string, Vector3>();

        table.Game.Input.Point(PixelOf(fish), true);
        table.RunUntil(() =>
        {
            var shown = Views.CanvasTrans!.Object.GetComponentsBelow<Text>(includeInactive: false).FindAll(text => text.Content.StartsWith('+'));
            // TryAdd lets each amount through once, when it first appears, and keeps the place
            // where it did. Amounts that are on show together must have started at least 0.95
            // apart, or they would cover each other.
            foreach (var text in shown.Where(text => amounts.TryAdd(text.Content, text.Transform.Position)))
                Assert.DoesNotContain(shown, other => other != text && Vector3.Distance(amounts[text.Content], amounts.GetValueOrDefault(other.Content)) < 0.95f);
            return Table!.FishAgentMap.Count == 0;
        });

        // Prizes of 1, 2 and 3 bets at a bet of 10. One shot fish brings in the other two, and the
        // cheer adds up all three.
        Assert.Equal(["+10", "+20", "+30"], amounts.Keys.Order());
        Assert.Equal("3 fish: +60", table.Game.TextOf(TableView, "Cheer/Words/Detail"));
    }

    [Fact]
    public void Goods_fly_to_the_seat_an_envelope_rises_from_it_and_fish_have_their_say()
    {
        using var table = new TableFixture();
        NylUnit first = table.AddFish(Snapper, -3.9f, 0), second = table.AddFish(Snapper, 3, 0);
        NylAutoChatMgr greeter = first.GetCustomComponent<NylAutoChatMgr>()!, victim = second.GetCustomComponent<NylAutoChatMgr>()!;
        // Only one of the two fish talks at first; the second has to be hit before it says
        // something.
        Assert.Equal((true, false), (greeter.Chatting, victim.Chatting));

        Drop(201001, 2);
        Drop(3001, 7);
        table.RunUntil(() => Texts().Contains("X2") && Texts().Contains("X7"));
        // The limit leaves out the parts of the gun, whose ids are smaller.
        Assert.Equal([7051016, 9006016], Shown().Where(id => id > 1_000_000).Order());
        // Two things shown are the parts of the gun alone, so both effects have ended.
        table.RunUntil(() => !victim.Chatting && Shown().Count == 2);

        table.Tap(PixelOf(second));
        table.RunUntil(() => victim.Chatting);

        // Sends only the message that goods have dropped, with the second fish as their source.
        // Nothing is put into the bag.
        void Drop(int item, int count) => table.OnServer((_, seat) =>
            seat.Role.Tell(MsgId.CcDropItemSync, new CC_DropItemSync { DropItem = new() { ItemId = item, ItemCount = count, SrcGuid = second.NetId } }));
    }

    [Fact]
    public void A_new_level_is_told_after_the_catch_that_has_brought_it()
    {
        using var table = new TableFixture();
        var fish = table.AddFish(Manta, 3, 0);
        // The whole experience of the level is given, so the player rises whatever he had before.
        // This is done before the win is told, and yet the level must wait its turn.
        table.OnServer((world, seat) => world.Belongings.Give(seat.Role, world.Belongings.Money(ZqCurrencyType.Exp, Config_Exp.GetData(Me.Level)!.RoleLevelUpNeedExp)));
        Tell(table, state => (state.MonsterGuid, state.WinGold) = (fish.NetId, 500));

        // 500 gold at a bet of 10.
        table.RunUntil(() => Texts().Contains("Manta: 50 × your bet"));
        table.RunUntil(() => Texts().Contains($"Level {Me.Level}!"));
    }

    [Fact]
    public void News_stands_across_the_table_one_after_the_other_by_weight()
    {
        using var table = new TableFixture();
        var fish = table.AddFish(Manta, 3, 0);
        table.Game.OnServer((_, role) =>
            role.Push(MsgId.CcWillCreateMonsterNotify, new CC_WillCreateMonsterNotify { MonsterUid = Leviathan, MsAfter = 3000, Position = new() }));
        table.RunUntil(() => Texts().Contains("The Leviathan is coming!"));

        Tell(table, state => (state.MonsterGuid, state.WinGold) = (fish.NetId, 500));
        // The amount at the fish comes first and the words across the table later, so the big win
        // must not stand there yet.
        table.RunUntil(() => Texts().Contains("+500"));
        Assert.DoesNotContain("BIG WIN!", Texts());
        // 50 times the bet is a big win, which takes the place of the boss news; the 100 times
        // told below takes the place of the big win in turn.
        table.RunUntil(() => Texts().Contains("BIG WIN!"));
        Assert.DoesNotContain("The Leviathan is coming!", Texts());

        Tell(table, state => (state.MonsterGuid, state.WinGold) = (fish.NetId, 1000));
        table.RunUntil(() => Texts().Contains("HUGE WIN!"));
        Assert.DoesNotContain("BIG WIN!", Texts());
    }

    [Fact]
    public void Who_cannot_pay_the_lowest_bet_is_sent_to_a_cheaper_room()
    {
        using var table = new TableFixture(Canyon);
        // Leaves 60 gold, less than the 100 that is the lowest bet in the Canyon but enough for
        // the Reef.
        table.OnServer((world, seat) => world.Belongings.Take(seat.Role, world.Belongings.Money(ZqCurrencyType.GambleGold, seat.Role.Gold - 60)));
        table.RunUntil(() => GoldText == "60");

        table.Tap(new Vector2(900, 600));
        table.RunUntil(() => Views.GetViewActive(Prompt));
        Assert.Contains("Sunlit Reef takes bets from 10", table.Game.TextOf(Prompt, "Panel/Message"));
        table.Game.Click(Prompt, "Panel/Buttons/Confirm");
        table.RunUntil(() => Views.GetViewActive(Lobby));
    }

    [Fact]
    public void Who_runs_out_of_gold_is_told_once()
    {
        using var table = new TableFixture();
        table.OnServer((world, seat) => world.Belongings.Take(seat.Role, world.Belongings.Money(ZqCurrencyType.GambleGold, seat.Role.Gold - 15)));
        table.RunUntil(() => GoldText == "15");

        // Raises the bet to 20, more than the 15 gold that are left, while the lowest bet could
        // still be paid. That is why this prompt differs from the one further down.
        table.Game.Click(TableView, "Own/More");
        table.Tap(new Vector2(900, 600));
        table.RunUntil(() => Views.GetViewActive(Prompt));
        Assert.Equal("Bet too high", table.Game.TextOf(Prompt, "Panel/Ribbon/Title"));
        Assert.Empty(Gun.Bullets);

        table.Game.Click(Prompt, "Panel/Buttons/Confirm");
        table.Game.Click(TableView, "Actions/Auto");
        // One shot at 10 gold is fired after the prompt was confirmed, which leaves 5, too little
        // for any bet here.
        table.RunUntil(() => GoldText == "5" && Views.GetViewActive(Prompt));
        Assert.Equal("Out of gold", table.Game.TextOf(Prompt, "Panel/Ribbon/Title"));
        Assert.False(Gun.AutoAttack);

        table.Game.Click(Prompt, "Panel/Buttons/Cancel");
        table.Settle();
        // Holding the pointer down asks for shots again and again; the prompt must not return, and
        // nothing may be fired.
        table.Game.Input.Point(new Vector2(900, 600), true);
        table.Run(1);
        Assert.False(Views.GetViewActive(Prompt));
        Assert.Empty(Gun.Bullets);
    }

    [Fact]
    public void The_gold_of_a_lucky_dip_shows_at_the_gun_when_the_light_has_come_to_rest()
    {
        const int welfare = 52031;
        using var table = new TableFixture();
        // Turns each prize of the draw into gold, so that the result does not hang on luck.
        table.OnServer((world, _) => Array.ForEach(world.Tables.Row<Config_DropUnit>(300001)!.DropItemList.DropItem, prize => prize.ItemId = 1001));
        string before = GoldText;
        Views.Show(welfare);
        table.Game.Click(welfare, "Lucky dip");
        table.Game.Click(welfare, "DRAW");
        table.Game.AwaitAnswers();
        // The answer is already here, but the text must not give away the prize while the light
        // still runs.
        Assert.Equal(before, GoldText);
        table.Game.TakeRewards();
        Assert.Equal(Money.Text(Me.GambleGold), GoldText);
        Assert.NotEqual(before, GoldText);
    }

    [Fact]
    public void Each_special_death_takes_its_time_and_ends_with_the_award_at_the_gun()
    {
        using var table = new TableFixture();
        var fish = table.AddFish(Manta, 3, 0);
        var time = table.Game.World.Time;
        (int Id, float Seconds)[] deaths = [(219016, 1.8f), (218016, 2.5f), (217016, 11), (215016, 15.8f), (216016, 20.6f)];
        // Starts each death once with 1 gold and waits until it is on show. The second start
        // below, a second later, then has something to replace.
        foreach (var (id, _) in deaths)
        {
            // The second of a kind takes the place of the first, which must not end it early.
            Die(id, 1);
            table.RunUntil(() => Shown().Contains(id));
        }
        table.Run(1);
        foreach (var (id, _) in deaths)
            Die(id, 12_345);
        // Measured from the second start. If the end of a first show closed the second as well,
        // that one would be about a second short and fail below.
        double start = time.Now;
        // Three times the speed; the times are in game seconds and stay the same.
        time.Scale = 3;

        // The list runs from the shortest to the longest, so each can be awaited in turn from the
        // same start.
        foreach (var (id, seconds) in deaths)
        {
            // By now the two short shows are over, and the three long ones stand together.
            if (id == 217016)
                AssertLongShowsAside();
            var show = Assert.Single(Gun.Stage.Object.GetComponentsBelow<NylEffectPoolController>(), effect => effect.Name == id.ToString());
            // Looks just before the end, when the show must still be there with its amount, and
            // then allows 0.7 s for it to go.
            table.RunUntil(() => time.Now - start > seconds - 0.1f);
            Assert.True(show.Active);
            Assert.Contains(show.Object.GetComponentsBelow<Text>(includeInactive: false), text => text.Content == "12,345");
            Assert.InRange(Vector3.Distance(show.Transform.Position, Gun.BatteryNode.Position), 0.9f, 3.1f);
            table.RunUntil(() => !show.Active);
            Assert.InRange(time.Now - start, seconds, seconds + 0.7f);
        }

        void AssertLongShowsAside()
        {
            // Long shows would cover the table if they stayed large, so they are checked to be
            // small, near the gun and at least 2.5 apart from one another.
            var shows = Gun.Stage.Object.GetComponentsBelow<FishDieShow>().FindAll(show => show.IsLong).ConvertAll(show => show.Transform);
            Assert.Equal(3, shows.Count);
            Assert.All(shows, show =>
            {
                Assert.InRange(show.LocalScale.X, 0.3f, 0.5f);
                Assert.InRange(Vector3.Distance(show.Position, Gun.BatteryNode.Position), 2, 3.7f);
                Assert.DoesNotContain(shows, other => other != show && Vector3.Distance(other.Position, show.Position) < 2.5f);
            });
        }

        void Die(int id, long gold)
        {
            // The effect is set on a clone, so the Manta's shared row stays as it is.
            fish.MonsterBasisData = Config_MonsterBasis.ClonedData(Manta);
            fish.MonsterBasisData!.DieEffect = id;
            NylDropMgr.Instance.OnDropGold(Me, fish.NetId, gold);
        }
    }

    [Fact]
    public void A_special_death_that_lacks_a_part_is_over_at_once()
    {
        using var game = new ClientFixture();
        bool isOver = false;

        // The object has none of the parts that the show needs. No frame runs before the check, so
        // the callback has to come within the call itself; without it, whoever waits for the end
        // would wait forever.
        new SceneObject("Medal").AddComponent<NylBigFishDie>().ShowEff(10, Vector3.Zero, () => isOver = true, 1);

        Assert.True(isOver);
    }

    [Fact]
    public void A_fish_may_die_with_a_plain_effect_that_ends_by_itself()
    {
        const int Whirlpool = 7041016;
        using var table = new TableFixture();
        var fish = table.AddFish(Clownfish, 0, 0);
        fish.MonsterBasisData = Config_MonsterBasis.ClonedData(Clownfish);
        fish.MonsterBasisData!.DieEffect = Whirlpool;
        NylDropMgr.Instance.OnDropGold(Me, fish.NetId, 100);
        // First seen and then gone: nobody stops the effect, so waiting for its end proves that it
        // does so alone.
        table.RunUntil(() => Shown().Contains(Whirlpool));
        table.RunUntil(() => !Shown().Contains(Whirlpool));
    }

    [Fact]
    public void A_list_of_jackpot_winners_comes_after_all_however_often_it_was_refused()
    {
        const int Payouts = 211031;
        using var table = new TableFixture(Canyon);
        int asked = 0;
        // The first three requests are refused with an error, and from the fourth on they are let
        // through. The button is clicked only once, so the client has to ask again by itself.
        table.Game.OnServer((world, _) => world.Cell.OnIn<CC_FetchPoolDivideUpRecordsReq>(_ => ++asked < 4, MsgId.CcFetchPoolDivideUpRecords,
            (call, _) => call.Reply(new CC_FetchPoolDivideUpRecordsResp { Ret = 5 })));
        table.Game.Click(Jackpot, "Pool");
        table.Game.Await(Payouts, "Nobody has won it yet");
    }

    [Fact]
    public void The_richer_table_shows_pool_envelopes_mission_and_lucky_bag()
    {
        using var table = new TableFixture(Canyon);
        table.RunUntil(() => table.Game.TextOf(Jackpot, "Pool/Amount") == "50,000");
        var dial = Views.GetViewTransform(Jackpot)!.Find("Envelope/Dial")!.Object.GetComponent<Image>()!;

        // The envelopes are full at 10,000, 50,000 and 200,000. Between two missions there is none.
        foreach (var (spent, mission, energy, fill, words) in new (long, int, string, float, string)[]
            { (20_000, 1, "30,000 more", 0.25f, "Catch fish: 7 / 20"), (0, 0, "10,000 more", 0, ""), (200_000, 1, "All full", 1, "Catch fish: 7 / 20") })
        {
            Tell(table, state => (state.GoldConsume, state.CouponMissionId, state.CouponMissionProgress) = (spent, mission, 7));
            table.Settle();
            Assert.Equal((energy, fill, words), (table.Game.TextOf(Jackpot, "Envelope/Label"), dial.FillAmount, table.Game.TextOf(Jackpot, "Mission/Words")));
        }

        // The mission needs 20 fish, and with all of them caught the words change from the count
        // to the prize.
        Tell(table, state => (state.CouponMissionId, state.CouponMissionProgress) = (1, 20));
        table.Settle();
        Assert.Equal("Catch a fish to collect!", table.Game.TextOf(Jackpot, "Mission/Words"));

        // The seat gets 10,000 of the pool, which leaves 40,000, and ConsumeLimited is set. While
        // it is, a tap must not fire, as the empty list of bullets shows.
        Tell(table, state => (state.BonusPooData[0].PoolValue, state.BonusPooData[0].DivideValue, state.ConsumeLimited) = (40_000, 10_000, true));
        table.Settle();
        table.Tap(new Vector2(900, 600));
        Assert.Equal(("40,000", "JACKPOT!"), (table.Game.TextOf(Jackpot, "Pool/Amount"), table.Game.TextOf(TableView, "Cheer/Words/Title")));
        Assert.Empty(Gun.Bullets);

        long gold = Me.GambleGold;
        // Asks for the bag before its time, which must bring no gold.
        Me.OnCellExtend(LuckyBagFeature.Open, "");
        table.Settle();
        Assert.Equal(gold, Me.GambleGold);
        // The bag is timed on both sides, so the server is hurried and the client's clock sped up
        // until the mark appears.
        table.Game.Server.World.Hurry(TimeSpan.FromSeconds(300), TimeSpan.FromSeconds(10));
        table.Game.World.Time.Scale = 60;
        table.RunUntil(() => Find("LuckyBag/Mark").Object.IsActive);
        table.Game.World.Time.Scale = 1;
        Assert.Contains("Open!", Texts());
        table.Game.Click(TableView, "LuckyBag");
        table.RunUntil(() => !Find("LuckyBag/Mark").Object.IsActive);
        Assert.DoesNotContain("Open!", Texts());
        // The bag holds one of two amounts. No shot was paid since gold was read, so the
        // difference is the prize alone.
        Assert.Contains(Me.GambleGold - gold, (long[])[200, 1000]);
    }

    [Fact]
    public void A_boss_is_announced_and_who_catches_it_with_a_bought_gun_stands_in_the_list()
    {
        const int Guns = 210031, Payouts = 211031;
        using var table = new TableFixture(Canyon);
        // Brings the gems to exactly 330, whatever the player had. The gun costs 300, so 30 must
        // be left.
        table.OnServer((world, seat) => world.Belongings.Give(seat.Role, world.Belongings.Money(ZqCurrencyType.GambleGem, 330 - seat.Role.Gems)));
        table.Game.Click(TableView, "Actions/Guns");
        table.RunUntil(() => Views.GetViewActive(Guns) && Me.GambleGem == 330);
        table.Game.Click(Guns, "Panel/Cards/Gun3010/Buy");
        table.Game.Click(Prompt, "Panel/Buttons/Confirm");
        table.RunUntil(() => Gun.FishingGun == 3010 && !Views.GetViewActive(Guns) && table.Game.TextOf(TableView, "Actions/Gems/Amount") == "30");

        table.Game.OnServer((_, role) =>
            role.Push(MsgId.CcWillCreateMonsterNotify, new CC_WillCreateMonsterNotify { MonsterUid = Leviathan, MsAfter = 3000, Position = new() }));
        table.RunUntil(() => Texts().Contains("The Leviathan is coming!"));
        // A prize of one bet is enough here, as the share of the pool is what the test is after.
        var boss = table.AddFish(Leviathan, 0, 0, pays: 1);
        table.Game.Input.Point(PixelOf(boss), true);
        table.RunUntil(() => Texts().Contains("JACKPOT!"));
        table.Game.Input.Point(PixelOf(boss), false);
        // The first word of the cheer is the share with a plus before it. The list shows the
        // amount without the plus, so that is cut off.
        string share = table.Game.TextOf(TableView, "Cheer/Words/Detail").Split(' ')[0].TrimStart('+');

        table.Game.Click(Jackpot, "Pool");
        table.RunUntil(() => Views.GetViewActive(Payouts) && Texts().Contains("Leviathan, just now") && Texts().Contains(share));
    }

    /// <summary>The server tells the state of the player's seat, with a change.</summary>
    static void Tell(TableFixture table, Action<CC_GambleDataSync> change) => table.OnServer((world, seat) =>
    {
        // Starts from what the server holds for the seat, so a test needs to set only the fields
        // it is about.
        var state = world.Feature<FishingRooms>().State(seat);
        change(state);
        world.Feature<FishingRooms>().Tell(seat, state);
    });

    /// <summary>
    /// Texts that are active at the moment. Contains compares a whole text, so "+500" is not found
    /// in a longer one.
    /// </summary>
    static List<string> Texts() => Views.CanvasTrans!.Object.GetComponentsBelow<Text>(includeInactive: false).ConvertAll(text => text.Content);
}

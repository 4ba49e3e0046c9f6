/*
 * Plays one seat at a fishing table through a client and a server that run together in a
 * TableFixture, whose constructor signs in, enters the lobby and sits the player down. A test
 * presses what the view offers, or changes the server's world through OnServer, then waits for a
 * condition and compares what the avatar, the gun, the view and often the server hold. The waits
 * come before the assertions because an answer takes some frames to arrive. On disposal the
 * fixture also fails the test if Game has collected errors.
 */
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Server;
using Q7GameMessage;
using Xunit;
using static Oxnyl.Tests.Bags.Things;
using static Oxnyl.Tests.ClientFixture;
using static Oxnyl.Tests.Fishing.TableFixture;

namespace Oxnyl.Tests.Fishing;

/// <summary>What a player sets at his seat, and what the servers grant him.</summary>
public sealed class SeatTests
{
    const int Settings = 3031, Guns = 210031;
    const string Bet = "Seats/Seat1/Taken/Bet/Amount";

    [Fact]
    public void A_refused_gun_or_mode_is_neither_shown_nor_reckoned_with()
    {
        using var table = new TableFixture(isContrary: true);
        string cost = table.Game.TextOf(TableView, Bet);

        // The mode was asked for at the entry, so the first press is refused.
        table.Game.Click(TableView, "Actions/Double");
        table.Game.Await(Tip, "cannot be changed");
        Assert.Equal((false, false, cost), (Me.IsDouble, Find("Actions/Double/Dial").Object.IsActive, table.Game.TextOf(TableView, Bet)));
        table.Game.Click(TableView, "Actions/Double");
        table.RunUntil(() => Me.IsDouble && table.Game.TextOf(TableView, Bet) != cost);

        table.Mount(2010);
        table.Game.Click(TableView, "Actions/Guns");
        table.Game.Click(Guns, "Panel/Cards/Gun1010/Use");
        table.Game.Await(Tip, "cannot take this gun");
        // Avatar, gun at the table and the server's angler are asked separately, as a refusal must
        // leave 2010 in all three. Mount has put it there first, so that 1010 is a real change.
        Assert.Equal((2010, 2010, 2010), (Me.GunId, Gun.FishingGun, table.OnServer((_, seat) => seat.Angler.Gun!.UID)));
        table.Game.Click(Guns, "Panel/Cards/Gun1010/Use");
        table.RunUntil(() => Gun.FishingGun == 1010 && !Views.GetViewActive(Guns));
    }

    [Fact]
    public void Who_chooses_another_gun_at_once_is_not_told_that_he_cannot_have_it()
    {
        using var table = new TableFixture(hasLine: true);
        foreach (int gun in (int[])[2010, 3010])
            table.OnServer((world, seat) => world.Belongings.Give(seat.Role, new Goods(world.Tables.Row<Config_FishGun>(gun)!.ItemId, 1)));
        table.Settle();
        table.Game.Click(TableView, "Actions/Guns");
        table.Line!.Delay = TimeSpan.FromSeconds(0.4);
        table.Game.Click(Guns, "Panel/Cards/Gun2010/Use");
        // With 0.4 seconds of delay the answer for 2010 is still outstanding when 3010 is chosen.
        table.Game.Click(Part(Guns, "Panel/Cards/Gun3010/Use").Object);
        // Either outcome ends the wait, so that a wrong tip fails in the assertion below and not
        // by running out of time.
        table.RunUntil(() => !Views.GetViewActive(Guns) || Says(Tip, "cannot take this gun"));
        Assert.Equal((3010, false), (Me.GunId, Says(Tip, "cannot take this gun")));
    }

    [Fact]
    public void Who_has_no_room_for_a_gun_is_told_so()
    {
        using var table = new TableFixture();
        table.OnServer((world, seat) =>
        {
            world.Belongings.Give(seat.Role, new Goods(Gems, 5000), new Goods(Gold, 5_000_000));
            // Give returns null as long as it succeeds, so this adds one cutlass at a time until
            // the bag takes no more. The money is given before, while there is still room.
            while (world.Belongings.Give(seat.Role, new Goods(Cutlass, 1)) == null) { }
        });
        table.Settle();
        table.Game.Click(TableView, "Actions/Guns");
        table.Game.Click(Guns, "Panel/Cards/Gun2010/Buy");
        table.Game.Click(Prompt, "BUY");
        table.Game.Await(Tip, "Your bag is full.");
        table.Game.AwaitAnswers();
        table.Run(1);
        Assert.True(Says(Tip, "Your bag is full."));
    }

    [Theory]
    [InlineData(Settings)]
    [InlineData(Prompt)]
    public void Who_clicks_a_window_away_and_holds_the_button_at_once_fires(int window)
    {
        using var table = new TableFixture();
        int shots = 0;
        table.OnServer((world, _) => world.Feature<Shooting>().Fired += _ => shots++);
        Views.Show(window, "Question", "Is all well?", "YES", "NO");
        table.Run(1);
        // Both presses fall on the same pixel: the first closes the window, by its confirm button
        // or, for the settings, by the point (500, 500), and the second must reach the table
        // beneath.
        var place = window == Prompt ? ClientFixture.PixelOf(Part(Prompt, "Panel/Buttons/Confirm")) : new Vector2(500);
        Hold(0.06f);
        table.Run(0.3f);
        Assert.False(Views.GetViewActive(window));
        Hold(1.5f);
        table.Settle();
        Assert.NotEqual(0, shots);

        void Hold(float seconds)
        {
            table.Game.Input.Point(place, true);
            table.Run(seconds);
            table.Game.Input.Point(place, false);
            table.RunFrame();
        }
    }

    [Fact]
    public void A_refused_charm_or_lucky_bag_is_not_shown_as_granted()
    {
        const int LockOn = 2001;
        using var table = new TableFixture();
        string left = table.Game.TextOf(TableView, "LuckyBag/Label");
        // The answer is handed to the client directly, with Ret = 1 for a refusal, so the data
        // beside it must not reach the label.
        Self.Receive(MsgId.CcEntityExtendCmd, new ExtendCmdResp { Ret = 1, CmdId = LuckyBagFeature.Ask, CmdData = "100,0,0" });
        Assert.Equal(left, table.Game.TextOf(TableView, "LuckyBag/Label"));

        table.OnServer((world, _) => world.Tables.Set(new Config_UnitsSkillBasis { UID = LockOn }));
        table.Game.Click(TableView, "Actions/Lock");
        table.Settle();
        Assert.False(Says(Tip, "Locked on"));
    }

    [Fact]
    public void What_concerns_another_player_changes_neither_seat_nor_name_of_the_own()
    {
        using var table = new TableFixture(isLively: true);
        // Other players come by themselves at a lively table. Without a second taken seat the
        // search for one below would throw.
        table.RunUntil(() => Table!.FishingGunAgent.Count(gun => gun.IsInit) > 1);
        var (name, gun, bet) = (Me.Nickname, Me.GunId, table.Game.TextOf(TableView, Bet));
        long other = Table!.FishingGunAgent.First(seat => seat is { IsInit: true, Oneself: false }).Own!.NetId;

        table.OnServer((_, seat) =>
        {
            // These messages would change the player's own bet, gun, mode and name, but they are
            // addressed to the other's id.
            seat.Table.Room.PushTo(other, MsgId.CcGambleSetMultiple, new CC_GambleSetMultipleResp { Mutiple = 50, Cannon = 50 });
            seat.Table.Room.PushTo(other, MsgId.CcPlayerChangeGun, new CC_PlayerChangeGunResp { GunId = 3010 });
            seat.Table.Room.PushTo(other, MsgId.CcPlayerSwitchDoubleMode, new CC_PlayerSwitchDoubleModeResp { DoubleOn = true });
            seat.Table.Room.PushTo(other, MsgId.CbRoleChangeInfo, new CB_RoleChangeInfoResp { NickName = "Somebody" });
        });
        table.Settle();

        Assert.Equal((name, gun, gun, bet, false), (Me.Nickname, Me.GunId, Gun.FishingGun, table.Game.TextOf(TableView, Bet), Me.IsDouble));
        Assert.False(Find("Actions/Double/Dial").Object.IsActive);
        // The new name has reached the other avatar, which shows that the checks above did not
        // pass merely because nothing arrived.
        Assert.Equal("Somebody", ((ZqNetWork.Avatar)ZqNetWork.Gate.Instance.FindEntity(other)!).Nickname);
    }

    [Fact]
    public void Automatic_fire_lasts_as_long_as_the_day_has_time_for_it_and_rests_behind_a_window()
    {
        const int Settings = 3031;
        using var table = new TableFixture();
        table.RunUntil(() => table.Game.TextOf(TableView, "Actions/Auto/Label") == "Auto 30:00");

        table.Game.Click(TableView, "Actions/Auto");
        // The prefix fits 29:50 to 29:59, so the exact frame in which the first bullets fly does
        // not matter.
        table.RunUntil(() => Gun.Bullets.Count > 0 && table.Game.TextOf(TableView, "Actions/Auto/Label").StartsWith("Stop 29:5"));
        table.Game.Click(TableView, "Settings");
        table.RunUntil(() => Views.GetViewActive(Settings) && Gun.Bullets.Count == 0);
        string left = table.Game.TextOf(TableView, "Actions/Auto/Label");
        table.Run(3);
        // Behind the window the label must stand still for three seconds and the server must not
        // count either, so no free time is lost.
        Assert.Equal((0, left, false), (Gun.Bullets.Count, table.Game.TextOf(TableView, "Actions/Auto/Label"), table.OnServer((_, seat) => seat.Angler.UsesFreeAutoAttack)));

        table.Game.Input.Press(Engine.ControlKeys.Escape);
        table.RunUntil(() => Gun.Bullets.Count > 0 && table.OnServer((_, seat) => seat.Angler.UsesFreeAutoAttack));
        table.Game.Server.World.Hurry(TimeSpan.FromMinutes(30), TimeSpan.FromSeconds(10));
        table.Game.Click(TableView, "Actions/Auto");
        table.RunUntil(() => table.Game.TextOf(TableView, "Actions/Auto/Label") == "Auto 0:00");
        // With the label at 0:00, a further press must bring the tip and leave automatic fire off.
        table.Game.Click(TableView, "Actions/Auto");
        table.Game.Await(Tip, "used up");
        Assert.False(Gun.AutoAttack);
    }

    [Fact]
    public void Escape_asks_before_it_leaves_unless_it_was_meant_for_a_window_that_has_just_closed()
    {
        using var table = new TableFixture();
        NylUiMgr.Instance.Show(Guns);
        table.RunUntil(() => Views.GetViewActive(Guns));
        table.Run(0.3f);
        NylUiMgr.Instance.Hide(Guns);
        table.Run(0.1f);
        // A tenth of a second after the window has gone, the key still counts as meant for it. The
        // second that follows gives a wrong prompt time to appear.
        table.Game.Input.Press(Engine.ControlKeys.Escape);
        table.Run(1);
        Assert.False(Views.GetViewActive(Prompt));

        table.Game.Input.Press(Engine.ControlKeys.Escape);
        table.Game.Click(Prompt, "CANCEL");
        table.Run(1);
        Assert.True(Views.GetViewActive(TableView));
        table.Game.Input.Press(Engine.ControlKeys.Escape);
        table.Game.Click(Prompt, "LEAVE");
        table.RunUntil(() => Views.GetViewActive(Lobby));
    }

    [Fact]
    public void Who_has_no_gold_but_in_his_safe_is_sent_there()
    {
        using var table = new TableFixture();
        // Password, entry and deposit build on one another, so each is answered by the server
        // before the next is sent.
        Me.OnWarehouseModifyPassword("", "sesame88", "");
        table.Settle();
        Me.OnWarehouseAuth("sesame88");
        table.Settle();
        Me.OnWarehouseOperation(BankOp.Deposit, Me.GambleGold - 5);
        table.RunUntil(() => GoldText == "5");
        table.Tap(new(900, 600));
        table.Game.Await(Prompt, "There is more in your safe.");
        table.Game.Click(Prompt, "SAFE");
        table.Game.Await(242031);
    }

    [Fact]
    public void Who_has_no_gold_but_in_his_orders_is_sent_there()
    {
        const int market = 240031, wage = 10_000;
        using var table = new TableFixture();
        // Leaves the wage and five more: of 50,000 gold, 39,995 would go and 10,005 stay. The
        // order then binds 10,000, which brings the display to 5.
        table.OnServer((world, seat) => world.Belongings.Take(seat.Role, world.Belongings.Money(ZqCurrencyType.GambleGold, seat.Role.Gold - wage - 5)));
        ZqNetWork.Gate.Instance.DoEmployerPublish(TableFixture.Clownfish, 1, 0, 0, wage, true);
        table.RunUntil(() => GoldText == "5");
        table.Tap(new(900, 600));
        table.Game.Await(Prompt, "your orders at the market");
        table.Game.Click(Prompt, "MY ORDERS");
        table.Game.Await(market, "Your order: 1 × Clownfish");
    }
}

/*
 * Plays through the market, the shop, the profile and the safe by clicking and typing in a running
 * client, against a server in the same process. Clicks go out through ClientFixture, and the tests
 * then wait for words on a view or for a state of the client's models, since answers take a while
 * to arrive. A second player acts through an Owner, and OnServer reaches into the server's world
 * to arrange or check what no button shows. The server's clock moves when a test hurries it, while
 * the client goes by the machine's clock; Later moves both together.
 */
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Server;
using Oxnyl.Tests.Bags;
using Q7GameMessage;
using Xunit;
using ZqNetWork;
using static Oxnyl.Tests.Bags.Things;
using static Oxnyl.Tests.ClientFixture;
using static Q7GameMessage.MsgId;

namespace Oxnyl.Tests.Trade;

/// <summary>Every request by the buttons that a player has for it, with a second player on the wire.</summary>
public sealed class TradeScreenTests : IDisposable
{
    const int Profile = 39031, Shop = 43031, MarketView = 240031, JobView = 241031, SafeView = 242031;

    /// <summary>
    /// The server's clock is stopped at the present moment, so that it starts level with the
    /// client's, which follows the machine. From another moment, times that the server sends would
    /// look long past or far off to the client.
    /// </summary>
    readonly ClientFixture _game = new(server: new() { Seed = 3, StoppedAt = DateTimeOffset.UtcNow });

    public TradeScreenTests() => _game.EnterLobby();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Two_players_trade_at_the_exchange_market()
    {
        using var other = new Owner(_game.Server, "other");
        other.Give(Tonic, 3);
        // The offer is put up by a bare request before the market is opened, so that the first
        // page fetched can already hold it.
        other.Ask(CbBoursePutawayItem, new CB_BoursePutawayItemReq { ItemGuid = other[Tonic], ItemCount = 3, ItemPerPrice = 333, SaleHour = 1 });
        _game.Open("Bottom/Market", MarketView);
        _game.Await(MarketView, "1 / 3");
        // The item is called Sea Tonic; typed in capitals, the search has to find it without
        // regard to case.
        _game.Type(MarketView, "Panel/Buy/Search", "TONIC");
        _game.Click(MarketView, "Sea Tonic");
        _game.Click(MarketView, "NEWEST FIRST");
        // Else the offers could still change places under the pointer.
        _game.AwaitAnswers();
        _game.Click(MarketView, "FOLLOW", "333");
        _game.Click(MarketView, "Followed");
        _game.Await(MarketView, "1 following");
        _game.Click(MarketView, "BUY", "333");
        _game.Click(AskAmount, "MAX");
        _game.Click(AskAmount, "BUY");
        // Three tonics at 333 cost 999, which leaves 19,001 of the first 20,000 gold.
        _game.TakeRewards(() => Count(Tonic) == 3 && Self.GambleGold == 19_001);
        _game.Await(MarketView, "Offers that you follow");
        _game.Click(MarketView, "Coming");
        _game.Click(MarketView, "FOLLOW");
        _game.Click(MarketView, "Awaited");
        _game.Click(MarketView, "UNFOLLOW");
        // The pattern wants exactly one entry: an offer that is no longer followed stays on the
        // page and only loses its mark.
        _game.RunUntil(() => Gate.Instance.BourseSys.BourseItemList is [{ IsAttent: false }]);

        _game.Click(MarketView, "Sell");
        _game.Click(MarketView, "ADD");
        _game.Click(Prompt, "ADD");
        _game.RunUntil(() => Gate.Instance.BourseSelfData.StallNum == 5);
        _game.Click(MarketView, "Coral Shard");
        _game.Type(MarketView, "Panel/Sell/Form/Count/Amount/Field", "10");
        _game.Click(MarketView, "PUT ON SALE");
        _game.Click(Prompt, "OFFER");
        // The stall's answer must be in before the other player buys, because his request takes
        // the offer's id from this client's model.
        _game.RunUntil(() => Gate.Instance.BourseSelfData.StallItemDict.Count == 1);
        // His answers are not read: his avatar would raise its events for this game's scripts.
        other.Client.Call(CbBourseBuyItem, new CB_BourseBuyItemReq { ItemGuid = Gate.Instance.BourseSelfData.StallItemDict[1].ItemData!.ItemGuid, ItemCount = 4 });
        // Ten were offered and four are bought, so six are left. The client learns this without a
        // click, from what the server sends about its stall.
        _game.RunUntil(() => Gate.Instance.BourseSelfData.StallItemDict[1].ItemData!.ItemCount == 6);
        _game.Await(Tip, "your stall has earned 200 gold");
        _game.Click(MarketView, "TAKE BACK");
        _game.RunUntil(() => Gate.Instance.BourseSelfData.StallItemDict.Count == 0);
        // Of 12 shards 10 went on sale and 6 came back, which makes 8. The gold is 19,001 plus 4 ×
        // 50, so neither the added stall nor the taking back has cost any.
        Assert.Equal((8, 19_201), (Count(Coral), Self.GambleGold));
        // The other began with 12 shards and 20,000 gold: 12 + 4 = 16, and 20,000 + 999 − 200 =
        // 20,799.
        Assert.Equal((16, 20_799), other.OnServer((world, role) => (world.Feature<BagFeature>().CountOf(role, Coral), role.Gold)));
        _game.Click(MarketView, "Records");
        _game.Await(MarketView, "4 × ");
        Assert.Empty(_game.Errors);
    }

    [Fact]
    public void Who_looks_at_his_stall_may_type_on_and_is_told_when_it_is_sold_out()
    {
        const string Field = "Panel/Sell/Form/Count/Amount/Field";
        using var other = new Owner(_game.Server, "other");
        // The offer is made past the screen, so that its answer changes the stall while the player
        // is already busy with the form.
        Gate.Instance.DoBoursePutawayItem(Self.SelfbagInfo!.ItemList.Find(item => item.ItemId == Coral)!.ItemGuid, 1, 100, 6);
        _game.Open("Bottom/Market", MarketView);
        _game.Click(MarketView, "Sell");
        _game.Click(MarketView, Field);
        // This empties the amount. An empty field is the state that a redrawn form would most
        // readily overwrite with a preset number.
        _game.Input.Press(ControlKeys.Backspace);
        _game.RunUntil(() => Gate.Instance.BourseSelfData.StallItemDict.Count == 1);
        other.Client.Call(CbBourseBuyItem, new CB_BourseBuyItemReq { ItemGuid = Gate.Instance.BourseSelfData.StallItemDict[1].ItemData!.ItemGuid, ItemCount = 1 });
        // The purchase has to be through before the stall is asked for; an earlier answer would
        // still hold the offer, and the wait below would depend on some later message.
        other.Client.Settle();
        Gate.Instance.DoBourseGetSelfStallInfo();
        _game.RunUntil(() => Gate.Instance.BourseSelfData.StallItemDict.Count == 0);
        // The stall has gone from no offer to one and back beneath the form, and the field must
        // still be as the player left it.
        Assert.Equal("", Find(MarketView, Field)!.GetComponent<InputField>()!.Content);
        _game.Await(Tip, "your stall has earned 100 gold");
    }

    [Fact]
    public void The_shop_asks_once_when_the_envelopes_have_emptied_behind_another_tab()
    {
        _game.Open("Right/Shop", Shop);
        _game.Click(Shop, "Envelopes");
        _game.Await(Shop, "They empty in");
        // Time passes for the client by the machine's clock.
        EntityDeal.Instance.Implementation(EntityEventType.RedPacketEnergyInfoTask, Self, 0, 1);
        _game.Click(Shop, "VIP");
        _game.AwaitAnswers();
        // Listening starts after AwaitAnswers, so that answers to requests made by opening the
        // tabs are not counted.
        using var asked = new HeardEvents(EntityEventType.ChargePrivilegeInfoTask);
        _game.RunUntil(() => asked.Events.Count > 0);
        // The moment of emptying stays in the past from now on. A shop that asked anew in each
        // frame, or after each answer, would be heard again during this time.
        _game.Run(5);
        Assert.Single(asked.Events);
    }

    [Fact]
    public void A_player_hires_and_is_hired()
    {
        _game.Open("Bottom/Market", MarketView);
        _game.Click(MarketView, "Workers");
        _game.Click(MarketView, "Greenling");
        _game.Click(MarketView, "HIRE", "Greenling");
        _game.Click(JobView, "POST");
        _game.Click(MarketView, "My work");
        Later("Your worker has 4 × Greenling to go");
        _game.Click(MarketView, "END JOB");
        _game.Click(Prompt, "END");
        // Ending the job early leaves him 60 gold poorer than at the start, and no more than that.
        _game.RunUntil(() => Self.GambleGold == 20_000 - 60);

        _game.Click(MarketView, "Jobs");
        _game.Click(MarketView, "POST AN ORDER");
        _game.Click(JobView, "Panel/Wage/Amount/Field");
        _game.Input.Type("50");
        _game.RunFrame();
        // Enter only ends the typing. The form has to stay open, as the total is read from it next
        // and POST is still to be clicked.
        _game.Input.Press(ControlKeys.Enter);
        _game.RunFrame();
        // The form is preset to five fish, so a wage of 50 each makes 250. The same five show in
        // the later order for Clownfish, which is posted without typing.
        Assert.Equal("250", _game.TextOf(JobView, "Panel/Total/Amount"));
        _game.Click(JobView, "I choose who");
        _game.Click(JobView, "POST");
        _game.Click(MarketView, "My work");
        // Each kind of posting is withdrawn once and then made again, which also shows that a
        // withdrawn one does not stand in the way of the next.
        _game.Click(MarketView, "WITHDRAW");
        _game.Await(MarketView, "will appear here");
        _game.Click(MarketView, "Jobs");
        _game.Click(MarketView, "POST AN ORDER");
        _game.Click(JobView, "I choose who");
        _game.Click(JobView, "POST");
        _game.Click(MarketView, "My work");
        // Applicants turn up only as time passes, so a plain Await would not do while the server's
        // clock stands still.
        Later("applies");
        _game.Click(MarketView, "ACCEPT");
        _game.Await(MarketView, "Your worker has 5 × Clownfish to go");

        _game.Click(MarketView, "Workers");
        _game.Click(MarketView, "OFFER MY WORK");
        _game.Click(JobView, "OFFER");
        _game.Click(MarketView, "My work");
        _game.Click(MarketView, "WITHDRAW", "You offer");
        _game.Click(MarketView, "Workers");
        _game.Click(MarketView, "OFFER MY WORK");
        _game.Click(JobView, "OFFER");
        Later("wants you to catch 8 × Greenling", Notice);
        _game.Click(Notice, "ACCEPT");
        _game.Await(Tip, "You are hired");
        // The catches are reported to the server directly, with no table played. The order was for
        // 8, so the eighth report is the one that ends the job.
        for (int i = 0; i < 8; i++)
            _game.OnServer((world, role) => world.Report(role, new Deed(DeedKind.Catch, 30, 2027)));
        _game.Await(Tip, "Your job is over");
        _game.Click(MarketView, "Records");
        _game.Click(MarketView, "Past jobs");
        _game.Await(MarketView, "You caught Greenling for");
        _game.Click(MarketView, "Jobs");
        _game.Click(MarketView, "APPLY", "Finn");
        _game.Click(Prompt, "APPLY");
        _game.Await(Tip, "You are hired: catch 10 × Clownfish");
        Assert.Empty(_game.Errors);
    }

    [Fact]
    public void A_player_uses_the_shop_and_changes_his_name()
    {
        using var friend = new Owner(_game.Server, "friend");
        // The present is sent before the shop is opened, and is looked for at the very end under
        // Presents.
        friend.Ask(CcPresentItem, new CC_PresentItemReq { RoleGuid = Self.Guid, ItemGuid = friend[Glass], ItemCount = 1 });
        _game.OnServer((world, role) =>
        {
            role.Of<Angler>().Energy = 10_000;
            world.Belongings.Give(role, new Goods(3001, 10));
            // The row is switched off before the shop first asks for its goods. Two offers cost
            // $30.00: Hoard must be gone and Crown must still be there.
            world.Tables.Row<Config_Recharge>(3)!.Enable = false;
        });
        _game.Open("Gold", Shop);
        _game.RunUntil(() => Find(Shop, "$30.00", "Hoard") == null && Find(Shop, "$30.00", "Crown") != null);
        _game.Click(Shop, "$3.00");
        _game.Await(Prompt, "Order 1001 for Captain's Card is open");
        _game.Click(Prompt, "OK");
        // No money moves in the test: the server is told that order 1001 has been paid, and
        // delivery follows from that.
        _game.OnServer((world, role) => world.Feature<Payments>().Complete(role, 1001));
        _game.Await(Tip, "Paid and delivered: Captain's Card");
        _game.Click(Shop, "VIP");
        _game.Await(Shop, "30 / 60");
        _game.Click(Shop, "COLLECT", "Captain's Card");
        // The card's gold brings the first 20,000 to 23,000, and the button has to read COLLECTED,
        // so that it cannot be collected twice unnoticed.
        _game.TakeRewards(() => Self.GambleGold == 23_000 && Find(Shop, "COLLECTED") != null);

        _game.Click(Shop, "Envelopes");
        _game.Await(Shop, "They empty in");
        Assert.False(CanOpen("Coral"));
        _game.OnServer((world, role) => world.Belongings.Give(role, world.Belongings.Money(ZqCurrencyType.Exp, 1)));
        // The gain in Exp must have reached the client before the tab is clicked again, or the
        // page would be drawn from the old state.
        _game.RunUntil(() => Self.Exp > 0);
        _game.Click(Shop, "Panel/Tabs/Envelopes");
        _game.Click(Shop, "OPEN", "Pearl");
        _game.Await(Tip, "This envelope is not full yet.");
        // As a table does.
        _game.OnServer((_, role) => role.Tell(CcGambleDataSync, new CC_GambleDataSync { GoldConsume = role.Of<Angler>().Energy }));
        _game.Click(Shop, "Panel/Tabs/Envelopes");
        // What another at the table has fired fills none of these.
        new Avatar(ZqAvatarType.Player).Receive(CcGambleDataSync, new CC_GambleDataSync { GoldConsume = 1_000_000 });
        _game.Click(Shop, "Panel/Tabs/Envelopes");
        Assert.False(CanOpen("Pearl"));
        _game.Click(Shop, "OPEN", "Coral");
        // The exchange below takes 10 envelopes, so more than that must have come out of this one.
        _game.TakeRewards(() => Self.GambleEnvelope > 10);
        // Once opened, the envelope is empty and must not offer itself again.
        Assert.False(CanOpen("Coral"));
        _game.Click(Shop, "EXCHANGE", "1,000 gold");
        _game.Await(Prompt, "Buy 1,000 gold for 10 envelopes?");
        _game.Click(Prompt, "BUY");
        _game.TakeRewards(() => Self.GambleGold == 24_000);
        _game.Await(Shop, "9 of 10 left today");
        _game.Click(Shop, "Lucky dips");
        _game.Click(Shop, "DRAW 10", "Silver");
        _game.Click(Prompt, "DRAW");
        // What the dips bring is left open here; that the gold differs from 24,000 is enough to
        // show that the draw went through.
        _game.TakeRewards(() => Self.GambleGold != 24_000);
        _game.Click(Shop, "DRAW", "Coral Garden");
        // A draw costs 10 shards and leaves 2, which is what the refusal of the next one has to
        // quote.
        _game.TakeRewards(() => Count(Coral) == 2);
        _game.Click(Shop, "DRAW", "Coral Garden");
        _game.Await(Tip, "This costs 10 coral shards, and you have 2.");
        _game.Click(Shop, "Records");
        _game.Await(Shop, "1,000 × ");
        _game.Click(Shop, "Presents");
        _game.Await(Shop, "From Visitor");
        _game.Click(Shop, "Panel/Close");

        _game.Open("Player", Profile);
        _game.Click(Profile, "CHANGE NAME");
        // One character is too short. The question stays open after the refusal, so the next
        // answer goes to the same window.
        _game.Answer("K");
        _game.Await(AskText, "2 to 16 characters");
        _game.Answer("Captain Kelp");
        // The name stands on two views at once, and both have to follow the change.
        _game.RunUntil(() => _game.TextOf(Profile, "Panel/Name") == "Captain Kelp" && _game.TextOf(Lobby, "Player/Name") == "Captain Kelp");
        // Another server may allow what looks like a tag.
        _game.OnServer((_, role) => role.Tell(CbRoleChangeInfo, new CB_RoleChangeInfoResp { NickName = "<b>Kelp" }));
        // The tag has to appear letter by letter, and not be swallowed as markup.
        _game.Await(Lobby, "<b>Kelp");
        _game.Click(Profile, "MOVE WEALTH");
        _game.Answer("5550100");
        _game.Answer("1234");
        _game.Await(Tip, "knows no phone numbers");
        // The amount is read inside the server's own action, so that it takes exactly what he has
        // at that moment.
        _game.OnServer((world, role) => world.Belongings.Take(role, new Goods(Gold, role.Gold)));
        Later("You have hardly any gold left", Prompt);
        Assert.Empty(_game.Errors);
    }

    [Fact]
    public void A_player_sends_gold_from_his_safe_and_the_next_account_sees_nothing_of_it()
    {
        using var friend = new Owner(_game.Server, "friend");
        _game.Open("Right/Safe", SafeView);
        _game.Await(SafeView, "needs a password first");
        _game.Type(SafeView, "Panel/Password/New", "kelp and coral");
        _game.Type(SafeView, "Panel/Password/Again", "kelp and carol");
        _game.Click(SafeView, "SAVE");
        _game.Await(SafeView, "not the same");
        // Refused passwords must not remain readable anywhere on the view.
        Assert.False(Says(SafeView, "kelp"));
        // After each refusal the keys lead through both fields anew.
        Enter("kelp", "kelp");
        // Four characters are fewer than the six required, though both fields agree.
        _game.Await(SafeView, "6 to 32 characters");
        Enter("kelp and coral", "kelp and coral");
        _game.Await(SafeView, "PUT IN 1,000");
        _game.Type(SafeView, "Panel/Gold/Amount/Field", "7000");
        _game.Click(SafeView, "PUT IN 7,000");
        _game.Type(SafeView, "Panel/Gold/Amount/Field", "500");
        _game.Click(SafeView, "TAKE OUT 500");
        // 7,000 in and 500 out leave 6,500 in the safe, and 20,000 − 7,000 + 500 = 13,500 in hand.
        _game.RunUntil(() => Kept() == "6,500" && Self.GambleGold == 13_500);
        _game.Click(SafeView, "Transfer");
        // The same query fetches players' pictures.
        Self.OnQueryRole($"{friend.Client.RoleGuid}", (int)ZqQueryPlayerSource.ViewInfo);
        _game.AwaitAnswers();
        // The wait comes first, since the check would pass by itself while the answer was still on
        // its way. An answer to somebody else's query must not open the question about sending
        // gold.
        Assert.False(Views.GetViewActive(Prompt));
        _game.Type(SafeView, "Panel/Transfer/Name", "Nobody");
        _game.Click(SafeView, "SEND");
        _game.Await(SafeView, "Nobody has this name");
        _game.Type(SafeView, "Panel/Transfer/Name", $"{friend.Client.UserId}");
        _game.Click(SafeView, "SEND");
        _game.Click(Prompt, "SEND");
        // No amount is typed, so the preset 1,000 is sent: 6,500 − 1,000 = 5,500. It arrives in
        // the friend's safe, not in his purse.
        _game.RunUntil(() => Kept() == "5,500");
        Assert.Equal(1000, friend.OnServer((_, role) => role.Of<Safe>().Gold));
        _game.Click(SafeView, "Records");
        _game.Await(SafeView, $"Visitor {friend.Client.UserId}");

        // Only the server's clock is moved. After these ten minutes it no longer accepts the
        // earlier unlocking, and the view has to ask for the password again.
        _game.Server.World.Hurry(TimeSpan.FromMinutes(10), TimeSpan.FromMinutes(10));
        _game.Click(SafeView, "Records");
        _game.Await(SafeView, "Please enter its password");
        _game.Type(SafeView, "Panel/Locked/Password", "a guess");
        _game.Click(SafeView, "OPEN");
        _game.Await(SafeView, "This is not the password");
        _game.Type(SafeView, "Panel/Locked/Password", "kelp and coral");
        _game.Click(SafeView, "OPEN");
        _game.RunUntil(() => Kept() == "5,500");
        _game.Click(SafeView, "Password");
        _game.Type(SafeView, "Panel/Password/Old", "kelp and coral");
        _game.Type(SafeView, "Panel/Password/New", "kelp and glass");
        _game.Type(SafeView, "Panel/Password/Again", "kelp and glass");
        _game.Click(SafeView, "SAVE");
        _game.Await(SafeView, "How much gold");
        // These two words begin the long passwords typed above, the mistyped one included, so one
        // search of the log covers them.
        Assert.DoesNotContain(_game.Lines, line => line.Contains("kelp and"));

        // The same client now logs in as another account. Gold, password state or an open view
        // left over from the first player would show up in the checks below.
        NylGameCore.Instance!.SceneMgr.BackToChose();
        _game.Await(LoginView);
        NylGameCore.Instance.GetRegistered()!.QuickEnter!.Click();
        Login.Instance.ReqLogin(1, 2, "next");
        _game.Await(Lobby);
        _game.Open("Right/Safe", SafeView);
        _game.Await(SafeView, "needs a password first");
        Assert.False(Says(SafeView, "5,500"));
        Assert.Empty(_game.Errors);

        string Kept() => _game.TextOf(SafeView, "Panel/Vault/Gold/Amount");
    }

    [Fact]
    public void A_first_password_can_be_set_at_a_server_with_other_error_codes()
    {
        _game.Open("Right/Safe", SafeView);
        _game.Await(SafeView, "needs a password first");
        // A token arrives although no password has been set. The client tries it, and the server's
        // own answer then leads the view to say that there is none yet.
        _game.OnServer((_, role) => role.Tell(CbWarehouseAuth, new CB_WarehouseAuthResp { Token = "stale" }));
        _game.Await(SafeView, "no password yet");
        // The code 7 stands for one that this client does not know. The way to a first password
        // must stay open all the same.
        _game.OnServer((_, role) => role.Tell(CbWarehouseFetchInfo, new CB_WarehouseFetchInfoResp { Ret = 7 }));
        _game.Click(SafeView, "SET A PASSWORD");
        _game.Await(SafeView, "SMS code");
        _game.Type(SafeView, "Panel/Password/New", "kelp and coral");
        _game.Type(SafeView, "Panel/Password/Again", "kelp and coral");
        // The form now shows a field for an SMS code. It is left empty, and saving must work
        // without it.
        _game.Click(SafeView, "SAVE");
        _game.Await(SafeView, "PUT IN 1,000");
        Assert.Empty(_game.Errors);
    }

    /// <summary>
    /// The button has to be there even when it cannot be pressed; if it is missing, the null throws
    /// and the test fails.
    /// </summary>
    static bool CanOpen(string envelope) => Find(Shop, "OPEN", envelope)!.GetComponent<Button>()!.Interactable;

    /// <summary>Time passes for the server as it does for the client.</summary>
    void Later(string words, int view = MarketView) => _game.RunUntil(() =>
    {
        // The words are looked for before any time passes, so what already stands on the view
        // costs no waiting. Otherwise each round moves the server and the client on by one second.
        if (Says(view, words))
            return true;
        _game.Server.World.Hurry(TimeSpan.FromSeconds(1));
        _game.Run(1);
        return false;
    }, what: words);

    /// <summary>
    /// No field is clicked here: the view must have put the focus on the first one itself. Enter
    /// leads from one field to the next and presses the button after the last, so the lines have to
    /// match the fields in number and order.
    /// </summary>
    void Enter(params string[] lines)
    {
        // The button that Enter presses takes a double press as one.
        _game.Run(0.5);
        foreach (string line in lines)
        {
            _game.Input.Type(line);
            // The text is given a frame of its own before Enter, and Enter one before the next
            // line, so that each key meets the field it is meant for.
            _game.RunFrame();
            _game.Input.Press(ControlKeys.Enter);
            _game.RunFrame();
        }
    }
}

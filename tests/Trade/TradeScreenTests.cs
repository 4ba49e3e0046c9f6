using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Server;
using Oxnyl.Tests.Bags;
using Q7GameMessage;
using Xunit;
using ZqNetWork;
using static Oxnyl.Tests.Bags.Things;
using static Q7GameMessage.MsgId;

namespace Oxnyl.Tests.Trade;

/// <summary>Every request by the buttons that a player has for it, with a second player on the wire.</summary>
public sealed class TradeScreenTests() : ScreenTests(new() { Seed = 3, StoppedAt = DateTimeOffset.UtcNow })
{
    const int Lobby = 1031, Profile = 39031, Shop = 43031, MarketView = 240031, JobView = 241031, SafeView = 242031;

    [Fact]
    public void Two_players_trade_at_the_exchange_market()
    {
        using var other = new Owner(Game.Server, "other");
        other.Give(Tonic, 3);
        other.Ask(CbBoursePutawayItem, new CB_BoursePutawayItemReq { ItemGuid = other[Tonic], ItemCount = 3, ItemPerPrice = 333, SaleHour = 1 });
        Game.Open("Bottom/Market", MarketView);
        Shown(MarketView, "1 / 3");
        Type(MarketView, "Buy/Search", "TONIC");
        Pick(MarketView, "Sea Tonic");
        Press(MarketView, "NEWEST FIRST");
        Press(MarketView, "FOLLOW", "333");
        Press(MarketView, "Followed");
        Shown(MarketView, "1 following");
        Press(MarketView, "BUY", "333");
        Press(AskAmount, "MAX");
        Press(AskAmount, "BUY");
        Gained(() => Count(Tonic) == 3 && Self.GambleGold == 19_001);
        Shown(MarketView, "Offers that you follow");
        Press(MarketView, "Coming");
        Press(MarketView, "FOLLOW");
        Press(MarketView, "Awaited");
        Press(MarketView, "UNFOLLOW");
        Game.RunUntil(() => Gate.Instance.BourseSys.BourseItemList is [{ IsAttent: false }]);

        Press(MarketView, "Sell");
        Press(MarketView, "ADD");
        Press(Prompt, "ADD");
        Game.RunUntil(() => Gate.Instance.BourseSelfData.StallNum == 5);
        Pick(MarketView, "Coral Shard");
        Type(MarketView, "Sell/Form/Count/Amount/Field", "10");
        Press(MarketView, "PUT ON SALE");
        Press(Prompt, "OFFER");
        Game.RunUntil(() => Gate.Instance.BourseSelfData.StallItemDict.Count == 1);
        // His answers are not read: his avatar would raise its events for this game's scripts.
        other.Client.Call(CbBourseBuyItem, new CB_BourseBuyItemReq { ItemGuid = Gate.Instance.BourseSelfData.StallItemDict[1].ItemData!.ItemGuid, ItemCount = 4 });
        Game.RunUntil(() => Gate.Instance.BourseSelfData.StallItemDict[1].ItemData!.ItemCount == 6);
        Told("your stall has earned 200 gold");
        Press(MarketView, "TAKE BACK");
        Game.RunUntil(() => Gate.Instance.BourseSelfData.StallItemDict.Count == 0);
        Assert.Equal((8, 19_201), (Count(Coral), Self.GambleGold));
        Assert.Equal((16, 20_799), other.OnServer((world, role) => (world.Feature<BagFeature>().CountOf(role, Coral), role.Gold)));
        Press(MarketView, "Records");
        Shown(MarketView, "4 × ");
        Assert.Empty(Game.Errors);
    }

    [Fact]
    public void A_player_hires_and_is_hired()
    {
        Game.Open("Bottom/Market", MarketView);
        Press(MarketView, "Workers");
        Press(MarketView, "Greenling");
        Press(MarketView, "HIRE", "Greenling");
        Press(JobView, "POST");
        Press(MarketView, "My work");
        Later("Your worker has 4 × Greenling to go");
        Press(MarketView, "END JOB");
        Press(Prompt, "END");
        Game.RunUntil(() => Self.GambleGold == 20_000 - 60);

        Press(MarketView, "Jobs");
        Press(MarketView, "POST AN ORDER");
        Press(JobView, "I choose who");
        Press(JobView, "POST");
        Press(MarketView, "My work");
        Press(MarketView, "WITHDRAW");
        Shown(MarketView, "will stand here");
        Press(MarketView, "Jobs");
        Press(MarketView, "POST AN ORDER");
        Press(JobView, "I choose who");
        Press(JobView, "POST");
        Press(MarketView, "My work");
        Later("applies");
        Press(MarketView, "ACCEPT");
        Shown(MarketView, "Your worker has 5 × Clownfish to go");

        Press(MarketView, "Workers");
        Press(MarketView, "OFFER MY WORK");
        Press(JobView, "OFFER");
        Press(MarketView, "My work");
        Press(MarketView, "WITHDRAW", "You offer");
        Press(MarketView, "Workers");
        Press(MarketView, "OFFER MY WORK");
        Press(JobView, "OFFER");
        Later("wants you to catch 8 × Greenling", Prompt);
        Press(Prompt, "ACCEPT");
        Told("You are hired");
        for (int i = 0; i < 8; i++)
            Game.OnServer((world, role) => world.Report(role, new Deed(DeedKind.Catch, 30, 2027)));
        Told("Your job is over");
        Press(MarketView, "Records");
        Press(MarketView, "Past jobs");
        Shown(MarketView, "You caught Greenling for");
        Press(MarketView, "Jobs");
        Press(MarketView, "APPLY", "Finn");
        Press(Prompt, "APPLY");
        Told("You are hired: catch 10 × Clownfish");
        Assert.Empty(Game.Errors);
    }

    [Fact]
    public void A_player_uses_the_shop_and_changes_his_name()
    {
        using var friend = new Owner(Game.Server, "friend");
        friend.Ask(CcPresentItem, new CC_PresentItemReq { RoleGuid = Self.Guid, ItemGuid = friend[Glass], ItemCount = 1 });
        Game.OnServer((world, role) =>
        {
            role.Of<Angler>().Energy = 10_000;
            world.Belongings.Give(role, new Goods(3001, 10));
            world.Tables.Row<Config_Recharge>(3)!.Enable = false;
        });
        Game.Open("Gold", Shop);
        Game.RunUntil(() => Find(Shop, "$30.00", "Hoard") == null && Find(Shop, "$30.00", "Crown") != null);
        Press(Shop, "$3.00");
        Shown(Prompt, "Order 1001 for Captain's Card is open");
        Press(Prompt, "OK");
        Game.OnServer((world, role) => world.Feature<Payments>().Complete(role, 1001));
        Told("Paid and delivered: Captain's Card");
        Press(Shop, "VIP");
        Shown(Shop, "30 / 60");
        Press(Shop, "COLLECT", "Captain's Card");
        Gained(() => Self.GambleGold == 23_000 && Find(Shop, "COLLECTED") != null);

        Press(Shop, "Envelopes");
        Shown(Shop, "They empty in");
        Press(Shop, "OPEN", "Pearl");
        Told("not full yet");
        Press(Shop, "OPEN", "Coral");
        Gained(() => Self.GambleEnvelope > 10);
        Press(Shop, "EXCHANGE", "1,000 gold");
        Press(Prompt, "EXCHANGE");
        Gained(() => Self.GambleGold == 24_000);
        Shown(Shop, "9 of 10 left today");
        Press(Shop, "Lucky dips");
        Press(Shop, "DRAW 10", "Silver");
        Press(Prompt, "DRAW");
        Gained(() => Self.GambleGold != 24_000);
        Press(Shop, "DRAW", "Coral Garden");
        Gained(() => Count(Coral) == 2);
        Press(Shop, "DRAW", "Coral Garden");
        Told("This costs 10 coral shards, and you have 2.");
        Press(Shop, "Records");
        Shown(Shop, "1,000 × ");
        Press(Shop, "Presents");
        Shown(Shop, "From Visitor");
        Game.Click(Shop, "Panel/Close");

        Game.Open("Player", Profile);
        Press(Profile, "CHANGE NAME");
        Answer("K", "CHANGE");
        Shown(AskText, "2 to 16 characters");
        Answer("Captain Kelp", "CHANGE");
        Game.RunUntil(() => Game.TextOf(Profile, "Panel/Name") == "Captain Kelp" && Game.TextOf(Lobby, "Player/Name") == "Captain Kelp");
        Press(Profile, "MOVE WEALTH");
        Answer("5550100", "NEXT");
        Answer("1234", "MOVE");
        Told("knows no phone numbers");
        Game.OnServer((world, role) => world.Belongings.Take(role, new Goods(Gold, role.Gold)));
        Later("Your gold has run out", Prompt);
        Assert.Empty(Game.Errors);
    }

    [Fact]
    public void A_player_sends_gold_from_his_safe_and_the_next_account_sees_nothing_of_it()
    {
        using var friend = new Owner(Game.Server, "friend");
        Game.Open("Right/Safe", SafeView);
        Shown(SafeView, "needs a password first");
        Type(SafeView, "Password/New", "kelp and coral");
        Type(SafeView, "Password/Again", "kelp and carol");
        Press(SafeView, "SAVE");
        Shown(SafeView, "not the same");
        Assert.DoesNotContain(Below<Text>(Views.GetViewTransform(SafeView)), text => text.Content.Contains("kelp"));
        // After each refusal the keys lead through both fields anew.
        Enter("kelp", "kelp");
        Shown(SafeView, "6 to 32 characters");
        Enter("kelp and coral", "kelp and coral");
        Shown(SafeView, "PUT IN 1,000");
        Type(SafeView, "Gold/Amount/Field", "7000");
        Press(SafeView, "PUT IN 7,000");
        Type(SafeView, "Gold/Amount/Field", "500");
        Press(SafeView, "TAKE OUT 500");
        Game.RunUntil(() => Kept() == "6,500" && Self.GambleGold == 13_500);
        Press(SafeView, "Transfer");
        // The same query fetches players' pictures.
        Self.OnQueryRole($"{friend.Client.RoleGuid}", (int)ZqQueryPlayerSource.ViewInfo);
        Settle();
        Assert.False(Views.GetViewActive(Prompt));
        Type(SafeView, "Transfer/Name", "Nobody");
        Press(SafeView, "SEND");
        Shown(SafeView, "Nobody has this name");
        Type(SafeView, "Transfer/Name", $"{friend.Client.UserId}");
        Press(SafeView, "SEND");
        Press(Prompt, "SEND");
        Game.RunUntil(() => Kept() == "5,500");
        Assert.Equal(1000, friend.OnServer((_, role) => role.Of<Safe>().Gold));
        Press(SafeView, "Records");
        Shown(SafeView, $"Visitor {friend.Client.UserId}");

        Game.Server.World.Hurry(TimeSpan.FromMinutes(10), TimeSpan.FromMinutes(10));
        Press(SafeView, "Records");
        Shown(SafeView, "Please enter its password");
        Type(SafeView, "Locked/Password", "a guess");
        Press(SafeView, "OPEN");
        Shown(SafeView, "This is not the password");
        Type(SafeView, "Locked/Password", "kelp and coral");
        Press(SafeView, "OPEN");
        Game.RunUntil(() => Kept() == "5,500");
        Press(SafeView, "Password");
        Type(SafeView, "Password/Old", "kelp and coral");
        Type(SafeView, "Password/New", "kelp and glass");
        Type(SafeView, "Password/Again", "kelp and glass");
        Press(SafeView, "SAVE");
        Shown(SafeView, "How much gold");
        Assert.DoesNotContain(Game.Lines, line => line.Contains("kelp and"));

        NylGameCore.Instance!.SceneMgr.BackToChose();
        Game.RunUntil(() => Views.GetViewActive(64031));
        NylGameCore.Instance.GetRegistered()!.QuickEnter!.Click();
        Login.Instance.ReqLogin(1, 2, "next");
        Game.RunUntil(() => Views.GetViewActive(Lobby));
        Game.Open("Right/Safe", SafeView);
        Shown(SafeView, "needs a password first");
        Assert.DoesNotContain(Below<Text>(Views.GetViewTransform(SafeView)), text => text.Content.Contains("5,500"));
        Assert.Empty(Game.Errors);

        static string? Kept() => Below<Text>(Views.GetViewTransform(SafeView)!.Find("Panel/Vault/Gold")).SingleOrDefault()?.Content;
    }

    [Fact]
    public void A_first_password_can_be_set_at_a_server_with_other_error_codes()
    {
        Game.Open("Right/Safe", SafeView);
        Shown(SafeView, "needs a password first");
        Game.OnServer((_, role) => role.Tell(CbWarehouseAuth, new CB_WarehouseAuthResp { Token = "stale" }));
        Shown(SafeView, "no password yet");
        Game.OnServer((_, role) => role.Tell(CbWarehouseFetchInfo, new CB_WarehouseFetchInfoResp { Ret = 7 }));
        Press(SafeView, "SET A PASSWORD");
        Shown(SafeView, "SMS code");
        Type(SafeView, "Password/New", "kelp and coral");
        Type(SafeView, "Password/Again", "kelp and coral");
        Press(SafeView, "SAVE");
        Shown(SafeView, "PUT IN 1,000");
        Assert.Empty(Game.Errors);
    }

    static bool Says(int view, string words) => Views.GetViewActive(view) && Below<Text>(Views.GetViewTransform(view)).Any(text => text.Content.Contains(words));

    static void Type(int view, string path, string text) => Views.GetViewTransform(view)!.Find("Panel/" + path)!.Object.GetComponent<InputField>()!.Content = text;

    void Shown(int view, string words) => Game.RunUntil(() => Says(view, words), what: words);

    /// <summary>The server's time passes by seconds, and the client hears of each before the next.</summary>
    void Later(string words, int view = MarketView) => Game.RunUntil(() =>
    {
        if (Says(view, words))
            return true;
        Game.Server.World.Hurry(TimeSpan.FromSeconds(1));
        Settle();
        return false;
    }, what: words);

    new void Press(int view, string label, string? row = null)
    {
        Settle();
        base.Press(view, label, row);
    }

    void Enter(params string[] lines)
    {
        foreach (string line in lines)
        {
            Game.Input.Type(line);
            Game.RunFrame();
            Game.Input.Press(ControlKeys.Enter);
            Game.RunFrame();
        }
    }

    void Answer(string text, string button)
    {
        Game.RunUntil(() => Find(AskText, button) != null);
        Type(AskText, "Field", text);
        Press(AskText, button);
    }
}

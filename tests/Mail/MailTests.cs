/*
 * Follows letters from their sending on the server to their listing, reading, taking and deletion.
 * Two tests drive the whole game client through its views and compare what it shows; the others
 * send the mail messages themselves with raw clients, each against a server of its own. Letters
 * are sent through the server's MailFeature while the world is held, and the result is read back
 * from the client's view, from the answers or from the role on the server.
 */
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Server;
using Oxnyl.Tests.Server;
using Q7GameMessage;
using Xunit;
using ZqNetWork;
using static Oxnyl.Tests.ClientFixture;

namespace Oxnyl.Tests.Mail;

public sealed class MailTests
{
    /// <summary>
    /// Mail is the id of a view, as Open, Click and TextOf take it; Gold is the id of an item.
    /// </summary>
    const int Mail = 200031, Gold = 1001;

    [Fact]
    public void A_player_reads_takes_and_deletes_and_the_lobby_counts_what_waits()
    {
        using var game = new ClientFixture();
        game.EnterLobby();
        game.RunUntil(() => game.NewsOf("Bottom/Mail") == "2");
        long gold = Self.GambleGold;

        game.Open("Bottom/Mail", Mail);
        game.RunUntil(() => Letter("Paper/Words").StartsWith("Good to have you"));
        // Both clicks are raised before the client runs again, so the second comes while the first
        // is unanswered. The gain of exactly 5000 and the hidden tip show that it neither pays
        // twice nor brings up an error.
        var take = Part(Mail, "Panel/Letter/Open/Take").Object.GetComponent<Button>()!;
        take.Clicked.Raise();
        take.Clicked.Raise();
        game.RunUntil(() => Views.GetViewActive(Rewards) && game.NewsOf("Bottom/Mail") == "1");
        Assert.Equal(gold + 5000, Self.GambleGold);
        Assert.False(Views.GetViewActive(Tip));
        Views.Hide(Rewards);

        game.Click(Mail, "Panel/Letter/Open/Delete");
        game.Click(Prompt, "Panel/Buttons/Confirm");
        // The next letter opens by itself and thereby counts as read, which leaves no news: an
        // empty text, not "0".
        game.RunUntil(() => Letter("Title") == "How to catch a fish" && game.NewsOf("Bottom/Mail") == "");

        game.OnServer((world, role) =>
        {
            for (int i = 1; i <= 20; i++)
                world.Feature<MailFeature>().Send(role, $"<b>{i}", "Hello");
        });
        // The letter that he reads has moved to the next page.
        game.RunUntil(() => game.TextOf(Mail, "Panel/Pager/Label") == "1 / 2" && game.NewsOf("Bottom/Mail") == "20");
        // A list that changes under the reader must not swap the letter he has open, or his next
        // click on Delete would hit another one.
        Assert.Equal("How to catch a fish", Letter("Title"));
        game.Click(Mail, "Panel/Pager/Next");
        game.RunUntil(() => game.TextOf(Mail, "Panel/Pager/Label") == "2 / 2");
        game.Click(Mail, "Panel/Letter/Open/Delete");
        game.Click(Prompt, "Panel/Buttons/Confirm");
        // A page holds 20 letters: the 20 new ones and the old one made two pages, and without the
        // old one a single page is left. The view then falls back to the newest letter.
        game.RunUntil(() => game.TextOf(Mail, "Panel/Pager/Label") == "1 / 1" && Letter("Title") == "<b>20");
        Assert.Empty(game.Errors);

        string Letter(string path) => game.TextOf(Mail, "Panel/Letter/Open/" + path);
    }

    [Fact]
    public void A_heap_of_new_mail_is_counted_without_being_fetched()
    {
        using var game = new ClientFixture();
        game.EnterLobby();
        game.RunUntil(() => game.NewsOf("Bottom/Mail") == "2");
        // Listening starts only now, so whatever was fetched on entering the lobby does not count.
        using var fetched = new HeardEvents(EntityEventType.GetMailList, EntityEventType.GetMailListPaged);
        game.OnServer((world, role) =>
        {
            for (int i = 0; i < 30; i++)
                world.Feature<MailFeature>().Send(role, "Spam", "");
        });
        game.RunUntil(() => game.NewsOf("Bottom/Mail") == "32");
        // A fetch that is still under way would otherwise be missed by the check below.
        game.AwaitAnswers();
        Assert.Equal("", fetched.Take());
    }

    [Fact]
    public async Task What_is_attached_is_given_once_and_to_its_receiver_only()
    {
        // Without starting gold, the sums at the end consist of the attachment alone.
        await using var server = LocalServer.Start(new() { FirstGold = 0 });
        using var owner = RawClient.Enter(server, "owner");
        using var thief = RawClient.Enter(server, "thief");
        long guid = List(owner)[0].MailGuid;

        // The order of these requests matters. The stranger asks while the goods are still there
        // to be taken, and the deletion is tried before the goods are collected, since only then
        // can it be refused for them.
        Assert.Equal([(int)MailError.Gone], Ask(thief, take: true).Errors);
        Assert.Equal([(int)MailError.StillAttached], Ask(owner, take: false).Errors);
        Assert.True(Ask(owner, take: true).One<BC_MailAcquireOrDeleteResp>(MsgId.CbMailAcquireOrDelete).IsAcquireOp);
        Assert.Equal([(int)GameError.AlreadyCollected], Ask(owner, take: true).Errors);
        Assert.Equal((5000, 0), (server.World.Roles.Find(owner.RoleGuid)!.Gold, server.World.Roles.Find(thief.RoleGuid)!.Gold));

        // Uses the guid of the owner's letter whichever client asks.
        Heard Ask(RawClient client, bool take)
        {
            client.Call(MsgId.CbMailAcquireOrDelete, new CB_MailAcquireOrDeleteReq { MailGuid = guid, IsAcquireOp = take });
            return client.Settle();
        }
    }

    [Fact]
    public async Task Mail_waits_for_who_is_away_and_runs_out_after_thirty_days()
    {
        await using var server = LocalServer.Start();
        var world = server.World;
        long guid;
        using (var first = RawClient.Enter(server, "mine"))
            guid = first.RoleGuid;
        // The server notices the closed connection a little later; sending before that would reach
        // a player who is still online.
        Wait.Until(() => !world.Roles.Find(guid)!.IsOnline);
        world.Hurry(TimeSpan.FromDays(20), TimeSpan.FromDays(20));
        lock (world.Sync)
            world.Feature<MailFeature>().Send(world.Roles.Find(guid)!, "A fortune", "", new Goods(Gold, 3_000_000_000));
        world.Hurry(TimeSpan.FromDays(11), TimeSpan.FromDays(11));

        using var again = RawClient.Enter(server, "mine");
        // 31 days have passed since the role was made, so its first letters have run out, while
        // the fortune is only 11 days old.
        var mail = Assert.Single(List(again));
        again.Call(MsgId.CbMailReadContent, new CB_MailReadContentReq { MailGuid = mail.MailGuid });
        // The amount is beyond an int, so it is spread over several lines and has to be added up
        // as long.
        Assert.Equal(3_000_000_000, again.Settle().One<BC_MailReadContentResp>(MsgId.CbMailReadContent).ItemList.Sum(line => (long)line.ItemCount));
    }

    [Fact]
    public async Task More_than_a_bag_holds_comes_in_mails_that_each_fit()
    {
        await using var server = LocalServer.Start();
        using var owner = new Bags.Owner(server, "owner");
        // Taken before the heap is sent, because all later numbers are differences from these.
        int before = List(owner.Client).Count, had = owner.Count(Bags.Things.Waders), free = owner.Bag.ItemList.Count(item => item.IsNullItem());
        lock (server.World.Sync)
            server.World.Feature<MailFeature>().Send(server.World.Roles.Find(owner.Guid)!, "A heap", "", new Goods(Bags.Things.Waders, 500));

        // New letters come first in the list, so leaving out the last ones skips those that were
        // there before.
        foreach (var mail in List(owner.Client).SkipLast(before))
            owner.Client.Call(MsgId.CbMailAcquireOrDelete, new CB_MailAcquireOrDeleteReq { MailGuid = mail.MailGuid, IsAcquireOp = true });
        owner.Client.Settle();
        int taken = owner.Count(Bags.Things.Waders) - had;
        // A letter that no longer fits leaves its places empty, so up to six may stay free.
        Assert.InRange(taken, free - 6, free);
        // Nothing is lost: with 40 taken, 460 would still have to wait in the letters.
        Assert.Equal(500 - taken, owner.OnServer((world, role) =>
            world.Feature<MailFeature>().Waiting(role).Where(goods => goods.ItemId == Bags.Things.Waders).Sum(goods => goods.Count)));
    }

    /// <summary>
    /// Answers newest first, which callers rely on when they take the first letter or skip the old
    /// ones at the end.
    /// </summary>
    static IList<PbMailSimpleInfo> List(RawClient client)
    {
        client.Call(MsgId.CbGetMailList, new CB_GetMailListReq());
        return client.Settle().One<BC_GetMailListResp>(MsgId.CbGetMailList).MailList;
    }
}

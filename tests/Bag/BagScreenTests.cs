/*
 * Plays the bag, gear and store windows of a client against a test server, pressing buttons by
 * their labels and waiting for the outcome. The fixture enters the lobby before each test; then
 * Click and Answer act, while RunUntil, Await and TakeRewards let the game run until the expected
 * state, text or rewards are there. The two long tests are one continuous story each, in which
 * counts, gems and gold carry over from step to step, so a changed step shifts the numbers after
 * it. Further tests cover windows that close early, the shown size of the bag and a chat command.
 */
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Server;
using Q7GameMessage;
using Xunit;
using ZqNetWork;
using static Oxnyl.Tests.Bags.Things;
using static Oxnyl.Tests.ClientFixture;

namespace Oxnyl.Tests.Bags;

/// <summary>Every request by the buttons that a player has for it.</summary>
public sealed class BagScreenTests : IDisposable
{
    const int BagView = 220031, GearView = 221031, Choose = 222031, Store = 43031;

    /// <summary>
    /// The prices in the first test are counted down from these 500 gems.
    /// </summary>
    readonly ClientFixture _game = new(server: new() { Seed = 3, FirstGems = 500 });

    public BagScreenTests() => _game.EnterLobby();

    /// <summary>
    /// Read afresh at each use, because after a change of account Self has another bag.
    /// </summary>
    static BagManager Bag => Self.SelfbagInfo!;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_player_uses_keeps_makes_sells_gives_and_buys()
    {
        using var friend = new Owner(_game.Server, "friend");
        // The present is addressed by typing a name, so the test needs the one that the server
        // gave to this role.
        string name = friend.OnServer((_, role) => role.Name);
        _game.Open("Bottom/Bag", BagView);
        _game.Click(BagView, "Small Chest");
        _game.Click(BagView, "USE");
        _game.Click(AskAmount, "MAX");
        _game.Click(AskAmount, "USE");
        // MAX takes the three chests, which bring 6 Pearls and raise the Coral from 12 to 21.
        _game.TakeRewards(() => Count(SmallChest) == 0 && Count(Pearls) == 6 && Count(Coral) == 21);

        _game.Click(BagView, "Lock Charm");
        _game.Click(BagView, "USE BY SPACE BAR");
        // The button changes its label once the item is assigned, so finding this one proves that
        // the click before it worked.
        _game.Click(BagView, "NOT BY SPACE BAR");
        _game.Click(BagView, "PUT AWAY");
        _game.RunUntil(() => Count(LockCharm) == 0);
        _game.Click(BagView, "SORT");
        // Sorted means without gaps: after the first empty place no item may follow.
        _game.RunUntil(() => Bag.ItemList.SkipWhile(item => !item.IsNullItem()).All(item => item.IsNullItem()));
        _game.Click(BagView, "Warehouse");
        _game.Click(BagView, "TAKE OUT");
        _game.Click(BagView, "ENLARGE");
        _game.Click(Choose, "80 more places");
        _game.Click(Prompt, "BUY");
        // The 80 places bring the warehouse from 40 to 120 and cost 100 of the 500 gems. Taking
        // the charms out has emptied it again.
        _game.RunUntil(() => Count(LockCharm) == 5 && _game.TextOf(BagView, "Panel/Shelf/Used/Label") == "0 of 120 places" && Self.GambleGem == 400);

        _game.Click(BagView, "Workshop");
        _game.Click(BagView, "MAKE", "Coral Ring");
        _game.Click(AskAmount, "MAKE");
        _game.TakeRewards(() => Count(Ring) == 1);
        _game.Click(BagView, "MAKE ALL", "Sea Glass");
        _game.Click(Prompt, "MAKE");
        // The ring and two pieces of Glass use up 18 of the 21 Coral, and the 3 left don't make
        // another piece.
        _game.TakeRewards(() => Count(Glass) == 6 && Count(Coral) == 3);
        _game.Click(BagView, "Bag");
        _game.Click(BagView, "Coral Ring");
        _game.Click(BagView, "TAKE APART");
        _game.Click(Prompt, "TAKE APART");
        // Taking the ring apart gives back 5 Coral, 3 + 5 = 8.
        _game.TakeRewards(() => Count(Ring) == 0 && Count(Coral) == 8);
        _game.Click(BagView, "Raw Fire Opal");
        _game.Click(BagView, "MERGE 3");
        _game.Click(Prompt, "MERGE");
        _game.TakeRewards(() => Count(CutOpal) == 1);
        // Gold is read just before the sale, as earlier steps may have moved it. Six pieces at 60
        // bring the 360 awaited below.
        long gold = Self.GambleGold;
        _game.Click(BagView, "Sea Glass");
        _game.Click(BagView, "SELL");
        _game.Click(Prompt, "SELL");
        _game.RunUntil(() => Count(Glass) == 0 && Self.GambleGold == gold + 360);

        _game.Click(BagView, "Frenzy Shell");
        _game.Click(BagView, "GIVE");
        _game.Answer(name);
        _game.Click(AskAmount, "GIVE");
        _game.Await(Tip, "Your present has arrived: 1 of 10");
        friend.Client.Settle();
        Assert.Equal((4, 6), (Count(FrenzyShell), friend.Count(FrenzyShell)));
        // Both sides ask for the friendship. Once it stands, GIVE offers the friend in a list,
        // where before the name had to be typed.
        friend.Ask(MsgId.CbAddFriend, new CB_AddFriendReq { Guid = Self.Guid });
        Self.AddFriend(friend.Guid);
        _game.RunUntil(() => Self.FriendMgr!.Friends.Talks.Count > 0);
        // With the friend's bag full, the present must end in a message and the Cutlass can't
        // arrive.
        friend.FillBag();
        _game.Click(BagView, "Cutlass");
        _game.Click(BagView, "GIVE");
        _game.Click(Choose, name);
        _game.Click(Prompt, "GIVE");
        _game.Await(Tip, "That player's bag is full.");

        _game.Click(BagView, "STORE");
        _game.Click(Store, "BUY", "Captain's Chest");
        _game.Click(AskAmount, "MAX");
        _game.Click(AskAmount, "BUY");
        // The daily limit ends at two chests, so MAX buys both and the button gives way to SOLD
        // OUT.
        _game.TakeRewards(() => Count(CaptainsChest) == 2 && Find(Store, "SOLD OUT") != null);
        _game.Click(Store, "Materials");
        _game.Click(Store, "BUY", "Sea Glass");
        _game.Click(Choose, "2 gems each");
        _game.Click(AskAmount, "BUY");
        // Two chests at 24 gems make 48, and one Glass paid in gems costs 2 more, which leaves
        // 350.
        _game.TakeRewards(() => Count(Glass) == 1 && Self.GambleGem == 400 - 48 - 2);
        _game.Click(Store, "Exchange");
        _game.Click(Store, "EXCHANGE", "Old Scroll");
        _game.Click(Prompt, "BUY");
        _game.TakeRewards(() => Count(Scroll) == 1);
        _game.Click(Store, "EXCHANGE", "Old Scroll");
        // The first scroll took 4 of the 6 Pearls, so the second is refused with the 2 that
        // remain.
        _game.Await(Tip, "This costs 4 pearls, and you have 2.");
        Assert.Empty(_game.Errors);
    }

    [Fact]
    public void A_player_works_on_gear_and_skills_and_the_next_account_sees_nothing_of_it()
    {
        // These goods are what the later steps work on: a second weapon to swap levels with, a
        // stone to replace the opal, and Glass to pay for refining.
        _game.OnServer((world, role) => world.Belongings.Give(role, new Goods(RawSoul, 1), new Goods(Trident, 1), new Goods(Glass, 9)));
        _game.Open("Bottom/Gear", GearView);
        _game.Click(GearView, "Cutlass");
        _game.Click(GearView, "WEAR");
        _game.Await(Tip, "Score 0 → ");
        _game.Click(GearView, "RAISE TO +1");
        _game.Click(GearView, "RAISE TO +2");
        _game.Click(GearView, "SWAP LEVEL");
        _game.Click(Choose, "Tide Trident");
        // The Cutlass was at +2. That it offers +1 again shows that its level has gone to the
        // Trident.
        _game.RunUntil(() => Find(GearView, "RAISE TO +1") != null);
        _game.Click(GearView, "Stones");
        _game.Click(GearView, "SET");
        _game.Click(Choose, "Raw Fire Opal");
        _game.Click(GearView, "REPLACE");
        _game.Click(Choose, "Raw Sea Soul");
        _game.Await(Tip, "Life +40");
        _game.Click(GearView, "TAKE OUT");
        // Both stones are back in the bag: the opal returned when it was replaced, the soul when
        // it was taken out.
        _game.RunUntil(() => Count(RawOpal) == 3 && Count(RawSoul) == 1);
        _game.Click(GearView, "TAKE OFF");
        _game.RunUntil(() => Count(Cutlass) == 1 && _game.TextOf(GearView, "Panel/Equipment/Worn/Score") == "Score 0");

        _game.Click(GearView, "Tide Trident");
        _game.Click(GearView, "Refine");
        Refine(() => _game.Click(GearView, "REFINE", "Main"), AttributeSrcType.SaveNormal, "TAKE NEW", AttributeSrcType.Normal);
        Refine(() => _game.Click(GearView, "REFINE", "Entry"), AttributeSrcType.SaveSingleEntry, "TAKE NEW", AttributeSrcType.Entry);
        Refine(() => _game.Click(GearView, "ALL ENTRIES"), AttributeSrcType.SaveAllEntry, "TAKE NEW", AttributeSrcType.Entry);
        // 4 pieces from the start and 9 given make 13, and the three refinings together use 9.
        Assert.Equal(13 - 9, Count(Glass));

        _game.Click(GearView, "Skills");
        _game.Click(GearView, "RAISE", "Harpoon");
        _game.Await(Tip, "Harpoon is level 2 now.");
        _game.Click(GearView, "KEY 1");
        _game.RunUntil(() => Self.BasisSkill!.Skills[221001].SkillBtnType == (int)ZqSkillBtnType.BtnA);
        _game.Click(GearView, "RAISE ALL");
        _game.Click(Prompt, "RAISE");
        // Harpoon is missing from this text, since RAISE ALL raised just the other two.
        _game.Await(Tip, "Breaker is level 2 now. Whirlpool is level 2 now.");
        _game.Click(GearView, "Life skills");
        _game.Click(GearView, "RAISE", "Smithing");
        _game.RunUntil(() => Self.LifeSkill!.LifeSkillDict[(int)LifeSkill.Smithing] is { Level: 2, Exp: 0 });
        _game.Click(GearView, "Fashion");
        _game.Click(GearView, "ACTIVATE");
        _game.Click(Prompt, "ACTIVATE");
        _game.Click(GearView, "WEAR");
        _game.Click(GearView, "TAKE OFF");
        _game.Click(GearView, "WEAR");
        _game.RunUntil(() => Find(GearView, "TAKE OFF") != null);
        // The dress lasts seven days, and a minute is allowed for the time that has passed since
        // it was activated.
        Assert.InRange(Self.FashionDressData!.GetDress(1, Crown)!.SecondsLeft, 7 * 86_400 - 60, 7 * 86_400);
        _game.Click(GearView, "Equipment");
        _game.Click(GearView, "Oilskin Coat");
        // The coat stays on, so that the first account leaves with a score that the next one must
        // not show.
        _game.Click(GearView, "WEAR");
        _game.Await(Tip, "Score 0 → ");

        // Kept before the change of account, as Self then stands for the new player.
        long first = Self.Guid;
        NylGameCore.Instance!.SceneMgr.BackToChose();
        _game.Await(LoginView);
        NylGameCore.Instance.GetRegistered()!.QuickEnter!.Click();
        // The request is not sent before the connection stands.
        Login.Instance.ReqLogin(1, 2, "next");
        _game.Await(Lobby);
        _game.Open("Bottom/Gear", GearView);
        Assert.NotEqual(first, Self.Guid);
        // The window is opened for a new player, so any score, piece or Trident here would be left
        // over from the first account.
        Assert.Equal(("Score 0", 0, 0), (_game.TextOf(GearView, "Panel/Equipment/Worn/Score"), Bag.GetEquipList().Count, Count(Trident)));
        Assert.Equal((null, 0), (Self.FashionDressData.GetDress(1, Crown), Self.FashionDressData.CurOnDressDict.Count));
        Assert.All(Self.BasisSkill!.Skills, skill => Assert.Equal(1, skill.Value.SkillLv));
        Assert.Empty(_game.Errors);

        // New values wait in a group of their own until the player takes them. They are read
        // before that click, because it empties the waiting group. The kept group may hold more
        // than they do, as when a single entry is refined, so they need only be a subset.
        void Refine(Action press, AttributeSrcType waiting, string keep, AttributeSrcType kept)
        {
            press();
            _game.RunUntil(() => Entries(waiting).Count > 0);
            var brought = Entries(waiting);
            _game.Click(GearView, keep);
            _game.RunUntil(() => Entries(waiting).Count == 0);
            Assert.Subset(Entries(kept), brought);
        }

        // Looks for the Trident in the bag and would fail if it were worn. A source without a
        // group gives an empty set, which is what Refine waits for at its end.
        static HashSet<(int, int, int)> Entries(AttributeSrcType source) => [.. Bag.ItemList.Find(item => item.ItemId == Trident)!.pb_AttrMap
            .Where(group => group.Key == (int)source).SelectMany(group => group.Value).Select(entry => (entry.AttrIndex, entry.AttrId, entry.AttrValue))];
    }

    [Fact]
    public void What_was_begun_in_a_window_ends_and_is_told_though_that_is_closed_at_once()
    {
        using var friend = new Owner(_game.Server, "friend");
        _game.Open("Bottom/Bag", BagView);
        _game.Click(BagView, "Small Chest");
        _game.Click(BagView, "USE");
        // Counted before the request goes out; the amount is left as offered, which uses one
        // chest.
        int chests = Count(SmallChest);
        _game.Click(AskAmount, "USE");
        // The window closes before the answer is awaited, so the rewards have to appear without
        // it.
        Views.Hide(BagView);
        _game.TakeRewards(() => Count(SmallChest) == chests - 1);

        // From here on the requests are made directly on Self, without the buttons of a window,
        // and the player must still be told how they end.
        Self.DoPresentItem(friend.Guid, Bag.ItemList.Find(item => item.ItemId == FrenzyShell)!.ItemGuid, 1);
        _game.Await(Tip, "Your present has arrived");
        Self.DoSkillOnceLevelUp(Self.BasisSkill!.Skills.Keys.First(id => Config_UnitsSkillBasis.GetData(id)!.SkillName == "Harpoon"));
        _game.Await(Tip, "Harpoon is level 2 now.");
        Self.OnItemLuckyDip(1, 1);
        _game.TakeRewards();
        Assert.Empty(_game.Errors);
    }

    [Fact]
    public void A_bag_shows_no_more_places_than_one_can_have()
    {
        // The push comes with a size that no bag can have. The client has to cap it at 120 places
        // by itself.
        _game.OnServer((_, role) => role.Tell(MsgId.CcBagEnlargeGrid, new CC_BagEnlargeGridSync { BagType = RoleBagType.BagNormal, MaxSize = int.MaxValue }));
        _game.AwaitAnswers();
        _game.Open("Bottom/Bag", BagView);
        _game.Await(BagView, "of 120 places");
    }

    [Fact]
    public void An_order_by_chat_writes_items_into_the_players_folder()
    {
        // The same entry is put into the stone and into the item, so it must be written in both
        // places. Its source appears only in the heading of the item's own group.
        var entry = new PbEquipAttribute { Attrsrct = 2, Attrid = 4, Addtype = 1, Attrvalue = -6, Attrindex = 3 };
        var gem = new PbEquipDiamond { Diamondid = 9, Insetpos = 1, Addattr = { entry } };
        var item = new PbItemInfo
        {
            Bagpos = 1,
            Itemguid = 7,
            Itemid = 8,
            Count = 2,
            Isbind = true,
            Equipscore = 5,
            Attribute = { entry },
            Diamonddata = { gem },
        };
        // An empty item comes first, so the real one has index 1.
        Bag.ResetWholeBag(new() { AllIteminfo = new() { Bagitem = { new PbItemInfo(), item } } });
        const string Entry = "{ AttrIndex:\t3,\tAttrId: 4,\tAttrAddType:\t1,\tAttrValue:\t-6 }";
        // An empty item is written without the diamond and attr parts, not with empty ones.
        const string Blank = "{\n\tindex:\t0,\n\tguid:\t0,\n\tid:\t0,\n\tcount:\t0,\n\tbind:\tFalse,\n\tscore:\t0,\n}\n";
        const string Full = "{\n\tindex:\t1,\n\tguid:\t7,\n\tid:\t8,\n\tcount:\t2,\n\tbind:\tTrue,\n\tscore:\t5,\n"
            + "\tdiamond:\t\n\t\t{ Pos:\t1,\tDiamondId:\t9,\tAttr:\t" + Entry + ",\t },,\n\tattr:\t\n\t{ AttrSrc:\t2, Attrs: \n\t\t\t" + Entry + ", \n\t}\n}\n";
        // -1 writes both items, and a text that is no number gives the first one. The short text
        // after the long one shows that the file is replaced, not added to. Index 2 lies past the
        // last item and expects the same text as the 1 just before it, so mind the order when
        // adding cases.
        foreach (var (index, text) in (ReadOnlySpan<(string, string)>)[("-1", Blank + Full), ("x", Blank), ("1", Full), ("2", Full)])
        {
            Assert.True(GmCmdManager.CheckGMCmd("/exportitem " + index));
            Assert.Equal(text, File.ReadAllText(Path.Combine(_game.UserFolder, "item.txt")));
        }
        // Without an index the order isn't accepted as a command.
        Assert.False(GmCmdManager.CheckGMCmd("/exportitem"));
    }
}

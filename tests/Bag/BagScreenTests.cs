using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Server;
using Q7GameMessage;
using Xunit;
using ZqNetWork;
using static Oxnyl.Tests.Bags.Things;

namespace Oxnyl.Tests.Bags;

/// <summary>Every request by the buttons that a player has for it.</summary>
public sealed class BagScreenTests() : ScreenTests(new() { Seed = 3, FirstGems = 500 })
{
    const int BagView = 220031, GearView = 221031, Choose = 222031, Store = 43031;

    [Fact]
    public void A_player_uses_keeps_makes_sells_gives_and_buys()
    {
        using var friend = new Owner(Game.Server, "friend");
        string name = friend.OnServer((_, role) => role.Name);
        Game.Open("Bottom/Bag", BagView);
        Pick(BagView, "Small Chest");
        Press(BagView, "USE");
        Press(AskAmount, "MAX");
        Press(AskAmount, "USE");
        Gained(() => Count(SmallChest) == 0 && Count(Pearls) == 6 && Count(Coral) == 21);

        Pick(BagView, "Lock Charm");
        Press(BagView, "PUT AWAY");
        Game.RunUntil(() => Count(LockCharm) == 0);
        Press(BagView, "SORT");
        Game.RunUntil(() => Bag.ItemList.SkipWhile(item => !item.IsNullItem()).All(item => item.IsNullItem()));
        Press(BagView, "Warehouse");
        Press(BagView, "TAKE OUT");
        Press(BagView, "ENLARGE");
        Pick(Choose, "80 more places");
        Press(Prompt, "BUY");
        Game.RunUntil(() => Count(LockCharm) == 5 && Game.TextOf(BagView, "Panel/Shelf/Used/Label") == "0 of 120 places" && Self.GambleGem == 400);

        Press(BagView, "Workshop");
        Press(BagView, "MAKE", "Coral Ring");
        Press(AskAmount, "MAKE");
        Gained(() => Count(Ring) == 1);
        Press(BagView, "MAKE ALL", "Sea Glass");
        Press(Prompt, "MAKE");
        Gained(() => Count(Glass) == 6 && Count(Coral) == 3);
        Press(BagView, "Bag");
        Pick(BagView, "Coral Ring");
        Press(BagView, "TAKE APART");
        Press(Prompt, "TAKE APART");
        Gained(() => Count(Ring) == 0 && Count(Coral) == 8);
        Pick(BagView, "Raw Fire Opal");
        Press(BagView, "MERGE 3");
        Press(Prompt, "MERGE");
        Gained(() => Count(CutOpal) == 1);
        long gold = Self.GambleGold;
        Pick(BagView, "Sea Glass");
        Press(BagView, "SELL");
        Press(Prompt, "SELL");
        Game.RunUntil(() => Count(Glass) == 0 && Self.GambleGold == gold + 360);

        Pick(BagView, "Frenzy Shell");
        Press(BagView, "GIVE");
        Game.RunUntil(() => Views.GetViewActive(AskText));
        Below<InputField>(Views.GetViewTransform(AskText)).Single().Content = name;
        Press(AskText, "NEXT");
        Press(AskAmount, "GIVE");
        Told("Your present has arrived: 1 of 10");
        friend.Client.Settle();
        Assert.Equal((4, 6), (Count(FrenzyShell), friend.Count(FrenzyShell)));
        friend.Ask(MsgId.CbAddFriend, new CB_AddFriendReq { Guid = Self.Guid });
        Self.AddFriend(friend.Guid);
        Game.RunUntil(() => Self.FriendMgr!.Friends.Talks.Count > 0);
        friend.FillBag();
        Pick(BagView, "Cutlass");
        Press(BagView, "GIVE");
        Pick(Choose, name);
        Press(Prompt, "GIVE");
        Told("That player's bag is full.");

        Press(BagView, "STORE");
        Press(Store, "BUY", "Captain's Chest");
        Press(AskAmount, "MAX");
        Press(AskAmount, "BUY");
        Gained(() => Count(CaptainsChest) == 2 && Find(Store, "SOLD OUT") != null);
        Press(Store, "Materials");
        Press(Store, "BUY", "Sea Glass");
        Pick(Choose, "2 gems each");
        Press(AskAmount, "BUY");
        Gained(() => Count(Glass) == 1 && Self.GambleGem == 400 - 48 - 2);
        Press(Store, "Exchange");
        Press(Store, "EXCHANGE", "Old Scroll");
        Press(Prompt, "EXCHANGE");
        Gained(() => Count(Scroll) == 1);
        Press(Store, "EXCHANGE", "Old Scroll");
        Press(Prompt, "EXCHANGE");
        Told("You do not have enough");
        Assert.Empty(Game.Errors);
    }

    [Fact]
    public void A_player_works_on_gear_and_skills_and_the_next_account_sees_nothing_of_it()
    {
        Game.OnServer((world, role) => world.Belongings.Give(role, new Goods(RawSoul, 1), new Goods(Trident, 1), new Goods(Glass, 9)));
        Game.Open("Bottom/Gear", GearView);
        Pick(GearView, "Cutlass");
        Press(GearView, "WEAR");
        Told("Score 0 → ");
        Press(GearView, "RAISE TO +1");
        Press(GearView, "RAISE TO +2");
        Press(GearView, "SWAP LEVEL");
        Pick(Choose, "Tide Trident");
        Game.RunUntil(() => Find(GearView, "RAISE TO +1") != null);
        Press(GearView, "Stones");
        Press(GearView, "SET");
        Pick(Choose, "Raw Fire Opal");
        Press(GearView, "REPLACE");
        Pick(Choose, "Raw Sea Soul");
        Told("Life +40");
        Press(GearView, "TAKE OUT");
        Game.RunUntil(() => Count(RawOpal) == 3 && Count(RawSoul) == 1);
        Press(GearView, "TAKE OFF");
        Game.RunUntil(() => Count(Cutlass) == 1 && Game.TextOf(GearView, "Panel/Equipment/Worn/Score") == "Score 0");

        Pick(GearView, "Tide Trident");
        Press(GearView, "Refine");
        Refine(() => Press(GearView, "REFINE", "Main"), AttributeSrcType.SaveNormal, "KEEP", AttributeSrcType.Normal);
        Refine(() => Press(GearView, "REFINE", "Entry"), AttributeSrcType.SaveSingleEntry, "KEEP", AttributeSrcType.Entry);
        Refine(() => Press(GearView, "ALL ENTRIES"), AttributeSrcType.SaveAllEntry, "KEEP ALL", AttributeSrcType.Entry);
        Assert.Equal(13 - 9, Count(Glass));

        Press(GearView, "Skills");
        Press(GearView, "RAISE", "Harpoon");
        Told("Harpoon is level 2 now.");
        Press(GearView, "KEY 1");
        Game.RunUntil(() => Self.BasisSkill!.Skills[221001].SkillBtnType == (int)ZqSkillBtnType.BtnA);
        Press(GearView, "RAISE ALL");
        Press(Prompt, "RAISE");
        Told("Breaker is level 2 now. Whirlpool is level 2 now.");
        Press(GearView, "Life skills");
        Press(GearView, "RAISE", "Smithing");
        Game.RunUntil(() => Self.LifeSkill!.LifeSkillDict[(int)LifeSkill.Smithing] is { Level: 2, Exp: 0 });
        Press(GearView, "Fashion");
        Press(GearView, "ACTIVATE");
        Press(Prompt, "ACTIVATE");
        Press(GearView, "WEAR");
        Press(GearView, "TAKE OFF");
        Press(GearView, "WEAR");
        Game.RunUntil(() => Find(GearView, "TAKE OFF") != null);
        Assert.InRange(Self.FashionDressData!.GetDress(1, Crown)!.SecondsLeft, 7 * 86_400 - 60, 7 * 86_400);
        Press(GearView, "Equipment");
        Pick(GearView, "Oilskin Coat");
        Press(GearView, "WEAR");
        Told("Score 0 → ");

        long first = Self.Guid;
        NylGameCore.Instance!.SceneMgr.BackToChose();
        Game.RunUntil(() => Views.GetViewActive(64031));
        NylGameCore.Instance.GetRegistered()!.QuickEnter!.Click();
        // The request is not sent before the connection stands.
        Login.Instance.ReqLogin(1, 2, "next");
        Game.RunUntil(() => Views.GetViewActive(1031));
        Game.Open("Bottom/Gear", GearView);
        Assert.NotEqual(first, Self.Guid);
        Assert.Equal(("Score 0", 0, 0), (Game.TextOf(GearView, "Panel/Equipment/Worn/Score"), Bag.GetEquipList().Count, Count(Trident)));
        Assert.Equal((0, 0), (Self.FashionDressData.FashionDressDict.Count, Self.FashionDressData.CurOnDressDict.Count));
        Assert.All(Self.BasisSkill!.Skills, skill => Assert.Equal(1, skill.Value.SkillLv));
        Assert.Empty(Game.Errors);

        void Refine(Action press, AttributeSrcType waiting, string keep, AttributeSrcType kept)
        {
            press();
            Game.RunUntil(() => Entries(waiting).Count > 0);
            var brought = Entries(waiting);
            Press(GearView, keep);
            Game.RunUntil(() => Entries(waiting).Count == 0);
            Assert.Subset(Entries(kept), brought);
        }

        static HashSet<(int, int, int)> Entries(AttributeSrcType source) => [.. Bag.ItemList.Find(item => item.ItemId == Trident)!.pb_AttrMap
            .Where(group => group.Key == (int)source).SelectMany(group => group.Value).Select(entry => (entry.AttrIndex, entry.AttrId, entry.AttrValue))];
    }

    [Fact]
    public void An_order_by_chat_writes_items_into_the_players_folder()
    {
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
        Bag.ResetWholeBag(new() { AllIteminfo = new() { Bagitem = { new PbItemInfo(), item } } });
        const string Entry = "{ AttrIndex:\t3,\tAttrId: 4,\tAttrAddType:\t1,\tAttrValue:\t-6 }";
        const string Blank = "{\n\tindex:\t0,\n\tguid:\t0,\n\tid:\t0,\n\tcount:\t0,\n\tbind:\tFalse,\n\tscore:\t0,\n}\n";
        const string Full = "{\n\tindex:\t1,\n\tguid:\t7,\n\tid:\t8,\n\tcount:\t2,\n\tbind:\tTrue,\n\tscore:\t5,\n"
            + "\tdiamond:\t\n\t\t{ Pos:\t1,\tDiamondId:\t9,\tAttr:\t" + Entry + ",\t },,\n\tattr:\t\n\t{ AttrSrc:\t2, Attrs: \n\t\t\t" + Entry + ", \n\t}\n}\n";
        foreach (var (index, text) in (ReadOnlySpan<(string, string)>)[("-1", Blank + Full), ("x", Blank), ("1", Full), ("2", Full)])
        {
            Assert.True(GmCmdManager.CheckGMCmd("/exportitem " + index));
            Assert.Equal(text, File.ReadAllText(Path.Combine(Game.UserFolder, "item.txt")));
        }
        Assert.False(GmCmdManager.CheckGMCmd("/exportitem"));
    }
}

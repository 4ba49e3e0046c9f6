/*
 * Tests what players get for envelopes, gold and real money, and also names and the notice of
 * bankruptcy. Most tests send requests as Ann and compare her purse, bag and mail afterwards. Some
 * first change a role or a row of the server's tables through OnServer. The long test in the
 * middle sends no requests: it reads the price tables and works out whether any chain of purchases
 * yields more gold than it costs.
 */
using Oxnyl.Client;
using Oxnyl.Server;
using Q7GameMessage;
using Xunit;
using static Oxnyl.Tests.Bags.Things;
using static Q7GameMessage.MsgId;

namespace Oxnyl.Tests.Trade;

public sealed class ShopTests : TradeRules
{
    const int Envelopes = 3001;

    [Fact]
    public void An_envelope_takes_its_energy_and_exchanges_are_limited_for_a_day()
    {
        // Too little for draw 2, and enough for draw 1 just once: the second try is refused
        // because the first has used up the energy.
        Ann.OnServer((_, role) => role.Of<Angler>().Energy = 19_999);
        Refused(ShopError.EnvelopeNotFull, Ann, CcRedpacketDraw, new CC_RedpacketDrawReq { DrawUid = 2 });
        long won = Get<CC_RedpacketDrawResp>(Ann, CcRedpacketDraw, new CC_RedpacketDrawReq { DrawUid = 1 }).Redpacket;
        Refused(ShopError.EnvelopeNotFull, Ann, CcRedpacketDraw, new CC_RedpacketDrawReq { DrawUid = 1 });
        Assert.True(won is 1 or 3 && Ann.Avatar.GambleEnvelope == won);

        CC_RedpacketConvertReq points = new() { ConvertUid = 5 }, shell = new() { ConvertUid = 4 };
        Refused(GameError.NotEnoughMoney, Ann, CcRedpacketConvert, points);
        Ann.Give(Envelopes, 210);
        // Ann can pay but lacks the VIP level. The two exchanges for points that follow raise it,
        // and then the same request succeeds.
        Refused(ShopError.VipTooLow, Ann, CcRedpacketConvert, shell);
        Done(Ann, CcRedpacketConvert, points);
        Done(Ann, CcRedpacketConvert, points);
        Refused(ShopError.ExchangedEnough, Ann, CcRedpacketConvert, points);
        Done(Ann, CcRedpacketConvert, shell);
        // The test's clock stands at noon, twelve hours before the daily limits start anew. The
        // Pass below goes exactly that far.
        Assert.Equal(12 * 3600, Get<CC_RedpacketInfoResp>(Ann, CcRedpacketInfo, new CC_RedpacketInfoReq()).ResetLeftSeconds);
        Done(Ann, CbReceiveChargePrivilegeRewards, new CB_ReceiveChargePrivilegeRewardsReq { PrivilegeUid = 2 });
        Pass(TimeSpan.FromHours(12));
        Assert.All(Get<CC_RedpacketConvertInfoResp>(Ann, CcRedpacketConvertInfo, new CC_RedpacketConvertInfoReq()).Items, done => Assert.Equal(0, done.ConvertCount));
        Assert.True(Get<CB_GetChargePrivilegeInfoResp>(Ann, CbGetChargePrivilegeInfo, new CB_GetChargePrivilegeInfoReq()).Items[0].Receivable);
        Done(Ann, CcRedpacketConvert, points);
        // Three exchanges for points at 60 and one for a shell at 30 use up the 210 envelopes, so
        // just the first prize is left.
        Assert.Equal((won, 1, 90, 6), (Ann.Avatar.GambleEnvelope, Ann.Avatar.VipLv, Ann.Avatar.VipExp, Ann.Count(FrenzyShell)));
        var records = Get<CC_RedpacketConvertRecordResp>(Ann, CcRedpacketConvertRecord, new CC_RedpacketConvertRecordReq { Start = 1, Count = 2 }).Items;
        // Records come newest first, here 60, 30, 60, 60. Start counts from 0, so 1 skips the
        // newest and two records give 30 and 60.
        Assert.Equal([30, 60], records.Select(record => record.RedpacketConsume));
    }

    [Fact]
    public void A_lucky_dip_pays_what_it_names_even_to_a_full_bag()
    {
        Assert.All([0, 2, -10, int.MaxValue], count => Assert.Equal(GameError.WrongAmount.Ret(), Ann.Ask(CcItemLuckyDip, new CC_ItemLuckyDipReq { LuckyDipId = 2, Count = count })));
        Refused(ShopError.NotOnOffer, Ann, CcCoralDraw, new CC_CoralDrawReq { DrawUid = 1 });
        Ann.Give(Envelopes, 180);
        // With no room in the bag the prizes must arrive by mail, which is where they are looked
        // for below.
        Ann.FillBag();
        // The results name their prizes by index into this list.
        var prizes = Ann.OnServer((world, _) => world.Tables.Row<Config_DrawReward>(2)!.Member.Unit);
        prizes[^1].Weight = 100;
        var results = Get<CC_ItemLuckyDipResp>(Ann, CcItemLuckyDip, new CC_ItemLuckyDipReq { LuckyDipId = 2, Count = 10 }).Results;
        Assert.Equal((10, 0), (results.Count, Ann.Avatar.GambleEnvelope));
        // Both sides are sorted by item because a dip and the mail need not agree on the order.
        // The sort is stable, so prizes of the same item stay in the order in which they came.
        Assert.Equal(results.Select(result => new Goods(prizes[result.Index].ItemId, result.Count)).OrderBy(goods => goods.ItemId),
            Ann.OnServer((world, role) => world.Feature<MailFeature>().Waiting(role).Take(10).OrderBy(goods => goods.ItemId).ToList()));
    }

    /// <summary>Everything is given the worth of the best that can be made of it without a daily limit. Gold must not rise by that.</summary>
    [Fact]
    public void No_round_of_buying_drawing_making_and_selling_brings_more_gold_than_it_took()
    {
        var (tables, items) = (World.Tables, World.Tables.Rows<Config_Props>());
        // Starts with the better of the selling price and the market price, and gold counts 1. The
        // floor of 0.01 keeps worthless items from causing a division by zero below.
        var worth = items.ToDictionary(row => row.UID, row => row.UID == Gold ? 1 : Math.Max(0.01, Math.Max(row.SalePrice, row.BourseConfig?.DefaultPrice ?? 0)));
        // Each way lists what is taken and what is given for it. Rows with a limit are left out,
        // prices include the discount, and a random prize counts with its average: 3 pieces with
        // weight 20 of 100 are 0.6. Math.Sign gives 0 where no item is to be improved, and Way
        // then drops that part.
        List<(string Name, (int Id, double Count)[] Taken, (int Id, double Count)[] Given)> ways =
        [
            .. tables.Rows<Config_Store>().Where(row => !row.isLimitCount).SelectMany(row =>
                new[] { (Cash: row.PrimeCashType, Price: row.PrimePrice), (Cash: row.SecondCashType, Price: row.SecondPrice) }.Where(way => way.Price > 0).Select(way =>
                    Way(row.ItemName, [(items.First(money => $"{money.ItemSmall}" == $"{way.Cash}").UID, way.Price * (row.isDiscount ? row.DiscountValue / 100.0 : 1))],
                        [(row.UIDProp, 1)]))),
            .. tables.Rows<Config_RedeemEnvelope>().Where(row => row.MaxExchange == 0).Select(row =>
                Way(row.RedeemName, [(Envelopes, row.Consumption)], [(row.RedeemProp, row.RedeemNum)])),
            .. tables.Rows<Config_DrawReward>().Select(row => Way(row.Name,
                row.ConsumptionType == DrawConsumptionType.ByCoral ? [(Coral, tables.Value(TradeConstant.CoralPrice))]
                    : [(Gold, row.SingleGoldPrice * row.DiscountValue / 100.0), (Envelopes, row.SingleEnvelopePrice * row.DiscountValue / 100.0)],
                row.Member.Unit.Select(prize => (prize.ItemId, (double)prize.ItemNum * prize.Weight / row.Member.Unit.Sum(other => other.Weight))))),
            .. tables.Rows<Config_EquipmentCompose>().Select(row => Way($"making {row.NextItemId}",
                [(row.CurItemId, Math.Sign(row.CurItemId)), .. row.ComposeSrcList.ComposeSrcInfo.Select(part => (part.ItemId, (double)part.Count))], [(row.NextItemId, 1)])),
            .. tables.Rows<Config_Decomposition>().Select(row => Way($"taking {row.CurItemId} apart",
                [(row.CurItemId, 1)], row.DecompositionSrcList.DecompositionSrcInfo.Select(part => (part.ItemId, (double)part.Count)))),
        ];
        // A higher worth has to travel from product to ingredient through chains of ways, one or
        // more steps in each round, hence the many rounds.
        for (int round = 0; round < 100; round++)
        {
            foreach (var (name, taken, given) in ways)
            {
                // Above 1, the things given are worth more than those taken. If an item worth 10
                // can be made into one worth 25, the gain is 2.5 and the item is raised to 25. A
                // shop that sells it for 20 gold then shows a gain of 1.25 and fails the test.
                double gain = given.Sum(part => part.Count * worth[part.Id]) / taken.Sum(part => part.Count * worth[part.Id]);
                // A gain is an error where gold alone is paid. For other things it just means that
                // they were valued too low, which the loop below corrects.
                Assert.False(gain > 1 && taken is [(Gold, _)], $"{name} gives back {gain:P0}");
                foreach (var part in taken.Where(_ => gain > 1))
                    worth[part.Id] *= gain;
            }
        }

        static (string, (int, double)[], (int, double)[]) Way(string name, IEnumerable<(int Id, double Count)> taken, IEnumerable<(int, double)> given) =>
            (name, [.. taken.Where(part => part.Count > 0)], [.. given]);
    }

    [Fact]
    public void An_order_brings_nothing_until_it_is_paid_and_a_card_pays_once_a_day()
    {
        CB_ReceiveChargePrivilegeRewardsReq card = new() { PrivilegeUid = 1 };
        // Switches the product off in the server's table. It must then be refused and also appear
        // in the list of banned items.
        Ann.OnServer((world, _) => world.Tables.Row<Config_Recharge>(3)!.Enable = false);
        Refused(ShopError.NotOnOffer, Ann, CbRolePay, new CB_RolePayReq { PayUid = 3 });
        Assert.Equal([3], Get<CB_FetchBannedFunctionItemResp>(Ann, CbFetchBannedFunctionItem, new CB_FetchBannedFunctionItemReq { FuncModule = 1 }).IdsBanned);
        int purse = Order(1), cardOrder = Order(11);
        Refused(ShopError.NoPrivilege, Ann, CbReceiveChargePrivilegeRewards, card);
        Assert.Equal((0, 0), Gains());

        // Complete returns null on success. The same order cannot be paid twice, but a second
        // order for the same product can.
        Assert.Equal([null, ShopError.NoSuchOrder, null, null], [Pay(purse), Pay(purse), Pay(Order(1)), Pay(cardOrder)]);
        Assert.Equal((30_000, 0), Gains());
        Done(Ann, CbReceiveChargePrivilegeRewards, card);
        Refused(GameError.AlreadyCollected, Ann, CbReceiveChargePrivilegeRewards, card);
        Pass(TimeSpan.FromDays(29));
        // The card is good for 30 days: it still pays after 29 and no longer one day later. Two
        // collections bring 36,000 - 30,000 = 6000, or 3000 each.
        Done(Ann, CbReceiveChargePrivilegeRewards, card);
        Pass(TimeSpan.FromDays(1));
        Refused(ShopError.NoPrivilege, Ann, CbReceiveChargePrivilegeRewards, card);
        Assert.Equal((36_000, 0), Gains());

        int Order(int product) => int.Parse(Get<CB_RolePayResp>(Ann, CbRolePay, new CB_RolePayReq { PayUid = product }).OrderNo);

        Enum? Pay(int order) => Ann.OnServer((world, role) => world.Feature<Payments>().Complete(role, order));
    }

    [Fact]
    public void A_name_belongs_to_one_player_and_passes_for_nothing_else()
    {
        // The name holds a sign that reverses the direction of text, a line break and extra
        // spaces. The server must clean it, as the checks below find it as plain "old bob" in any
        // case of letters.
        Done(Bob, CbRoleChangeInfo, new CB_RoleChangeInfoReq { NickName = " Old\u202e \nBob " });
        Assert.All(["old bob", "Visitor 100009"], name => Refused(ShopError.NameTaken, Ann, CbRoleChangeInfo, new CB_RoleChangeInfoReq { NickName = name }));
        Assert.All(["", "A", "100002", "Ann (bot)", "<b>Ann", "Seventeen letters"],
            name => Refused(ShopError.UnfitName, Ann, CbRoleChangeInfo, new CB_RoleChangeInfoReq { NickName = name }));
        // A player is found by his full name or his user number, but not by part of the name.
        Assert.Equal([1, 1, 0], ((string[])["OLD BOB", $"{Bob.Client.UserId}", "Old"]).Select(key =>
            Get<BC_QueryRoleShowInfoSimpleResp>(Ann, CbQueryRoleShowInfoSimple, new CB_QueryRoleShowInfoSimpleReq { Key = key }).RoleShowInfo.Count));
    }

    [Fact]
    public void A_player_is_told_once_that_his_gold_has_run_out_and_the_safe_counts()
    {
        string token = SafeTests.Open(Ann);
        Done(Ann, CbWarehouseOperation, new CB_WarehouseOperationReq { Token = token, Op = BankOp.Deposit, Amount = FirstGold });
        // The purse is empty, but the gold is in the safe and still counts, so no notice comes.
        Assert.Empty(Notices());
        // Leaves 99 in the safe, which is few enough to count as bankrupt.
        Done(Ann, CbWarehouseTransfer, new CB_WarehouseTransferReq { Token = token, TargetId = Bob.Guid, Amount = FirstGold - 99 });
        Assert.Equal([true], Notices());
        Ann.Give(Gold);
        Assert.Equal([false], Notices());

        // Lets a second pass so that the server can notice the change, then returns the notices
        // that have arrived since the client last settled. Each call therefore sees new ones, and
        // a repeated notice would show up as an extra entry.
        IEnumerable<bool> Notices()
        {
            World.Hurry(TimeSpan.FromSeconds(1));
            return Ann.Client.Settle().All<BC_NotifyBankruptcy>(BcNotifyBankruptcy).Select(notice => notice.Bankruptcy);
        }
    }
}

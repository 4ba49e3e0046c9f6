/*
 * Feeds the connected client made-up server messages, some whole, some empty and some refused, and
 * checks what its models and events make of them. The market test sends each message through Push,
 * which waits until the client has worked through it, so that assertions can follow at once. The
 * name test hands its messages straight to the avatar, and the safe test lets the server answer
 * real requests. HeardEvents collects the named events as text, in the order in which they are
 * raised.
 */
using Google.Protobuf;
using Oxnyl.Server;
using Oxnyl.Tests.Net;
using Q7GameMessage;
using Xunit;
using ZqNetWork;
using static Q7GameMessage.MsgId;
using static ZqNetWork.EntityEventType;

namespace Oxnyl.Tests.Trade;

/// <summary>What the client makes of messages that the local server would not send.</summary>
public sealed class TradeHandlerTests() : ConnectedTests(new())
{
    static Gate Gate => Gate.Instance;

    [Fact]
    public void The_markets_models_take_what_is_whole_and_are_emptied_for_the_next_account()
    {
        using var heard = new HeardEvents(ExchangeGoodsSyncList, ExchangeGoodsSync, MyNewStallSync, ExchangeGoodsSellCount);
        var (page, stall) = (Gate.BourseSys, Gate.BourseSelfData);
        // The middle entry has no ItemData. The page and the stall both have to drop it and still
        // take the entry behind it.
        PbBourseItemInfo[] entries = [Entry(1), new(), Entry(2)];
        Push(CbBourseGetPublicItem, new BC_BourseItemListResp { Ret = 506, PageType = ZqBourseItemPageType.Public, ItemData = { entries } });
        Push(CbBourseGetSelfStallInfo, new CB_BourseGetSelfStallInfoSync { StallNum = 4, StallItem = { entries } });
        Push(CbBourseGetSelfDealRecord, new CB_BourseGetSelfDealRecordSync { RecordData = { new PbBourseDealRecordInfo { SaleTime = 9 }, new PbBourseDealRecordInfo { SaleTime = 3 } } });
        Push(CbGetBourseItemSellCount, new BC_GetBourseItemSellCountResp { ItemCountList = { new PbBourseItemSellCount { ItemId = 7, SellCount = 2 } } });
        Assert.Equal(2, heard.Events.Count);
        heard.Events.Clear();
        // From here six messages follow, three of them refused, and only two events may come of
        // them. A refusal must leave the counts, the stall number and the followed offers as they
        // were.
        Push(CbGetBourseItemSellCount, new BC_GetBourseItemSellCountResp { Ret = 506 });
        Push(CbBourseActiveNewStall, new CB_BourseActiveNewStallResp { Ret = 505 });
        Push(CbBourseAddItemAttent, new CB_BourseAddItemAttentResp { Ret = 506, ItemGuid = 1 });
        Push(CbBourseAddItemAttent, new CB_BourseAddItemAttentResp { ItemGuid = 2 });
        Push(BcBourseItemNumChangeSync, new BC_BourseItemNumChangeSync { ItemGuid = 1 });
        Push(BcBourseItemNumChangeSync, new BC_BourseItemNumChangeSync { ItemGuid = 2, Count = 3 });

        Assert.Equal(["ExchangeGoodsSync True", "ExchangeGoodsSync "], heard.Events);
        // Offer 1 was sent no Count, which reads as 0; it stays on the page, and its refused
        // follow leaves IsAttent false. Offer 2 goes from 5 to 3, and its accepted follow lifts
        // AttentNum from 0 to 1.
        Assert.Equal([(0, false, 0, 60), (3, true, 1, 60)], page.BourseItemList.Select(entry => (entry.ItemData!.ItemCount, entry.IsAttent, entry.AttentNum, entry.PublicEndTime)));
        // The dropped entry leaves no gap in the keys, and the 60 that the entries carry does not
        // reach the stall's PublicEndTime.
        Assert.Equal([(1, 1, 0), (2, 2, 0)], stall.StallItemDict.Select(entry => (entry.Key, entry.Value.ItemData!.ItemGuid, entry.Value.PublicEndTime)));
        Assert.Equal([3, 9], stall.RecordList.Select(record => record.SaleTime));
        Assert.Equal((4, 2), (stall.StallNum, page.BourseItemSellCount[7]));

        Push(CbBourseGetOnSaleItem, new BC_BourseItemListResp { PageIndex = 1, SortType = ZqBourseItemSortType.PriceDec, ItemData = { entries } });
        Push(BcBourseItemNumChangeSync, new BC_BourseItemNumChangeSync { ItemGuid = 1 });
        // The pushed page names no total, so 3 can only come from the server's answer to a new
        // request. An offer selling out here has the page fetched again, and page and order must
        // survive that.
        Wait.Until(() => page.TotalPageNum == 3, Client.Pump, "the page anew");
        Assert.Equal((1, ZqBourseItemSortType.PriceDec), (page.PageIndex, page.SortType));

        Gate.Reset();
        Assert.Equal(0, page.BourseItemList.Count + page.BourseItemSellCount.Count + page.PageIndex + stall.StallNum + stall.StallItemDict.Count + stall.RecordList.Count);

        static PbBourseItemInfo Entry(long guid) => new() { ItemData = new() { Itemguid = guid, Itemid = 7, Count = 5 }, PublicEndtime = 60 };
    }

    [Fact]
    public void A_refused_change_of_name_leaves_the_name()
    {
        using var heard = new HeardEvents(RoleChangeInfoTask);
        var self = Gate.PlayerAvatar!;
        self.Receive(CbRoleChangeInfo, new CB_RoleChangeInfoResp { NickName = "Ann", HeadImgUrl = "head" });
        // This refusal carries no name; taking it over would blank the one he has.
        self.Receive(CbRoleChangeInfo, new CB_RoleChangeInfoResp { Ret = 608 });
        Assert.Equal(("Ann", "Ann", "head"), (self.Nickname, self.AvatarData.PlayerName, self.Photo));
        Assert.Equal(["RoleChangeInfoTask 0, Ann", "RoleChangeInfoTask 608, "], heard.Events);
    }

    [Fact]
    public void An_avatar_that_is_used_again_has_forgotten_the_token_of_the_safe()
    {
        using var heard = new HeardEvents(LoginWarehouse, EntityEventType.WarehouseInfo);
        var self = Gate.PlayerAvatar!;
        long id = self.ID;
        self.OnWarehouseModifyPassword("", "kelp and coral", "");
        self.OnWarehouseAuth("kelp and coral");
        Wait.Until(() => heard.Events.Count == 1, Client.Pump, "the token");
        self.OnWarehouseFetchInfo();
        self.Reset();
        // The id was read before Reset and is put back, so that the same role asks twice: with the
        // token the answer is 0, without it 652.
        self.Guid = id;
        self.OnWarehouseFetchInfo();
        Wait.Until(() => heard.Events.Count == 3, Client.Pump, "both answers");
        Assert.Equal(["LoginWarehouse 0", "WarehouseInfo 0, 0", "WarehouseInfo 652, 0"], heard.Events);
    }

    /// <summary>Another push follows it, to tell that it has been dealt with.</summary>
    void Push(MsgId id, IMessage message)
    {
        using var after = new HeardEvents(OpenEmployerPublishView);
        // Under one lock the two messages leave back to back. The second is needed because a
        // refused or empty message may raise no event to wait for.
        lock (World.Sync)
        {
            Player.Push(id, message);
            Player.Push(BcOpenEmployerPublish, new BC_OpenEmployerPublishReq());
        }
        Wait.Until(() => after.Events.Count > 0, Client.Pump, $"{id}");
    }
}

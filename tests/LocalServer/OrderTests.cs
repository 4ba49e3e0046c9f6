using Oxnyl.Server;
using Oxnyl.Tests.Fishing;
using Q7GameMessage;
using Xunit;
using Role = Oxnyl.Server.Role;

namespace Oxnyl.Tests.Server;

/// <summary>What game masters order by chat.</summary>
public sealed class OrderTests : ServerFixture
{
    const int Frenzy = 2026;

    static readonly string[] _baseWords = ["/gotoscene", "/homelevel", "/getfurniture", "/sendmail", "/addguide"];

    readonly RawClient _client;

    public OrderTests()
        : base(new() { GameMasters = ["master"], StoppedAt = DateTimeOffset.UtcNow })
    {
        _client = Keep(RawClient.Enter(Server, "master"));
        _client.Settle();
    }

    Role Role => World.Roles.Find(_client.RoleGuid)!;

    [Fact]
    public void Levels_money_and_items_are_given()
    {
        Order("/addexp 130");
        Assert.Equal((2, 30), (Role.Level, Role[ZqCurrencyType.Exp]));
        Assert.Equal(7, Order("/level 7").One<CC_RoleInfoChange>(MsgId.CcRoleInfoChangeSync).Value);
        Assert.Equal(0, Role[ZqCurrencyType.Exp]);

        Order("/adddc 40");
        Order("/addbinddc 9");
        Order("/addgold -2000000000");
        Assert.Equal(25, Order("/adddc -15").One<CC_SyncCurrency>(MsgId.CcCurrencySync).CurrencyValue);
        Assert.Equal((9, 0), (Role[ZqCurrencyType.BindDragonCrystal], Role.Gold));

        Order("/clearbag");
        Order("/additem 203001 3");
        Order("/additem 203001");
        Assert.Equal(4, Assert.Single(World.Feature<BagFeature>().Of(Role).Normal.Items).Count);
    }

    [Fact]
    public void Guides_tasks_titles_and_mail_are_given()
    {
        Assert.Equal([270002], Order("/addguide 270002").One<BC_NewbieGuideRecordsSync>(MsgId.BcNewbieGuideRecordsSync).Records);
        Assert.Contains(Order("/recvtask 4").One<CC_TaskSyncInfoResp>(MsgId.CcTaskSyncInfo).TasksInprogress, task => task.TaskId == 4);
        Assert.Equal([3], Order("/gettitle 3").One<CC_TitleFinished>(MsgId.CcTitleFinished).UidList);
        Assert.Single(Order("/sendmail 1001 5").All<BC_NewMailRecieved>(MsgId.BcNewMailRecieved));
    }

    [Fact]
    public void A_home_is_raised_and_stocked()
    {
        _client.Ask(MsgId.CbBuyNewHome, new CB_BuyNewHomeReq());
        _client.Settle();
        var home = Oxnyl.Server.Homes.Of(Role)!;
        int pieces = home.Store.Values.Sum();
        Order("/homelevel 4");
        Order("/getfurniture 2 5");
        foreach (string line in (string[])["/homelevel 3", "/homelevel 6", "/getfurniture 2 -1"])
            Assert.Equal([(int)GameError.WrongAmount], Send(line).Errors);
        Assert.Equal((4, pieces + 5), (home.Level, home.Store.Values.Sum()));
    }

    [Fact]
    public void A_buff_comes_and_goes_at_a_table()
    {
        Order($"/gotoscene {FishingFixture.Reef}");
        _client.ReportLoaded();
        _client.Settle();
        var buff = Assert.Single(Order($"/addbuff {Frenzy}").One<CC_AddBuffSync>(MsgId.CcAddBuffSync).BuffList);
        Assert.Equal(Frenzy, buff.BuffId);
        Assert.Equal([buff.BuffGuid], Order($"/delbuff {Frenzy}").One<CC_RemoveBuffSync>(MsgId.CcRemoveBuffSync).BuffGuidList);
    }

    [Fact]
    public void What_cannot_be_done_is_told()
    {
        (string Line, Enum Why)[] orders =
        [
            ("/level 1", GameError.WrongAmount), ("/level 2000000000", GameError.WrongAmount), ("/addexp much", GameError.WrongAmount),
            ("/additem 7", GameError.NoSuchItem), ("/gotoscene", GameError.NoSuchScene), ($"/addbuff {Frenzy}", GameError.NoRight),
            ("/gettitle 999", GameError.NotThere), ("/recvtask -1", GameError.NotThere), ("/goldtest", GameError.NotThere),
            ("/homelevel 2", HomeError.NoOwnHome), ("/getfurniture 1", HomeError.NoOwnHome),
        ];
        Assert.All(orders, order => Assert.Equal([order.Why.Ret()], Send(order.Line).Errors));
    }

    Heard Order(string line)
    {
        var heard = Send(line);
        Assert.Empty(heard.Errors);
        return heard;
    }

    Heard Send(string line)
    {
        string[] words = line.Split(' ');
        _client.Ask(_baseWords.Contains(words[0]) ? MsgId.CbGmcmdReq : MsgId.CcGmcmdReq, new CBC_PbGMCmd { ParamList = { words } });
        return _client.Settle();
    }
}

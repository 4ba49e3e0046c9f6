/*
 * Feeds bid desk messages to the one shared Gate and compares the desk and the script events that
 * result. The constructor fills desk 7 and empties the event list, so each case starts from the
 * same state and hears only its own events. The table of pushes runs without a connection; the
 * login test uses a local server, which must answer when a push does not fit. Dispose resets the
 * Gate, or its desk would leak into the next test.
 */
using Google.Protobuf;
using Oxnyl.Server;
using Oxnyl.Tests.Net;
using Q7GameMessage;
using Xunit;
using ZqNetWork;

namespace Oxnyl.Tests.Teams;

/// <summary>How the gate keeps its desk. It begins with desk 7: item 1 and three records.</summary>
public sealed class BidDeskTests : IDisposable
{
    const string Items = "CustomBidChange* BidDeskInfo";

    readonly HeardEvents _events = new();

    public BidDeskTests()
    {
        // Item 1 comes twice and the later entry holds: the desk starts with price 10, not 5.
        Receive(MsgId.BcGetBidDeskInfo, new BC_BidDeskInfoSync { BidDeskId = 7, BidItems = { Item(1, 5), Item(1, 10) }, BidRecords = { Records(0, 1, 2) } });
        Assert.Equal($"{Items}, CustomBidRecord* [3]", _events.Take());
    }

    /// <summary>
    /// Each row gives the push, the desk afterwards as "id: item=price / record indexes", and the
    /// events. An unknown item 2 spoils its whole push unless ClearOld is set. Records 3, 5, 6
    /// after 0 1 2 are taken up to the gap: 3 is kept, 5 and 6 are not, and no event is raised. A
    /// push for desk 8 first empties desk 7.
    /// </summary>
    public static TheoryData<IMessage, string, string> Pushes => new()
    {
        { new BC_BidItemsSync { BidDeskId = 7, BidItems = { Item(1, 20) } }, "7: 1=20 / 0 1 2", Items },
        { new BC_BidItemsSync { BidDeskId = 7, BidItems = { Item(1, 20), Item(2, 30) } }, "7: 1=20 / 0 1 2", "" },
        { new BC_BidItemsSync { BidDeskId = 8, BidItems = { Item(1, 20) } }, "8:  / ", "" },
        { new BC_BidItemsSync { BidDeskId = 7, ClearOld = true, BidItems = { Item(2, 30) } }, "7: 2=30 / ", Items },
        { new BC_BidRecordSync { BidDeskId = 7, BidRecords = { Records(2, 3) } }, "7: 1=10 / 0 1 2 2 3", "CustomBidRecord* [5]" },
        { new BC_BidRecordSync { BidDeskId = 7, BidRecords = { Records(3, 5, 6) } }, "7: 1=10 / 0 1 2 3", "" },
        { new BC_BidRecordSync { BidDeskId = 8, BidRecords = { Records(0) } }, "8:  / 0", "CustomBidRecord* [1]" },
    };

    static BidDeskInfo Desk => Gate.Instance.CurBidDesk;

    public void Dispose()
    {
        _events.Dispose();
        Gate.Instance.Reset();
    }

    [Theory]
    [MemberData(nameof(Pushes), DisableDiscoveryEnumeration = true)]
    public void A_push_is_taken_as_far_as_it_fits(IMessage push, string desk, string events)
    {
        Receive(push is BC_BidItemsSync ? MsgId.BcBidItemSync : MsgId.BcBidRecordSync, push);
        string items = string.Join(' ', Desk.BidItems.Select(item => $"{item.ItemGuid}={item.FinalPrice}"));
        Assert.Equal((desk, events), ($"{Desk.BidDeskId}: {items} / {string.Join(' ', Desk.BidRecords.Select(record => record.Index))}", _events.Take()));
    }

    [Fact]
    public async Task A_login_empties_it_and_a_push_that_does_not_fit_brings_the_whole_desk()
    {
        await using var server = LocalServer.Start(new());
        using var client = new TestClient();
        client.LogIn(server, "mine");
        client.Await("ready");
        Assert.Equal((0, 0, 0), (Desk.BidDeskId, Desk.BidItems.Count, Desk.BidRecords.Count));

        Receive(MsgId.BcBidItemSync, new BC_BidItemsSync { BidDeskId = 8, BidItems = { Item(1, 20) } });
        // The misfit push has set the id to 8; only the server's answer, taken in by client.Pump,
        // can change it again.
        Wait.Until(() => Desk.BidDeskId != 8, client.Pump);
        Receive(MsgId.BcBidRecordSync, new BC_BidRecordSync { BidDeskId = 9, BidRecords = { Records(1) } });
        Wait.Until(() => Desk.BidDeskId != 9, client.Pump);
    }

    static PbBidItem Item(long guid, int price) => new() { ItemGuid = guid, FinalPrice = price };

    static IEnumerable<PbBidRecord> Records(params int[] indexes) => indexes.Select(index => new PbBidRecord { Index = index });

    static void Receive(MsgId id, IMessage message) => Gate.Instance.Receive(id, message);
}

/*
 * Checks the rules that the features share: relaying messages, paying, moving between rooms and
 * running the clock. Raw clients enter the fixture's server and act by messages, while the tests
 * reach into the same world for its roles, tables and rooms. They hold World.Sync for that,
 * because the server works on this state at the same time. Settle gathers what a client was sent
 * before the test judges it.
 */
using Google.Protobuf;
using Oxnyl.Client;
using Oxnyl.Server;
using Q7GameMessage;
using Xunit;

namespace Oxnyl.Tests.Server;

/// <summary>What all features of the server stand on.</summary>
public sealed class WorldTests()
    : ServerFixture(new() { FirstGold = 100, FirstGems = 5, StoppedAt = new DateTimeOffset(2030, 1, 1, 23, 0, 0, default) })
{
    const int Gold = 1001, Gems = 2001, Exp = 6001, Coral = 301001, Hut = 9001;

    [Fact]
    public void What_a_message_does_not_know_is_not_passed_on()
    {
        using RawClient one = RawClient.Enter(Server, "one"), other = RawClient.Enter(Server, "other");
        var report = new CC_UpdatePostionSync { EntityId = one.RoleGuid, Postion = new(1, 0, 0) };
        // Field 100, of three bytes.
        one.Do(MsgId.CcUpdateVolatileData, CC_UpdatePostionSync.Parser.ParseFrom([.. report.ToByteArray(), 0xa2, 0x06, 3, 1, 2, 3]));
        // Generated messages compare their unknown fields too, so this equality holds only if
        // field 100 was dropped on the way.
        Assert.Equal(report, other.Settle().One<CC_UpdatePostionSync>(MsgId.CcPshOnUpdatePosDir));
    }

    // Two lines of 60 gold are each covered by the 100 at hand but not together, so lines of one
    // kind have to be added up before the check. Two of long.MaxValue would overflow that sum and
    // are refused as a wrong amount.
    [Theory]
    [InlineData(Gold, 60, Gems, 5, null)]
    [InlineData(Gold, 60, Gold, 60, GameError.NotEnoughGold)]
    [InlineData(Gold, 60, Gems, 6, GameError.NotEnoughGems)]
    [InlineData(Gold, 60, Gems, -1, GameError.WrongAmount)]
    [InlineData(Gold, 60, Gems, 0, GameError.WrongAmount)]
    [InlineData(Gold, long.MaxValue, Gold, long.MaxValue, GameError.WrongAmount)]
    [InlineData(Gold, 60, 77, 1, GameError.NoSuchItem)]
    public void A_price_is_paid_whole_or_not_at_all(int first, long firstCount, int second, long secondCount, GameError? refusal)
    {
        using var client = RawClient.Enter(Server, "buyer");
        lock (World.Sync)
        {
            var role = World.Roles.Find(client.RoleGuid)!;
            Assert.Equal(refusal, World.Belongings.Exchange(role, [new(first, firstCount), new(second, secondCount)], [new(Exp, 330)]));
            // Paid, 100 - 60 leaves 40 gold and 5 - 5 no gems, and 330 experience ends as level 3
            // with 30 over. Refused, the role is as it began.
            Assert.Equal(refusal == null ? (40, 0, 3, 30) : (100L, 5L, 1, 0L), (role.Gold, role.Gems, role.Level, role[ZqCurrencyType.Exp]));
        }
    }

    [Fact]
    public void Money_is_not_taken_for_things_that_do_not_fit()
    {
        using var client = RawClient.Enter(Server, "greedy");
        lock (World.Sync)
        {
            var role = World.Roles.Find(client.RoleGuid)!;
            // One gold is affordable, so the refusal can only come from the goods.
            Assert.Equal(GameError.BagFull, World.Belongings.Exchange(role, [new(Gold, 1)], [new(Coral, 10_000_000)]));
            Assert.Equal(100, role.Gold);
        }
    }

    [Fact]
    public void A_full_room_makes_a_new_one_a_refusal_moves_nobody_and_an_empty_room_ends()
    {
        using var first = RawClient.Enter(Server, "first");
        using var second = RawClient.Enter(Server, "second");
        lock (World.Sync)
        {
            World.Tables.Set(new Config_Scene { UID = Hut, PlayerMaxNum = 1 });
            // Other copies keep the refusal they already have, so this handler does not undo one
            // set before it.
            World.Rooms.Planning += journey => journey.Refusal = journey.CopyId == 7 ? GameError.NoRight : journey.Refusal;
        }
        // The first one's place is kept while he loads.
        first.Call(MsgId.CbChangeScene, new CB_ClientChangeSceneReq { SceneId = Hut });
        first.Settle();
        second.Travel(Hut);
        first.ReportLoaded();
        // The second player got a hut of his own, so the first is told of nobody.
        Assert.Empty(first.Settle().All<PlayerEnter>(MsgId.CcPshOnPlayerEnterWorld));

        foreach (var (scene, copy, error) in (ReadOnlySpan<(int, int, GameError)>)[(1001, 7, GameError.NoRight), (5, 0, GameError.NoSuchScene)])
        {
            first.Call(MsgId.CbChangeScene, new CB_ClientChangeSceneReq { SceneId = scene, CopyId = copy });
            Assert.Equal((int)error, first.Settle().One<BC_ClientChangeSceneResp>(MsgId.CbChangeScene).Ret);
        }
        lock (World.Sync)
            Assert.Equal([Hut, Hut], World.Rooms.All.Select(room => room.SceneId));
        // The first player's hut is empty now and ends; the second player's stays.
        first.Travel(1001);
        lock (World.Sync)
            Assert.Equal([Hut, 1001], World.Rooms.All.Select(room => room.SceneId));
    }

    [Fact]
    public void A_hurried_clock_calls_what_is_due_in_order_and_changes_the_day_once()
    {
        List<string> seen = [];
        lock (World.Sync)
        {
            World.DayChanged += () => seen.Add("day");
            World.Clock.After(TimeSpan.FromMinutes(70), () => seen.Add("late"));
            World.Clock.After(TimeSpan.FromMinutes(10), () => seen.Add("early"));
            World.Clock.After(TimeSpan.FromHours(3), () => seen.Add("not yet"));
        }
        // The clock starts at 23:00 and stops at 01:00. "early" is due at 23:10 and "late" at
        // 00:10, with the change of day between them; "not yet" would be due at 02:00.
        World.Hurry(TimeSpan.FromHours(2), TimeSpan.FromMinutes(1));
        Assert.Equal(["early", "day", "late"], seen);
    }
}

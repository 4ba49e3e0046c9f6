/*
 * Checks who gets which seat and whether clients can follow the fish. Players enter as bare packet
 * clients, the fixture's clock is moved by hand, and what they hear is compared with the table and
 * pond on the server. For the fish, a nested view works out places from entries, turns and deaths
 * alone, as a client would, and must stay level with the pond.
 */
using Google.Protobuf;
using Oxnyl.Server;
using Oxnyl.Tests.Server;
using Q7GameMessage;
using Xunit;
using static Oxnyl.Tests.Fishing.FishingFixture;
using Vector2 = System.Numerics.Vector2;

namespace Oxnyl.Tests.Fishing;

/// <summary>Seats, and the fish that swim before them.</summary>
public sealed class FishingRoomTests
{
    /// <summary>
    /// The cases stand on both sides of the limits: level 2 fails and 3 passes, 4,999 gold fails
    /// and 5,000 passes. Either copy id leads to the same room, which answers as 5002028.
    /// </summary>
    [Theory]
    [InlineData(2, 1_000_000, 5002028, (int)FishingError.LevelTooLow)]
    [InlineData(3, 4_999, 5002028, (int)GameError.TooPoorForRoom)]
    [InlineData(1, 1_000_000, 5001028, (int)FishingError.LevelTooLow)]
    [InlineData(3, 5_000, 5001028, 0)]
    public async Task The_canyon_asks_for_level_and_gold_under_whichever_name(int level, long gold, int copy, int ret)
    {
        await using var sea = new FishingFixture();
        var client = sea.Enter();
        (sea.RoleOf(client).Level, sea.RoleOf(client).Gold) = (level, gold);
        client.Call(MsgId.CbChangeScene, new CB_ClientChangeSceneReq { SceneId = Canyon, CopyId = copy });
        var heard = client.Settle();
        Assert.Equal(ret, heard.One<BC_ClientChangeSceneResp>(MsgId.CbChangeScene).Ret);
        Assert.Equal(ret == 0 ? [5002028] : [], heard.All<BC_ClientEnterRoomResultPsh>(MsgId.CbPshEnterRoomResult).Select(push => push.CopyId));
    }

    [Fact]
    public async Task Guests_give_way_the_fifth_gets_a_new_table_and_an_empty_one_goes()
    {
        await using var sea = new FishingFixture(hasGuests: true);
        var first = sea.Sit();
        var table = sea.SeatOf(first).Table;
        sea.Wait(60);
        var heard = first.Settle();
        var guests = heard.All<PlayerEnter>(MsgId.CcPshOnPlayerEnterWorld).ConvertAll(enter => enter.PlayerInfo);
        // Guests fill the table from the last seat down, which leaves the low seats to players.
        Assert.Equal([(3, 1010), (2, 1010)], guests.Select(guest => (guest.Seat, guest.GunId)));
        Assert.All(guests, guest =>
        {
            Assert.EndsWith("(bot)", guest.NickName);
            // Each sees himself on the near side.
            var shots = heard.All<CastSkillResp>(MsgId.CcCharacterCastSkill).FindAll(shot => shot.EntityId == guest.Guid);
            Assert.True(shots.Count > 10 && shots.TrueForAll(shot => shot.Direction.Y > 0));
        });
        // The player has not shot, so a win told here is a guest's.
        Assert.Contains(heard.All<CC_GambleDataSync>(MsgId.CcGambleDataSync), state => state.WinGold > 0);

        List<RawClient> players = [first, sea.Sit(), sea.Sit(), sea.Sit()];
        sea.Wait(30);
        // With four players the guests are gone, and the seats follow the order of arrival.
        Assert.Equal(players.Select(player => player.RoleGuid), table.Seats.Select(seat => seat!.Role.Guid));
        var left = first.Settle().All<CharacterLeave>(MsgId.CcPshOnPlayerLeaveWorld).ConvertAll(leave => leave.Guid);
        Assert.All(guests, guest => Assert.Contains(guest.Guid, left));

        var fifth = sea.Sit(out var told);
        Assert.NotSame(table, sea.SeatOf(fifth).Table);
        Assert.Equal(0, told.One<PlayerEnterRoomResult>(MsgId.CcPlayerEnterRoomResult).SelfPlayerInfo.Seat);
        sea.Wait(30);
        foreach (var player in players.Append(fifth))
            player.Travel(1001);
        // A table goes when its last player leaves.
        Assert.Empty(sea.World.Feature<FishingRooms>().All);
        Assert.All(sea.World.Roles.All, role => Assert.Null(role.Of<Angler>().Seat));
    }

    [Fact]
    public async Task Who_comes_late_sees_the_same_fish_at_the_same_places()
    {
        await using var sea = new FishingFixture();
        var (early, earlyView) = (sea.Sit(out var heard), new View());
        earlyView.Hear(heard);
        // Twenty seconds for the early player alone, so that fish have turned and moved before the
        // late one sits down. The clock stands while he enters, so both views start from the same
        // moment.
        Watch(200, (early, earlyView));
        var (late, lateView) = (sea.Sit(out heard), new View());
        lateView.Hear(heard);
        Assert.Equal(2, heard.All<CC_GambleDataSync>(MsgId.CcGambleDataSync).Count);
        // Long enough for a formation, from which the others flee.
        for (int look = 0; look < 6; look++)
        {
            var fish = sea.SeatOf(late).Table.Pond.Fish;
            foreach (var view in new[] { earlyView, lateView })
            {
                Assert.Equal(fish.Select(one => one.Guid).Order(), view.Fish.Keys.Order());
                // The small tolerance allows for rounding over many steps, not for a missed turn,
                // whose error would grow with each tick.
                Assert.All(fish, one => Assert.InRange(Vector2.Distance(one.Place, view.Fish[one.Guid].Place), 0, 0.02));
            }
            Watch(40, (early, earlyView), (late, lateView));
        }
        Assert.True(lateView.HasSeenFlight);

        void Watch(int ticks, params (RawClient Client, View View)[] watchers)
        {
            for (int i = 0; i < ticks; i++)
            {
                sea.Wait(0.1);
                foreach (var (client, view) in watchers)
                {
                    // Swim comes before Hear, since the new packets describe the end of this tenth
                    // of a second. The other way round, a fish at speed 1000 that had just turned
                    // would be 0.1 too far, five times the tolerance.
                    view.Swim(0.1f);
                    view.Hear(client.Settle());
                }
            }
        }
    }

    [Fact]
    public async Task The_pond_stays_full_nothing_vanishes_in_sight_and_each_boss_is_announced()
    {
        await using var sea = new FishingFixture();
        var client = sea.Sit(Canyon);
        var pond = sea.SeatOf(client).Table.Pond;
        List<int> inSight = [], announced = [], bosses = [];
        for (int look = 0; look < 200; look++)
        {
            sea.Wait(3);
            var heard = client.Settle();
            bosses.AddRange(heard.All<NpcEnter>(MsgId.CcPshOnNpcEnterWorld).Select(enter => enter.NpcInfo.MonsterUid).Where(id => id is 8027 or 9027));
            // Warnings of this look are added only after the comparison, so a boss has to be
            // announced in an earlier look than the one in which it appears.
            Assert.Equal(announced.Take(bosses.Count), bosses);
            announced.AddRange(heard.All<CC_WillCreateMonsterNotify>(MsgId.CcWillCreateMonsterNotify).Select(warning => warning.MonsterUid));
            // Nobody shoots here, so these are fish that leave by themselves. At X = 14 one may
            // vanish; at X = 10, Z = 20 it may not, as 7.5 is within 8 of the middle.
            Assert.All(heard.All<MonsterDeadSync>(MsgId.CcMonsterDeadSync),
                end => Assert.True(MathF.Abs(end.Postion.X) > 13.5f || MathF.Abs(end.Postion.Z - 12.5f) > 8));
            inSight.Add(pond.Fish.Count(fish => Pond.Shows(fish.Place)));
            Assert.InRange(pond.Fish.Count, 30, 120);
        }
        Assert.Equal([8027, 9027, 8027], bosses.Take(3));
        inSight.Sort();
        // Entry 20 of the 200 sorted counts: at least nine looks in ten must show 15 fish or more,
        // while a few thin moments are allowed.
        Assert.InRange(inSight[inSight.Count / 10], 15, 60);
    }

    /// <summary>The pond of a client that never corrects a place: its fish only swim on in the direction that it was last told.</summary>
    sealed class View
    {
        public Dictionary<long, (Vector2 Place, Vector2 Velocity, PbAttrInfo Speeds)> Fish { get; } = [];

        public bool HasSeenFlight { get; private set; }

        public void Swim(float seconds)
        {
            // Only values of existing keys are replaced, which a Dictionary allows while it is
            // walked. Adding a key here would make the loop throw.
            foreach (var (guid, fish) in Fish)
                Fish[guid] = fish with { Place = fish.Place + fish.Velocity * seconds };
        }

        public void Hear(Heard heard)
        {
            foreach (var (id, entity, body) in heard)
            {
                // Add throws for a fish that is already known, so one told twice fails the test.
                // It rests until its first run message arrives.
                if (id == MsgId.CcPshOnNpcEnterWorld && NpcEnter.Parser.ParseFrom(body).NpcInfo is var info)
                    Fish.Add(info.Guid, (new Vector2(info.Positon.X, info.Positon.Z), default, info.AttrInfo));
                else if (id == MsgId.CcMonsterDeadSync)
                    Assert.True(Fish.Remove(MonsterDeadSync.Parser.ParseFrom(body).Guid));
                else if (id == MsgId.CcCharacterRun)
                    Turn(entity, body);
            }
        }

        void Turn(long guid, ByteString body)
        {
            // The lookup throws if a fish turns before it has entered, so the order of the packets
            // is tested too.
            var (run, fish) = (CharacterRunResp.Parser.ParseFrom(body), Fish[guid]);
            HasSeenFlight |= run.MoveMode == ZqMoveMode.Run;
            int speed = run.MoveMode == ZqMoveMode.Run ? fish.Speeds.RunSpd : fish.Speeds.WalkSpd;
            // Speeds are in thousandths: 500 in the direction (0.6, 0.8) gives a velocity of (0.3,
            // 0.4) a second.
            Fish[guid] = fish with { Velocity = new Vector2(run.Direction.X, run.Direction.Z) * speed / 1000 };
        }
    }
}

/*
 * Compares where the client's camera shows each fish with where the server's pond has it, from two
 * opposite seats of a table. Client and server keep separate clocks, so the loop moves both on by
 * the same step, lets messages pass and then measures. The distances are judged together at the
 * end, and both sides must finally hold the same fish.
 */
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Server;
using Xunit;
using static Oxnyl.Tests.GameWorld.Stage;

namespace Oxnyl.Tests.GameWorld;

public sealed class PondTests : IDisposable
{
    /// <summary>The messages of so many seconds come together.</summary>
    const float Step = 0.2f;

    readonly Stage _stage = new();

    public void Dispose() => _stage.Dispose();

    /// <summary>The longer visit sees a flight and a formation.</summary>
    [Theory]
    [InlineData(0, 1, 15)]
    [InlineData(2, -1, 40)]
    public void From_both_sides_of_a_table_the_fish_are_seen_where_the_server_has_them(int seat, int side, int seconds)
    {
        _stage.Client.OnServer((world, role) =>
        {
            var tables = world.Feature<FishingRooms>();
            world.Feature<TableGuests>().AreWelcome = false;
            world.Rooms.Arriving += _ =>
            {
                // The arriving player already has a seat, so he stands up and takes the wanted one
                // at the same table.
                var table = role.Of<Angler>().Seat!.Table;
                tables.Stand(role);
                tables.Sit(role, table, seat);
            };
        });
        _stage.Travel(2001, 5001028);
        var camera = NylCamController.Instance!.mCam;
        Pond pond = null!;
        _stage.Client.OnServer((_, role) => pond = role.Of<Angler>().Seat!.Table.Pond);
        // The server's clock stood while the client entered, so the fish are far from their places at first.
        _stage.Say(room => pond.Fish.ToList().ForEach(fish => room.PushTo(fish.Guid, Q7GameMessage.MsgId.CcCharacterRun, fish.Movement())));
        var misses = new List<float>();
        for (float time = 0; time < seconds; time += Step)
        {
            _stage.Run(Step);
            _stage.Client.Server.World.Hurry(TimeSpan.FromSeconds(Step));
            _stage.Say(_ => { });
            // The first 12 seconds let the fish catch up with their places.
            if (time < 12)
                continue;
            foreach (var fish in pond.Fish.Where(fish => Pond.Shows(fish.Place)))
            {
                var seen = camera.WorldToViewport(Unit(fish.Guid)!.NetPosition);
                var middle = camera.WorldToViewport(new Vector3(Pond.Middle.X, 0, Pond.Middle.Y));
                // Turns a difference in the viewport into pond units, 0.1 of the width being 1.92,
                // and side mirrors it for the opposite seat.
                var offset = new Vector2((seen.X - middle.X) * 19.2f, (seen.Y - middle.Y) * 10.8f / 0.766f) * side;
                misses.Add(Vector2.Distance(offset, fish.Place - Pond.Middle));
            }
        }
        // Sorted, the index is the share: of 300 distances, number 285 bounds 95 %.
        misses.Sort();
        Assert.True(misses is { Count: > 200 } && misses[misses.Count * 95 / 100] < 0.5f && misses[^1] < 1.5f,
            $"{misses.Count} places: half within {misses[misses.Count / 2]}, 95 % within {misses[misses.Count * 95 / 100]}, all within {misses[^1]}");
        // The server's clock is not hurried here, so the client can catch up before the lists are
        // compared.
        _stage.Run(3.5f);
        Assert.Equal(pond.Fish.Select(fish => fish.Guid).Order(), NylFactoryMgr.AllUnits.Where(unit => !unit.IsPlayer).Select(unit => unit.NetId).Order());
        AssertNone(_stage.Client.Errors);
    }
}

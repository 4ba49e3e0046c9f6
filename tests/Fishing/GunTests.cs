/*
 * Plays the game client without a window against a server of its own, and checks where guns aim,
 * what their bullets hit and what is left on the stage. TableFixture seats the player, adds fish
 * at given places and runs the frames; the pointer and buttons are worked through its Game. HitBy
 * fires one shot and watches which fish flash, ShotsInTwoSeconds measures the rate of fire, and
 * SeatGuest puts a second player at the table. Gun, Table and Me are shared static state, so they
 * mean the table that is open at the moment. Server and client run side by side, hence the many
 * waits for a condition.
 */
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Server;
using Q7GameMessage;
using Xunit;
using static Oxnyl.Tests.ClientFixture;
using static Oxnyl.Tests.Fishing.TableFixture;
using Vector3 = System.Numerics.Vector3;

namespace Oxnyl.Tests.Fishing;

/// <summary>Aiming, firing and hitting, with the pointer.</summary>
public sealed class GunTests
{
    const int Popper = 1010, Twin = 2010, Spear = 3010, Charge = 4010, Laser = 5010;

    /// <summary>
    /// shownAt is the place on the screen where the player's own gun has to stand. From seats 2 and
    /// 3 the table is seen turned, so the fish at -7 appears to the right of the one at 5.
    /// </summary>
    [Theory]
    [InlineData(1, 1)]
    [InlineData(2, 1)]
    [InlineData(3, 0)]
    public void At_every_seat_and_size_a_shot_hits_what_is_pointed_at(int seat, int shownAt)
    {
        using var table = new TableFixture(seat: seat);
        NylUnit[] fish = [table.AddFish(Clownfish, -7, 1), table.AddFish(Clownfish, 0, 0), table.AddFish(Clownfish, 5, -1)];

        Assert.Same(Table!.FishingGunAgent[shownAt], Gun);
        Assert.Equal(seat < 2, PixelOf(fish[0]).X < PixelOf(fish[2]).X);
        foreach (var (size, target) in new Vector2[] { new(1024, 600), new(2560, 1080), new(1024, 768) }.Zip(fish))
        {
            // The direction was kept before the window changes its size and the gun fires by
            // itself; neither may turn it.
            var direction = Gun.Direction;
            ((EmptyDrawingDevice)table.Game.World.Drawing.Device).Size = size;
            NylLuaUtils.OnAutoAttack(true);
            table.Run(0.3f);
            NylLuaUtils.OnAutoAttack(false);
            Assert.Equal(0, Vector2.Distance(direction, Gun.Direction), 4);
            table.Settle();

            Assert.Equal([target], HitBy(table, PixelOf(target), fish));
        }

        // The one diagonally across fires to his right, which is our left.
        var other = SeatGuest(table, 3 - seat);
        // His state may come before his unit has its model, or a frame after it.
        table.RunUntil(() => table.Game.TextOf(TableView, $"Seats/Seat{4 - shownAt}/Taken/Plate/Gold") == "1,000");
        table.OnServer((world, own) => world.Feature<Shooting>().Fire(own.Table.Seats[3 - seat]!, new CastSkillReq { SkillId = 1001, Direction = new(0.6f, 0.8f, 0) }));
        table.RunUntil(() => other.Bullets.Count == 1);
        // For seat 3, shown at 0, the guest sits at 0 and is shown at 3. The names in the view
        // count from one, so his plate is Seat4.
        Assert.Same(Table.FishingGunAgent[3 - shownAt], other);
        Assert.Equal(0, Vector2.Distance(new Vector2(-0.6f, -0.8f), other.Bullets.Single().Direction), 4);
    }

    [Fact]
    public void Each_gun_hits_in_its_own_way()
    {
        using var table = new TableFixture();
        // Two in a line above the gun; two beside the first, within a blast and beyond it; one where a bullet 30° to the right passes.
        NylUnit first = table.AddFish(Clownfish, -3.9f, 1), behind = table.AddFish(Clownfish, -3.9f, 5);
        NylUnit near = table.AddFish(Clownfish, -6.35f, 1), far = table.AddFish(Clownfish, -1.3f, 1), aside = table.AddFish(Snapper, 0.6f, 4);
        NylUnit[] all = [first, behind, near, far, aside];

        // near is 2.45 from the first fish and far is 2.6, so the blast of Charge has to end
        // between the two.
        foreach (var (gun, hit) in new (int, NylUnit[])[]
            { (Popper, [first]), (Spear, [first, behind]), (Laser, [first, behind]), (Charge, [first, near]), (Twin, [first, aside]) })
        {
            table.Mount(gun);
            Assert.Equal(hit, HitBy(table, PixelOf(first), all));
        }

        table.Mount(Popper);
        table.Run(0.3f);
        table.Game.Input.Point(new Vector2(1500, 200), true);
        table.RunFrame();
        Assert.Single(Gun.Bullets);

        Assert.InRange(ShotsInTwoSeconds(table), 9, 10);
        table.Game.Click(TableView, "Actions/Frenzy");
        table.RunUntil(() => Find("Actions/Frenzy/Dial").Object.IsActive && Shown().Contains(9010016));
        // About one shot in 0.15 s, where it was 0.2 s without the frenzy.
        Assert.InRange(ShotsInTwoSeconds(table), 12, 14);

        // The grid lets one net through in half a second.
        var bullet = Gun.Bullets.First();
        foreach (int round in (int[])[1, 2])
        {
            table.Settle();
            table.Run(0.6f);
            // Three nets asked for in one go, two close together and one far out, may show only
            // one. The second round proves that waiting opens the grid again.
            foreach (float x in (float[])[0.1f, 0.2f, 50])
                Table!.OnGenerateNets(bullet, new Vector3(x, 0.1f, 0), push: false, optimize: true);
            Assert.Single(Shown(), id => id == bullet.FishingHit);
        }
    }

    [Fact]
    public void The_space_bar_uses_the_charm_that_was_chosen_for_it()
    {
        using var table = new TableFixture();
        table.AddFish(Clownfish, 0, 0);
        string charms = table.Game.TextOf(TableView, "Actions/Frenzy/Count/Amount");
        Me.QuickUseItemSet(202001);
        table.RunUntil(() => Find("Actions/Frenzy/Key").Object.IsActive);

        table.Game.Input.Type(" ");
        table.RunUntil(() => table.Game.TextOf(TableView, "Actions/Frenzy/Count/Amount") != charms);
        Assert.False(Find("Actions/Lock/Key").Object.IsActive);
    }

    [Fact]
    public void The_lock_charm_keeps_the_gun_on_the_richest_fish_until_another_is_chosen()
    {
        using var table = new TableFixture();
        NylUnit small = table.AddFish(Clownfish, -2, -1), rich = table.AddFish(Snapper, 0, 4), equal = table.AddFish(Snapper, 6, 0);
        // Richer still, but under a button, out of sight and right at the gun.
        var hidden = table.AddFish(Manta, 8.9f, 0);
        // Makes sure that the fish does lie under the button; if the layout moved, the test would
        // otherwise prove nothing.
        Assert.True(Find("Actions/Auto").Object.Rect!.ContainsWorld(new(Table!.FishAgentMap[hidden].Point, 0)), Table!.FishAgentMap[hidden].Point.ToString());
        table.AddFish(Manta, 12, 0);
        table.AddFish(Manta, -3.9f, -5.6f);
        string charms = table.Game.TextOf(TableView, "Actions/Lock/Count/Amount");

        table.Game.Click(TableView, "Actions/Lock");
        table.RunUntil(() => Gun.lockFishing != null && table.Game.TextOf(TableView, "Actions/Lock/Count/Amount") != charms);
        // A richer fish that comes later must not draw the lock from a target that is still in
        // play. It gets its turn below, when the chosen one is gone.
        var late = table.AddFish(Manta, -7, 4);

        Assert.Same(rich, Gun.lockFishing);
        Assert.Empty(Gun.Bullets);
        Assert.Equal(0, Vector2.Distance(PixelOf(rich), Views.ViewCamera!.WorldToPixels(Table!.LockTag.Position)), 0);
        Assert.EndsWith("s", table.Game.TextOf(TableView, "Actions/Lock/Seconds"));
        Assert.Equal([rich], HitBy(table, new Vector2(1500, 900), [small, rich, equal]));

        table.Tap(PixelOf(equal));
        Assert.Same(equal, Gun.lockFishing);
        // Takes the chosen fish out of play. Of those left, late is the richest that can be aimed
        // at.
        equal.IsInterim = true;
        table.RunFrame();
        Assert.Same(late, Gun.lockFishing);

        table.Game.World.Time.Scale = 60;
        table.Run(0.6f);
        // Client and server keep time separately, so both are hurried past the end of the charm.
        table.Game.Server.World.Hurry(TimeSpan.FromSeconds(30));
        table.RunUntil(() => !Gun.AutoLockTarget);
        Assert.Equal("", table.Game.TextOf(TableView, "Actions/Lock/Seconds"));
        Assert.Null(Gun.lockFishing);
        Assert.True(Views.ViewCamera.WorldToPixels(Table.LockTag.Position).Y < -100);
    }

    [Fact]
    public void Shots_hits_and_nets_leave_no_garbage()
    {
        using var table = new TableFixture();
        table.AddFish(Snapper, 3.9f, 0);
        var other = SeatGuest(table, 3);
        NylEventTrigger.Diepatch(EventTriggerType.FishingSwitchGun, other.Own!.NetId, Twin);
        // Made once, with its vector already boxed, since a new argument array for each shot would
        // be counted as garbage.
        object?[] shot = [other.Own, null, Vector3.UnitY];
        // One slot for each of the 12 frames from shot to shot, 0.2 s at 60 frames a second. A
        // slot keeps its lowest count, so a message read in one round does no harm, while garbage
        // made in each round remains.
        long[] least = [.. Enumerable.Repeat(long.MaxValue, 12)];

        // For each frame from one shot to the next, the best of many: the pools have to fill first, and messages come in between.
        for (int frame = 0; frame < 30 * least.Length; frame++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            if (frame % least.Length == 0)
                NylEventTrigger.Diepatch(EventTriggerType.ReleaseFishingGun, shot);
            table.Game.RunFrame();
            // Frames 0 to 120 only warm up; after them each slot gets 19 or 20 samples.
            if (frame > 10 * least.Length)
                least[frame % least.Length] = Math.Min(least[frame % least.Length], GC.GetAllocatedBytesForCurrentThread() - before);
        }

        Assert.Equal(0, least.Sum());
        // An effect has to be on show, or the zero would prove nothing.
        Assert.Contains(114016, Shown());
    }

    [Fact]
    public void Nothing_stays_behind()
    {
        using var table = new TableFixture();
        var fish = table.AddFish(Manta, 3, 0);
        var other = SeatGuest(table, 3);
        int[] before = [.. Shown().Order()];

        // Guns that change while their parts are on the way, and one that does not exist.
        foreach (int gun in (int[])[Twin, Spear, Twin, Popper, 999])
            NylEventTrigger.Diepatch(EventTriggerType.FishingSwitchGun, Me.ID, gun);
        // No frame ran between the switches. What is left must match the start, so 999 may neither
        // add parts nor take the Popper's away.
        table.Run(1);
        Assert.Equal(before, Shown().Order());

        // A player who leaves with bullets, coins and a special death in the air.
        NylEventTrigger.Diepatch(EventTriggerType.FishingSwitchGun, other.Own!.NetId, Twin);
        NylDropMgr.Instance.OnDropGold(other.Own.NetId, fish, 500);
        table.RunUntil(() => Shown().Contains(8005016) && Shown().Contains(218016) && Shown().Contains(111016));
        NylEventTrigger.Diepatch(EventTriggerType.ReleaseFishingGun, other.Own, null, Vector3.UnitY);
        NylFactoryMgr.RemoveComponentsSort(other.Own);
        table.Run(0.5f);
        // The two parts of the player's own gun; with the guest there were four.
        Assert.Equal([101016, 102016], Shown().Order());
        Assert.Empty(other.Bullets);

        Busy();
        table.Leave();
        table.Run(2);
        Assert.Empty(Shown());

        table.Enter(Reef);
        fish = table.AddFish(Manta, 3, 0);
        Assert.False(Gun.AutoAttack);
        Busy();
        // The server closes while frames go on, since the client has to notice the loss and raise
        // its prompt.
        var stopped = table.Game.Server.DisposeAsync().AsTask();
        table.Game.RunUntil(() => stopped.IsCompleted && Views.GetViewActive(Prompt));
        table.Game.Click(Prompt, "Panel/Buttons/Confirm");
        table.Game.Await(LoginView);
        Assert.Empty(Shown());
        Assert.Null(Table);

        // The button toggles, so automatic fire has to be off before the call. fish is read when
        // this runs, which is why it has to be replaced after entering again.
        void Busy()
        {
            table.Game.Click(TableView, "Actions/Auto");
            NylDropMgr.Instance.OnDropGold(Me, fish.NetId, 500);
            table.RunUntil(() => Gun.Bullets.Count > 0 && Shown().Contains(8005016));
        }
    }

    /// <summary>One of the server's own players, who only sits there.</summary>
    static NylFishingGunAgent SeatGuest(TableFixture table, int number)
    {
        // Sit fills the seat that Tell reads, so it has to come first. The guest is the first
        // inhabitant each time, so this can seat only one. The wait below ends when his gun has
        // its owner and the two parts of both guns are shown.
        long guid = table.OnServer((world, own) =>
        {
            var guest = world.Roles.Inhabitants[0];
            guest.Gold = 1000;
            world.Feature<FishingRooms>().Sit(guest, own.Table, number);
            own.Table.Room.AddGuest(guest);
            world.Feature<FishingRooms>().Tell(own.Table.Seats[number]!);
            return guest.Guid;
        });
        table.RunUntil(() => Table!.FishingGunAgent.Any(gun => gun.Own?.NetId == guid) && Shown().Count(id => id is 101016 or 102016) == 4);
        return Table!.FishingGunAgent.Single(gun => gun.Own?.NetId == guid);
    }

    /// <summary>
    /// Holds the pointer down for 120 frames, two seconds, then lets go, or the gun would fire on.
    /// A bullet whose two positions are equal has not moved yet, so it is counted in its first
    /// frame only.
    /// </summary>
    static int ShotsInTwoSeconds(TableFixture table)
    {
        int shots = 0;
        table.Game.Input.Point(new Vector2(1500, 200), true);
        for (int i = 0; i < 120; i++)
        {
            table.RunFrame();
            shots += Gun.Bullets.Count(bullet => bullet.Position == bullet.LastPosition);
        }
        table.Game.Input.Point(new Vector2(1500, 200), false);
        return shots;
    }

    /// <summary>Fires once, and tells which fish have flashed.</summary>
    static NylUnit[] HitBy(TableFixture table, Vector2 pixel, NylUnit[] fish)
    {
        var hit = new HashSet<NylUnit>();
        table.Tap(pixel);
        // At least 20 frames pass, since the bullet may not be there right after the tap; then it
        // goes on until no bullet is left.
        for (int i = 0; i < 20 || Gun.Bullets.Count > 0; i++)
        {
            // Read in each frame, because a flash is gone again soon after the hit.
            hit.UnionWith(fish.Where(one => one.Object.GetComponentBelow<ModelVisual>()!.FlashColor.A > 0));
            table.RunFrame();
        }
        hit.UnionWith(fish.Where(one => one.Object.GetComponentBelow<ModelVisual>()!.FlashColor.A > 0));
        // Keeps the order of fish, on which the expected arrays rely.
        return Array.FindAll(fish, hit.Contains);
    }
}

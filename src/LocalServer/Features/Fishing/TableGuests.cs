using Oxnyl.Client;
using Q7GameMessage;
using Vector2 = System.Numerics.Vector2;

namespace Oxnyl.Server;

/// <summary>The server's own players at the tables. They sit down on the far side after a while, and play by the same rules as everybody.</summary>
public sealed class TableGuests : Feature
{
    const int Most = 2;

    /// <summary>Where the guns stand, from the middle of the window, and how fast a bullet flies on average: units of the picture.</summary>
    const float GunX = 3.9f, GunY = 4.8f, BulletSpeed = 11.5f;

    /// <summary>The ground is seen at a slant, which shortens it from near to far.</summary>
    static readonly Vector2 _slant = new(1, 0.766f);

    readonly FishingRooms _rooms;
    readonly Shooting _shooting;

    public TableGuests(GameWorld world)
        : base(world)
    {
        (_rooms, _shooting) = (world.Feature<FishingRooms>(), world.Feature<Shooting>());
        Rooms.Opened += room => Clock.After(TimeSpan.FromSeconds(3), () => Invite(room));
    }

    /// <summary>Whether they come at all.</summary>
    public bool AreWelcome { get; set; } = true;

    static Vector2 InPicture(Vector2 place) => (place - Pond.Middle) * _slant;

    /// <summary>Seats 0 and 3, and 1 and 2, face each other across the middle.</summary>
    static Vector2 GunOf(Seat seat) => new(seat.Number % 2 == 0 ? -GunX : GunX, seat.Number < 2 ? -GunY : GunY);

    /// <summary>From the gun to where the fish will be when a bullet gets there.</summary>
    static Vector2 Lead(Vector2 gun, Fish fish) =>
        InPicture(fish.Place + fish.Velocity * Vector2.Distance(gun, InPicture(fish.Place)) / BulletSpeed) - gun;

    void Invite(Room room)
    {
        if (_rooms.TableOf(room) is not { } table)
            return;
        Clock.After(TimeSpan.FromSeconds(World.Chance.Next(8, 20)), () => Invite(room));
        var idle = Roles.Inhabitants.Where(role => role.Of<Angler>().Seat == null && role.Level >= table.Rules.EnterLevel).ToList();
        // A table that belongs to somebody is not for strangers.
        if (AreWelcome && room.Owner == 0 && room.Guests.Count < Most && idle.Count > 0)
            Bring(idle[World.Chance.Next(idle.Count)], room);
    }

    /// <summary>Has one of them play in this room, if it has a table with a free seat.</summary>
    public void Bring(Role guest, Room room)
    {
        if (_rooms.TableOf(room) is not { } table || room.FreePlaces <= room.Guests.Count || room.Guests.Contains(guest))
            return;
        _rooms.Stand(guest);
        // Nobody sells them gold.
        guest.Gold = Math.Max(guest.Gold, table.Rules.Multiple * 1000L);
        var seat = _rooms.Sit(guest, table, Array.LastIndexOf(table.Seats, null));
        ChangeBet(seat);
        room.AddGuest(guest);
        _rooms.Tell(seat);
        Rest(seat);
    }

    void ChangeBet(Seat seat)
    {
        var bets = seat.Table.Bets.Where(bet => World.Feature<Guns>().Refusal(seat, bet) == null).ToList();
        seat.Bet = World.Chance.Weighted(bets, bet => 1.0 / bet);
    }

    void Rest(Seat seat) => Clock.After(TimeSpan.FromSeconds(World.Chance.Between(1, 4.5f)), () =>
    {
        if (seat.Angler.Seat != seat)
            return;
        if (seat.Role.Gold < 20 * seat.Stake)
        {
            _rooms.Stand(seat.Role);
            return;
        }
        if (World.Chance.Next(8) == 0)
            ChangeBet(seat);
        var gun = GunOf(seat);
        var inReach = seat.Table.Pond.Fish.Where(fish => CanAim(gun, fish)).ToList();
        var target = inReach.Count == 0 ? null : World.Chance.Weighted(inReach, fish => Math.Sqrt(fish.Species.Mean) / Lead(gun, fish).LengthSquared());
        Shoot(seat, target, World.Chance.Next(4, 14));
    });

    static bool CanAim(Vector2 gun, Fish fish) => Pond.Shows(fish.Place) && Lead(gun, fish).Y * -MathF.Sign(gun.Y) > 1;

    void Shoot(Seat seat, Fish? target, int shots)
    {
        var (gun, room) = (GunOf(seat), seat.Table.Room);
        if (seat.Angler.Seat != seat)
            return;
        if (shots == 0 || target == null || !room.Monsters.ContainsKey(target.Guid) || !CanAim(gun, target))
        {
            Rest(seat);
            return;
        }
        var aim = Vector2.Normalize(Lead(gun, target));
        // A direction is told as its shooter sees it, and those on the far side see the table turned round.
        var told = aim * -MathF.Sign(gun.Y);
        var shot = new CastSkillReq { SkillId = Tables.Rows<Config_UnitsSkillBasis>().First(_shooting.IsShot).UID, Direction = new(told.X, told.Y, 0) };
        if (_shooting.Fire(seat, shot))
        {
            var first = seat.Table.Pond.Fish.Where(fish => IsInTheWay(gun, aim, fish)).MinBy(fish => Lead(gun, fish).LengthSquared()) ?? target;
            Clock.After(TimeSpan.FromSeconds(Math.Max(0, Lead(gun, first).Length() - 1.5f) / BulletSpeed), () =>
            {
                if (seat.Angler.Seat == seat && room.Monsters.ContainsKey(first.Guid))
                    _shooting.Hit(seat, first);
            });
        }
        Clock.After(TimeSpan.FromSeconds(0.25), () => Shoot(seat, target, shots - 1));
    }

    static bool IsInTheWay(Vector2 gun, Vector2 aim, Fish fish)
    {
        var way = Lead(gun, fish);
        return Vector2.Dot(way, aim) > 1 && MathF.Abs(way.X * aim.Y - way.Y * aim.X) < 0.4f * fish.Species.Row.Radius;
    }
}

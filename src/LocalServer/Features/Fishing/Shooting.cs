using Oxnyl.Client;
using Q7GameMessage;
using Vector2 = System.Numerics.Vector2;

namespace Oxnyl.Server;

/// <summary>Shots and hits: takes the bet, rolls for the fish and pays for it.</summary>
public sealed class Shooting : Feature
{
    /// <summary>The share of the bets that comes back, whichever fish is shot at with whichever gun.</summary>
    public const double Payback = 0.95;

    /// <summary>How far a fish's death reaches, and how many small ones it takes along, by its kind.</summary>
    static readonly Dictionary<DeadKind, (float Reach, int Most)> _chains = new() { [DeadKind.Lightning] = (7, 6), [DeadKind.BlackHole] = (4, 9) };

    /// <summary>The clients have shown the end of those that were taken along.</summary>
    static readonly TimeSpan _chainShown = TimeSpan.FromSeconds(5);

    readonly FishingRooms _rooms;
    readonly Charms _charms;

    public Shooting(GameWorld world)
        : base(world)
    {
        (_rooms, _charms) = (world.Feature<FishingRooms>(), world.Feature<Charms>());
        Cell.OnIn<CastSkillReq>(FishingRooms.IsTable, MsgId.CcCharacterCastSkill, Cast);
        Cell.OnMonster<Fish, MakeDamageReq>(MsgId.CcMakeDamage, ReportHit);
    }

    /// <summary>A shot has been paid with the seat's stake; the table is told right after.</summary>
    public event Action<Seat>? Fired;

    /// <summary>A fish is caught and paid. The clients still have it, and are told right after.</summary>
    public event Action<Catch>? Caught;

    public bool IsShot(Config_UnitsSkillBasis skill) => Tables.Row<Config_UnitsSkill>(skill.SkillId)?.SlotType == ZqSkillSlotType.Normal;

    /// <summary>Fires the gun of a seat, unless it is not ready or the gold is lacking.</summary>
    public bool Fire(Seat seat, CastSkillReq shot)
    {
        var (role, gun) = (seat.Role, seat.Angler.Gun!);
        // Any refusal makes the client offer gold, so a shot that comes too soon gets no answer at all.
        if (!seat.Magazine.TakeTurn(Clock.Now, _charms.ShotInterval(seat)))
            return false;
        if (Belongings.Take(role, Gold(seat.Stake)) is { } refusal)
        {
            role.Tell(MsgId.CcCharacterCastSkill, Echo(role, shot, refusal));
            return false;
        }
        seat.Magazine.Load(seat.Stake, spreads: gun.GunType != NylGunType.NormalGun, Clock.Now);
        seat.Angler.Energy += seat.Stake;
        Fired?.Invoke(seat);
        seat.Table.Room.PushTo(role.Guid, MsgId.CcCharacterCastSkill, Echo(role, shot));
        _rooms.Tell(seat);
        World.Report(role, new Deed(DeedKind.Shot, seat.Stake, gun.UID));
        return true;
    }

    /// <summary>A bullet of the seat has reached a fish of its pond. The more that and all it would take along are worth, the smaller the chance.</summary>
    public void Hit(Seat seat, Fish fish)
    {
        var (stake, part) = seat.Magazine.Claim(Clock.Now);
        var chain = Chain(seat.Table.Pond, fish);
        if (World.Chance.NextDouble() < part * Payback / chain.Append(fish).Sum(one => World.Feature<Spoils>().Worth(one.Species)))
            Pay(seat, stake, fish, chain);
    }

    /// <summary>The others at the table replay a cast from this; a direction that is no number would break their gun.</summary>
    static CastSkillResp Echo(Role role, CastSkillReq cast, Enum? refusal = null) => new()
    {
        Ret = refusal.Ret(),
        EntityId = role.Guid,
        TargetId = cast.TargetId,
        SkillId = cast.SkillId,
        Direction = cast.Direction is { } way && float.IsFinite(way.X * way.X + way.Y * way.Y) ? new Vector3(way.X, way.Y, 0) : new Vector3(0, 1, 0),
    };

    static List<Fish> Chain(Pond pond, Fish fish) => !_chains.TryGetValue(fish.Species.Row.DeadKind, out var chain) ? [] :
        [.. pond.Fish.Where(other => other.Species.IsSmall && Pond.Shows(other.Place) && Vector2.Distance(other.Place, fish.Place) <= chain.Reach)
            .OrderBy(other => Vector2.Distance(other.Place, fish.Place)).Take(chain.Most)];

    void Cast(Call call, CastSkillReq request)
    {
        var seat = FishingRooms.SeatOf(call);
        if (Tables.Row<Config_UnitsSkillBasis>(request.SkillId) is not { } skill)
            return;
        if (IsShot(skill))
            Fire(seat, request);
        else if (_charms.Use(seat, skill) is { } refusal)
            call.Player.ShowError(refusal);
        else
            seat.Table.Room.PushTo(seat.Role.Guid, MsgId.CcCharacterCastSkill, Echo(seat.Role, request));
    }

    void ReportHit(Call call, Fish fish, MakeDamageReq report)
    {
        if (report.Attacker == call.Role.Guid && report.Receiver == fish.Guid)
            Hit(FishingRooms.SeatOf(call), fish);
    }

    /// <summary>The order matters: the clients show a win at its fish, and a death only for a fish without hit points.</summary>
    void Pay(Seat seat, int stake, Fish fish, List<Fish> chain)
    {
        var room = seat.Table.Room;
        var caught = Land(seat, stake, fish);
        var others = chain.ConvertAll(other => Land(seat, stake, other));
        others.ForEach(other => Caught?.Invoke(other));
        Caught?.Invoke(caught);
        var state = _rooms.State(seat);
        (state.MonsterGuid, state.WinGold) = (fish.Guid, caught.Gold);
        _rooms.Tell(seat, state);
        if (others.Count > 0)
            TellChain(caught, others);
        TellDead(room, fish);
        room.Push(MsgId.CcMonsterDeadSync, fish.End());
    }

    /// <summary>Takes the fish out and pays for it. Higher stakes bring more experience: twice as much for a hundred, three times for a thousand.</summary>
    Catch Land(Seat seat, int stake, Fish fish)
    {
        var species = fish.Species;
        var caught = new Catch(seat, fish, stake, World.Chance.Next(species.Least, species.Most + 1));
        seat.Table.Pond.Remove(fish);
        Belongings.Give(seat.Role, Gold(caught.Gold));
        Belongings.Give(seat.Role, Belongings.Money(ZqCurrencyType.Exp, (long)Math.Round(species.Row.DropExp * Math.Max(1, Math.Log10(stake)))));
        World.Report(seat.Role, new Deed(DeedKind.Catch, caught.Gold, species.Row.UID));
        return caught;
    }

    void TellChain(Catch first, List<Catch> others)
    {
        var room = first.Seat.Table.Room;
        var kind = first.Fish.Species.Row.DeadKind;
        var chain = new CC_MonsterDeadAffectSync { DeadKind = (int)kind, MasterGuid = first.Fish.Guid, KillerGuid = first.Seat.Role.Guid };
        foreach (var other in others)
        {
            room.PushTo(other.Fish.Guid, MsgId.CcCharacterRun, other.Fish.Movement(swims: false));
            // What a whirlpool has swallowed is not seen to die.
            if (kind == DeadKind.Lightning)
                TellDead(room, other.Fish);
            chain.AffectedGuids.Add(other.Fish.Guid);
            chain.AffectedMonsters.Add(
                new MonsterDeadAffectItem { AffectedGuid = other.Fish.Guid, AffectedGold = other.Gold, AffectedMultiple = other.Multiple });
        }
        room.PushTo(chain.KillerGuid, MsgId.CcMonsterDeadAffectSync, chain);
        Clock.After(_chainShown, () => others.ForEach(other => room.Push(MsgId.CcPshOnPlayerLeaveWorld, new CharacterLeave { Guid = other.Fish.Guid })));
    }

    static void TellDead(Room room, Fish fish)
    {
        var attributes = fish.Info.AttrInfo;
        attributes.Hp = 0;
        room.PushTo(fish.Guid, MsgId.CcCharacterAttrSync, new CC_CharacterAttrSync { Guid = fish.Guid, AttrInfo = attributes, AttrBaseInfo = attributes });
    }
}

using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>
/// What a catch brings beside its gold. The envelopes of some fish grow with the stake, and count among what the fish is worth. The goods of large fish
/// and the envelopes of a mission are the same for any stake: a day has only so many, or the lowest bet would pay more than it costs.
/// </summary>
public sealed class Spoils : Feature
{
    public const int MissionsADay = 10;

    const int MissionEnvelopes = 3, StakeOfEnvelope = 10;

    /// <summary>The rows of the drop groups.</summary>
    static readonly Dictionary<MonsterType, int> _groups = new() { [MonsterType.EliteMonster] = 1, [MonsterType.Boss] = 2 };

    /// <summary>Envelopes for each ten gold of the stake.</summary>
    static readonly Dictionary<DeadKind, int> _envelopes = new() { [DeadKind.CouponSmall] = 1, [DeadKind.CouponMedium] = 3, [DeadKind.CouponLarge] = 10 };

    public Spoils(GameWorld world)
        : base(world)
    {
        var (rooms, shooting) = (world.Feature<FishingRooms>(), world.Feature<Shooting>());
        rooms.Seated += seat => SetMission(seat.Angler);
        rooms.DescribingSeat += (seat, state) =>
            (state.CouponMissionId, state.CouponMissionProgress) = (seat.Angler.Mission?.UID ?? 0, seat.Angler.MissionProgress);
        shooting.Fired += seat => SetMission(seat.Angler);
        shooting.Fired += seat => Advance(seat.Angler, CouponObtainMissionType.GoldConsume, seat.Stake);
        shooting.Caught += DropGoods;
        shooting.Caught += DropEnvelopes;
    }

    /// <summary>The most gold that an envelope is exchanged for.</summary>
    public double EnvelopeWorth => Tables.Rows<Config_RedeemEnvelope>().Where(offer => Belongings.CurrencyOf(offer.RedeemProp) == ZqCurrencyType.GambleGold)
        .Select(offer => (double)offer.RedeemNum / offer.Consumption).DefaultIfEmpty().Max();

    /// <summary>What a fish brings on average, with its envelopes, in stakes.</summary>
    public double Worth(Species species) =>
        species.Mean + (_envelopes.TryGetValue(species.Row.DeadKind, out int count) ? count * EnvelopeWorth / StakeOfEnvelope : 0);

    static void Advance(Angler angler, CouponObtainMissionType kind, int amount)
    {
        if (angler.Mission?.MissionType == kind)
            angler.MissionProgress = Math.Min(angler.MissionProgress + amount, angler.Mission.MissionGoal);
    }

    void SetMission(Angler angler)
    {
        if (angler is { Mission: null, MissionsDone: < MissionsADay } && Tables.Rows<Config_CouponObtainMission>() is [_, ..] all)
            angler.Mission = World.Chance.Weighted(all, mission => mission.Weight);
    }

    void DropGoods(Catch caught)
    {
        if (Tables.Row<Config_DropGroup>(_groups.GetValueOrDefault(caught.Fish.Species.Row.FishType)) is not { } group)
            return;
        foreach (var (unit, goods) in World.Chance.Drops(group, Tables))
        {
            int times = caught.Seat.Angler.Drops[unit.UID] = caught.Seat.Angler.Drops.GetValueOrDefault(unit.UID) + 1;
            if (times <= unit.PersonalDropMax)
                Drop(caught, goods);
        }
    }

    /// <summary>A finished mission is paid with the next catch, as clients show a drop only at a fish.</summary>
    void DropEnvelopes(Catch caught)
    {
        var angler = caught.Seat.Angler;
        long count = _envelopes.GetValueOrDefault(caught.Fish.Species.Row.DeadKind) * caught.Stake / StakeOfEnvelope;
        Advance(angler, CouponObtainMissionType.Kill, 1);
        if (angler.MissionProgress >= angler.Mission?.MissionGoal)
        {
            count += MissionEnvelopes;
            (angler.Mission, angler.MissionProgress, angler.MissionsDone) = (null, 0, angler.MissionsDone + 1);
            SetMission(angler);
        }
        if (count > 0)
            Drop(caught, Belongings.Money(ZqCurrencyType.GambleEnvelope, count));
    }

    void Drop(Catch caught, Goods goods)
    {
        var role = caught.Seat.Role;
        if (role.IsInhabitant)
            return;
        World.Feature<MailFeature>().GiveOrSend(role, $"Left by the {caught.Fish.Species.Row.MonsterName}", goods);
        caught.Seat.Table.Room.PushTo(role.Guid, MsgId.CcDropItemSync, new CC_DropItemSync
        {
            DropItem = new() { Guid = World.NewGuid(), ItemId = goods.ItemId, ItemCount = (int)goods.Count, SrcGuid = caught.Fish.Guid },
        });
    }
}

using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>What a catch brings beside its gold: the goods of large fish and bosses, and the envelopes of some fish and of a finished mission.</summary>
public sealed class Spoils : Feature
{
    const int MissionEnvelopes = 3;

    /// <summary>The rows of the drop groups.</summary>
    static readonly Dictionary<MonsterType, int> _groups = new() { [MonsterType.EliteMonster] = 1, [MonsterType.Boss] = 2 };

    /// <summary>Envelopes for each ten gold of the stake.</summary>
    static readonly Dictionary<DeadKind, int> _envelopes = new() { [DeadKind.CouponSmall] = 1, [DeadKind.CouponMedium] = 3, [DeadKind.CouponLarge] = 10 };

    public Spoils(GameWorld world)
        : base(world)
    {
        var (rooms, shooting) = (world.Feature<FishingRooms>(), world.Feature<Shooting>());
        rooms.Seated += seat => seat.Angler.Mission ??= NextMission();
        rooms.DescribingSeat += (seat, state) =>
            (state.CouponMissionId, state.CouponMissionProgress) = (seat.Angler.Mission?.UID ?? 0, seat.Angler.MissionProgress);
        shooting.Fired += seat => Advance(seat.Angler, CouponObtainMissionType.GoldConsume, seat.Stake);
        shooting.Caught += DropGoods;
        shooting.Caught += DropEnvelopes;
    }

    static void Advance(Angler angler, CouponObtainMissionType kind, int amount)
    {
        if (angler.Mission?.MissionType == kind)
            angler.MissionProgress = Math.Min(angler.MissionProgress + amount, angler.Mission.MissionGoal);
    }

    Config_CouponObtainMission? NextMission() =>
        Tables.Rows<Config_CouponObtainMission>() is [_, ..] all ? World.Chance.Weighted(all, mission => mission.Weight) : null;

    void DropGoods(Catch caught)
    {
        if (Tables.Row<Config_DropGroup>(_groups.GetValueOrDefault(caught.Fish.Species.Row.FishType)) is not { } group)
            return;
        foreach (var entry in group.DropUnitList.DropUnit.Where(entry => World.Chance.Next(100) < entry.Prob))
        {
            var unit = Tables.Row<Config_DropUnit>(entry.UnitId[World.Chance.Next(entry.UnitId.Length)])!;
            var item = World.Chance.Weighted(unit.DropItemList.DropItem, item => item.Prob);
            Drop(caught, new Goods(item.ItemId, item.Count * entry.Count));
        }
    }

    /// <summary>A finished mission is paid with the next catch, as clients show a drop only at a fish.</summary>
    void DropEnvelopes(Catch caught)
    {
        var angler = caught.Seat.Angler;
        long count = _envelopes.GetValueOrDefault(caught.Fish.Species.Row.DeadKind) * caught.Stake / 10;
        Advance(angler, CouponObtainMissionType.Kill, 1);
        if (angler.MissionProgress >= angler.Mission?.MissionGoal)
        {
            count += MissionEnvelopes;
            (angler.Mission, angler.MissionProgress) = (NextMission(), 0);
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

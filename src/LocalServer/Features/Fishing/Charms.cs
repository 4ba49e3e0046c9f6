using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Skills that are bought for an item or for gems and work for a while: the locked aim and the frenzy. They end with the sitting.</summary>
public sealed class Charms : Feature
{
    /// <summary>The time between two shots is this many milliseconds less the gun's speed.</summary>
    const int BaseInterval = 100;

    public Charms(GameWorld world)
        : base(world)
    {
        // The client asks for the buff of a skill that it casts; here the cast alone brings it.
        Cell.OnIn<CC_AddBuffReq>(FishingRooms.IsTable, MsgId.CcAddBuff, (_, _) => { });
        Cell.OnIn<CC_RemoveBuffReq>(FishingRooms.IsTable, MsgId.CcRemoveBuffReq, (call, request) => End(FishingRooms.SeatOf(call), request.BuffGuid));
        World.Feature<FishingRooms>().Standing += EndAll;
    }

    /// <summary>The least time between two shots of a seat.</summary>
    public TimeSpan ShotInterval(Seat seat)
    {
        double speed = Tables.Row<Config_Constant>((int)ZqConstantType.NormalSpeed)?.Value ?? 0;
        int percent = seat.Charms.Keys.SelectMany(MagicsOf).Where(magic => magic.Attribute?.AttributeType == ZqMagicAttributeType.Violent)
            .Sum(magic => magic.Attribute.AttributeValue);
        return TimeSpan.FromMilliseconds(BaseInterval - speed - Math.Abs(speed) * percent / 100);
    }

    /// <returns>Why not, or none.</returns>
    public Enum? Use(Seat seat, Config_UnitsSkillBasis skill)
    {
        if (skill is not { ItemConsume.ItemId: > 0, Buff: [_, ..] buffs })
            return GameError.NoRight;
        if (Clock.Now < seat.ReadyAt.GetValueOrDefault(skill.UID))
            return GameError.TooSoon;
        if (World.Feature<SkillFeature>().PayCast(seat.Role, skill) is { } refusal)
            return refusal;
        // The client counts from its own cast, which may have been held up on its way.
        seat.ReadyAt[skill.UID] = Clock.Now.AddMilliseconds(skill.SkillCd * 0.9);
        foreach (int id in buffs)
            Begin(seat, Tables.Row<Config_Buff>(id)!);
        return null;
    }

    public static void End(Seat seat, Config_Buff buff)
    {
        if (seat.Charms.TryGetValue(buff.UID, out long guid))
            End(seat, guid);
    }

    /// <summary>In place of an earlier one of its kind.</summary>
    public void Begin(Seat seat, Config_Buff buff)
    {
        End(seat, buff);
        var info = new PbBuffInfo
        {
            BuffGuid = World.NewGuid(),
            AddGuid = seat.Role.Guid,
            BuffId = buff.UID,
            DurTime = buff.Duration,
            MagicList = { MagicsOf(buff.UID).Select(magic => new PbBuffMagicInfo { MagicId = magic.UID, DurTime = magic.Duration }) },
        };
        seat.Charms[buff.UID] = info.BuffGuid;
        seat.Table.Room.PushTo(seat.Role.Guid, MsgId.CcAddBuffSync, new CC_AddBuffSync { BuffList = { info } });
        Clock.After(TimeSpan.FromMilliseconds(buff.Duration), () => End(seat, info.BuffGuid));
    }

    IEnumerable<Config_Magic> MagicsOf(int buffId) => (Tables.Row<Config_Buff>(buffId)?.Magic ?? []).Select(Tables.Row<Config_Magic>).OfType<Config_Magic>();

    static void EndAll(Seat seat)
    {
        foreach (long guid in seat.Charms.Values)
            End(seat, guid);
    }

    static void End(Seat seat, long guid)
    {
        if (seat.Charms.Remove(seat.Charms.FirstOrDefault(charm => charm.Value == guid).Key))
            seat.Table.Room.PushTo(seat.Role.Guid, MsgId.CcRemoveBuffSync, new CC_RemoveBuffSync { BuffGuidList = { guid } });
    }
}

/*
 * Turns an angler's energy into GambleEnvelope currency, and that currency into goods. A draw
 * request runs Open, which needs enough energy for the row, pays a weighted random amount and then
 * uses the energy up. A convert request runs Exchange, which swaps currency for the row's prop,
 * raises the counts in the role's Exchanges and adds a record for the record request to page
 * through. Renew clears the counts at each change of day, so MaxExchange limits one day.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Opening an envelope uses up the energy that has filled it. What it holds can be exchanged, a few times a day.</summary>
public sealed class Envelopes : Feature
{
    const int Delivered = 1;

    public Envelopes(GameWorld world)
        : base(world)
    {
        // Ret stands first because initialisers run in order: Open must have set won before
        // Redpacket reads it.
        Cell.On<CC_RedpacketDrawReq>(MsgId.CcRedpacketDraw,
            (call, m) => call.Reply(new CC_RedpacketDrawResp { Ret = Open(call.Role, m.DrawUid, out int won).Ret(), DrawUid = m.DrawUid, Redpacket = won }));
        // At 86,000 seconds into the day 400 are left; exactly at midnight it is a whole day, not
        // 0.
        Cell.On<CC_RedpacketInfoReq>(MsgId.CcRedpacketInfo, (call, _) => call.Reply(new CC_RedpacketInfoResp
        {
            ResetLeftSeconds = (int)(TimeSpan.SecondsPerDay - Clock.Seconds % TimeSpan.SecondsPerDay),
        }));
        // Exchange runs before ConvertCount is read, so the reply already counts the present
        // exchange.
        Cell.On<CC_RedpacketConvertReq>(MsgId.CcRedpacketConvert, (call, m) => call.Reply(new CC_RedpacketConvertResp
        {
            Ret = Exchange(call.Role, m.ConvertUid).Ret(),
            ConvertUid = m.ConvertUid,
            ConvertCount = call.Role.Of<Exchanges>().GetValueOrDefault(m.ConvertUid)?.ConvertCount ?? 0,
        }));
        Cell.On<CC_RedpacketConvertInfoReq>(MsgId.CcRedpacketConvertInfo, (call, _) =>
            call.Reply(new CC_RedpacketConvertInfoResp { Items = { call.Role.Of<Exchanges>().Values } }));
        // The kind 0 stands for all.
        Cell.On<CC_RedpacketConvertRecordReq>(MsgId.CcRedpacketConvertRecord, (call, m) => call.Reply(new CC_RedpacketConvertRecordResp
        {
            Start = m.Start,
            Items = { call.Role.Of<Records<RedpacketConvertRecordItem>>().Page(m.Start, m.Count, record => m.ConvType == 0 || record.ConvertType == m.ConvType) },
        }));
        World.DayChanged += Renew;
    }

    Enum? Open(Role role, int id, out int won)
    {
        won = 0;
        var angler = role.Of<Angler>();
        if (Tables.Row<Config_ObtainEnvelope>(id) is not { } envelope)
            return ShopError.NotOnOffer;
        if (angler.Energy < envelope.Consumption)
            return ShopError.EnvelopeNotFull;
        int count = World.Chance.Weighted(envelope.DropItemList.DropItem, content => content.Weight).Count;
        // The energy goes only after the money has been accepted, so a refusal leaves both as they
        // were and won at 0.
        if (Belongings.Give(role, Belongings.Money(ZqCurrencyType.GambleEnvelope, count)) is { } refusal)
            return refusal;
        won = count;
        angler.Energy -= envelope.Consumption;
        if (angler.Seat is { } seat)
            World.Feature<FishingRooms>().Tell(seat);
        return null;
    }

    Enum? Exchange(Role role, int id)
    {
        if (Tables.Row<Config_RedeemEnvelope>(id) is not { } offer)
            return ShopError.NotOnOffer;
        if (role.VipLevel < offer.NeedVip)
            return ShopError.VipTooLow;
        // A first exchange gets a new entry, which is stored only after it has succeeded; a
        // refused one leaves no trace.
        var done = role.Of<Exchanges>().GetValueOrDefault(id) ?? new() { ConvertUid = id };
        // A MaxExchange of 0 sets no limit. With 3, the counts 0, 1 and 2 pass and 3 is refused.
        if (offer.MaxExchange > 0 && done.ConvertCount >= offer.MaxExchange)
            return ShopError.ExchangedEnough;
        if (Belongings.Exchange(role, [Belongings.Money(ZqCurrencyType.GambleEnvelope, offer.Consumption)], [new(offer.RedeemProp, offer.RedeemNum)]) is { } refusal)
            return refusal;
        done.ConvertCount++;
        done.ConvertCountTotal++;
        role.Of<Exchanges>()[id] = done;
        role.Of<Records<RedpacketConvertRecordItem>>().Add(new()
        {
            State = Delivered,
            RedpacketConsume = offer.Consumption,
            ConvertType = (int)offer.RedeemType,
            ConvertValue = offer.RedeemNum,
            ItemId = offer.RedeemProp,
            Timestamp = Clock.Seconds,
        });
        return null;
    }

    void Renew()
    {
        // Roles without exchanges give null, which OfType drops. ConvertCountTotal is left alone,
        // as it runs across days.
        foreach (var done in Roles.All.Select(role => role.Find<Exchanges>()).OfType<Exchanges>().SelectMany(all => all.Values))
            done.ConvertCount = 0;
    }

    /// <summary>How often he has made each exchange, today and ever.</summary>
    sealed class Exchanges : Dictionary<int, PbRedpacketConvertInfoItem>;
}

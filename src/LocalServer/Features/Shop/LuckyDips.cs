/*
 * Sells random prizes singly or in tens, with both requests ending in Draw. Draw checks the row
 * and the amount, takes the price, picks each prize by weight and hands them over together through
 * the mail feature. It fills the caller's list as it goes, and the request handlers build their
 * replies from that list.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Draws for gold, envelopes or coral. Replies name a prize by its place in the row, from 0.</summary>
public sealed class LuckyDips : Feature
{
    /// <summary>So many at once have the row's discount.</summary>
    const int Bundle = 10;

    public LuckyDips(GameWorld world)
        : base(world)
    {
        Cell.On<CC_ItemLuckyDipReq>(MsgId.CcItemLuckyDip, (call, m) =>
        {
            var reply = new CC_ItemLuckyDipResp { LuckyDipId = m.LuckyDipId };
            call.ShowIfRefused(Draw(call.Role, m.LuckyDipId, m.Count, forCoral: false, reply.Results));
            call.Reply(reply);
        });
        Cell.On<CC_CoralDrawReq>(MsgId.CcCoralDraw, (call, m) =>
        {
            List<ItemLuckyDipItem> won = [];
            var refusal = Draw(call.Role, m.DrawUid, 1, forCoral: true, won);
            // Value is 0 for the first prize and also when nothing was won, so Ret has to tell the
            // two apart.
            call.Reply(new CC_CoralDrawResp { Ret = refusal.Ret(), DrawUid = m.DrawUid, Value = won.FirstOrDefault()?.Index ?? 0 });
        });
    }

    Enum? Draw(Role role, int id, int count, bool forCoral, ICollection<ItemLuckyDipItem> won)
    {
        // This reads as (type is ByCoral) != forCoral: a coral row is refused to the ordinary
        // request, and any other row to the coral one.
        if (Tables.Row<Config_DrawReward>(id) is not { } dip || dip.ConsumptionType == DrawConsumptionType.ByCoral != forCoral)
            return ShopError.NotOnOffer;
        if (count is not (1 or Bundle))
            return GameError.WrongAmount;
        var price = Price(dip);
        // DiscountValue is the percentage still to be paid. At a price of 100 and a value of 90,
        // ten draws cost 100 * 10 * 90 / 100 = 900; a single draw pays the full 100.
        if (Belongings.Take(role, price with { Count = count == Bundle ? price.Count * count * dip.DiscountValue / 100 : price.Count }) is { } refusal)
            return refusal;
        var prizes = dip.Member.Unit;
        for (int i = 0; i < count; i++)
        {
            var prize = World.Chance.Weighted(prizes, prize => prize.Weight);
            // The index serves the client and also finds the ItemId again when the goods are put
            // together below.
            won.Add(new() { Index = Array.IndexOf(prizes, prize), Count = prize.ItemNum });
        }
        // A refusal for want of room would let a full bag choose among the prizes.
        World.Feature<MailFeature>().GiveOrSend(role, $"Out of the {dip.Name}", [.. won.Select(result => new Goods(prizes[result.Index].ItemId, result.Count))]);
        return null;
    }

    /// <summary>
    /// Rows of any type but gold and envelopes take item and price from the trade constants, not
    /// from the row.
    /// </summary>
    Goods Price(Config_DrawReward dip) => dip.ConsumptionType switch
    {
        DrawConsumptionType.DrawByGold => Gold(dip.SingleGoldPrice),
        DrawConsumptionType.DrawByEnvelope => Belongings.Money(ZqCurrencyType.GambleEnvelope, dip.SingleEnvelopePrice),
        _ => new Goods(Tables.Value(TradeConstant.CoralItem), Tables.Value(TradeConstant.CoralPrice)),
    };
}

using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Items are shot as arrows at a target, whose rings pay money.</summary>
public sealed class Archery : Feature
{
    const int MostArrows = 999;

    public Archery(GameWorld world)
        : base(world) => Cell.On<CC_PlayerShootArrowReq>(MsgId.CcPlayerShootArrow, Shoot);

    /// <summary>The reply names one currency, so all arrows of a request hit the same ring; each ring is hit a quarter as often as the one before it.</summary>
    void Shoot(Call call, CC_PlayerShootArrowReq request)
    {
        var rings = Tables.Rows<Config_ShootArrow>().Where(row => row.ItemID == request.ItemId).ToList();
        Enum? refusal = rings.Count == 0 ? GameError.NoSuchItem : request.ItemCount is < 1 or > MostArrows ? GameError.WrongAmount : null;
        var reply = new CC_PlayerShootArrowResp { ItemId = request.ItemId };
        if (refusal == null)
        {
            var ring = World.Chance.Weighted(rings, row => Math.Pow(0.25, rings.IndexOf(row)));
            var prize = new Goods(ring.Reward.ItemId, World.Chance.Next(ring.RewardRange.Lower, ring.RewardRange.Upper + 1) * request.ItemCount);
            refusal = Belongings.Exchange(call.Role, [new Goods(request.ItemId, request.ItemCount)], [prize]);
            if (refusal == null)
                (reply.ItemCount, reply.CurrencyType, reply.CurrencyValue) = (request.ItemCount, (int)Belongings.CurrencyOf(prize.ItemId), (int)prize.Count);
        }
        if (refusal != null)
            call.Player.ShowError(refusal);
        call.Reply(reply);
    }
}

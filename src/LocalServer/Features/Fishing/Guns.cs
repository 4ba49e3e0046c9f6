using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>
/// What a player sets at his seat: the bet, the double mode and the gun. A refusal is answered with what stays. The others at the table see it with his
/// next shot.
/// </summary>
public sealed class Guns : Feature
{
    public Guns(GameWorld world)
        : base(world)
    {
        world.Feature<FishingRooms>().Seated += Arm;
        Cell.OnIn<CC_GambleSetMultipleReq>(FishingRooms.IsTable, MsgId.CcGambleSetMultiple, SetBet);
        Cell.OnIn<CC_PlayerSwitchDoubleModeReq>(FishingRooms.IsTable, MsgId.CcPlayerSwitchDoubleMode, SetDouble);
        Cell.OnIn<CC_PlayerChangeGunReq>(FishingRooms.IsTable, MsgId.CcPlayerChangeGun, ChangeGun);
    }

    static Goods[] Price(Config_FishGun gun) => [.. gun.NeedProp?.Prop?.Select(prop => new Goods(prop.PropId, prop.PropCount)) ?? []];

    bool Owns(Role role, Config_FishGun gun) => Price(gun) is [] || Belongings.Check(role, [new Goods(gun.ItemId, 1)], []) == null;

    void Arm(Seat seat)
    {
        if (seat.Angler.Gun is not { } gun || !Owns(seat.Role, gun))
            seat.Angler.Gun = Tables.Rows<Config_FishGun>().First(first => Price(first) is []);
    }

    void SetBet(Call call, CC_GambleSetMultipleReq request)
    {
        var seat = FishingRooms.SeatOf(call);
        var refusal = Refusal(seat, request.Mutiple);
        if (refusal == null)
            seat.Bet = request.Mutiple;
        call.Reply(new CC_GambleSetMultipleResp { Ret = refusal.Ret(), Mutiple = seat.Bet, Cannon = seat.Stake, Penetrate = request.Penetrate });
    }

    /// <summary>Why this cannot be the bet of a seat, or none.</summary>
    public Enum? Refusal(Seat seat, int bet) => !seat.Table.Bets.Contains(bet) ? FishingError.BetOutOfRange
        : bet > seat.Table.Bets[0] && bet > Tables.VipOf(seat.Role)?.GunMultiple ? FishingError.BetNeedsVip
        : null;

    static void SetDouble(Call call, CC_PlayerSwitchDoubleModeReq request)
    {
        var seat = FishingRooms.SeatOf(call);
        seat.IsDouble = request.DoubleOn;
        call.Reply(new CC_PlayerSwitchDoubleModeResp { DoubleOn = seat.IsDouble });
    }

    /// <summary>A gun that he does not own yet is bought for its price.</summary>
    void ChangeGun(Call call, CC_PlayerChangeGunReq request)
    {
        var seat = FishingRooms.SeatOf(call);
        var gun = Tables.Row<Config_FishGun>(request.GunId);
        var refusal = gun == null ? FishingError.NoSuchGun : Owns(seat.Role, gun) ? null : Buy(seat.Role, gun);
        if (refusal == null)
            seat.Angler.Gun = gun;
        else
            call.Player.ShowError(refusal);
        call.Reply(new CC_PlayerChangeGunResp { Ret = refusal.Ret(), GunId = seat.Angler.Gun!.UID });
    }

    Enum? Buy(Role role, Config_FishGun gun)
    {
        var refusal = Belongings.Exchange(role, Price(gun), [new Goods(gun.ItemId, 1)]);
        if (refusal == null)
            World.Report(role, new Deed(DeedKind.Buy, Id: gun.ItemId));
        return refusal;
    }
}

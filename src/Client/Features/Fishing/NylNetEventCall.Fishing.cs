/*
 * Splits a seat's message among those who show it: a catch goes to NylDropMgr, the pools go to
 * NylViewControl, and the rest depends on whose seat it is. Another player's figures fill his
 * texts; the player's own set his attack ban and envelopes.
 */
using Google.Protobuf.Collections;
using Oxnyl.Engine;
using Q7GameMessage;
using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>What the servers tell of the seats of a fishing table.</summary>
public sealed partial class NylNetEventCall
{
    static NylViewControl Display => NylViewControl.Instance;

    internal void OnGambleSyncTask(Avatar avatar, CC_GambleDataSync seat)
    {
        // Without both a fish and a gain of at least 1, no catch is told.
        if (seat is { MonsterGuid: >= 1, WinGold: >= 1 })
            NylDropMgr.Instance.OnDropGold(avatar, seat.MonsterGuid, seat.WinGold);
        Display.OnHandleBonus(seat.WinGold, seat.BonusPooData, avatar.ID);
        if (!avatar.IsPlayer)
        {
            Display.OnBattleUpdate(avatar, seat.GambleGold, seat.Coupon, seat.Multiple, seat.Cannon, seat.GunId);
            return;
        }
        Core.SceneMgr.currentScene?.Master.OrNone()?.IsForbidAttack = seat.ConsumeLimited;
        NetGoldConsume = seat.GoldConsume;
        Display.OnEnvelopeUpdate(seat.GoldConsume, seat.CouponMissionId, seat.CouponMissionProgress);
    }

    internal void OnHandleQueryGoldPoolInfo(Avatar avatar, RepeatedField<BonusPoolDataItem> pools) => Display.OnHandleBonus(0, pools, avatar.ID);
}
